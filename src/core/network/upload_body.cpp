#include "core/network/upload_body.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace core {
namespace {

// Within quotes of a form's header.
QString quoted(QString text) {
  return u'"' + text.replace(u'"', u"%22"_s).replace(u'\r', u"%0D"_s).replace(u'\n', u"%0A"_s) +
         u'"';
}

}  // namespace

UploadBody::UploadBody(const Body& body, const QByteArray& boundary) {
  if (const auto* json = std::get_if<kit::Json>(&body)) add(kit::toJsonBytes(*json));
  if (const auto* form = std::get_if<FormData>(&body)) addForm(*form, boundary);
  for (const auto& piece : std::as_const(pieces_)) left_ += piece.size;
  open(ReadOnly | Unbuffered);
}

void UploadBody::add(const QByteArray& bytes) { pieces_ += {bytes, {}, bytes.size()}; }

void UploadBody::addForm(const FormData& form, const QByteArray& boundary) {
  const auto begin = [&](const QString& disposition, const QString& type) {
    QByteArray head = "--" + boundary + "\r\nContent-Disposition: form-data; ";
    head += disposition.toUtf8();
    if (!type.isEmpty()) head += "\r\nContent-Type: " + type.toLatin1();
    add(head + "\r\n\r\n");
  };
  for (const auto& [name, value] : form.fields) {
    begin(u"name="_s + quoted(name), QString());
    add(value.toUtf8() + "\r\n");
  }
  for (const auto& file : form.files) {
    begin(u"name="_s + quoted(file.field) + u"; filename="_s + quoted(file.fileName),
          file.contentType);
    if (file.path.isEmpty()) {
      add(file.bytes);
    } else {
      QFile there(file.path);
      if (!there.open(ReadOnly)) throw HttpFailure(Trouble::fileGone);
      pieces_ += {{}, file.path, there.size()};
    }
    add("\r\n");
  }
  add("--" + boundary + "--\r\n");
}

qint64 UploadBody::readData(char* to, qint64 most) {
  while (!pieces_.isEmpty() && at_ == pieces_.constFirst().size) {
    pieces_.removeFirst();
    at_ = 0;
  }
  if (pieces_.isEmpty()) return most == 0 ? 0 : -1;
  const auto& piece = pieces_.constFirst();
  most = std::min(most, piece.size - at_);
  if (!piece.path.isEmpty())
    most = readFile(piece, to, most);
  else
    std::copy_n(piece.bytes.constData() + at_, most, to);
  if (most < 0) return -1;
  at_ += most;
  left_ -= most;
  return most;
}

// The service was told how long it is. One that became shorter since cannot be sent.
qint64 UploadBody::readFile(const Piece& piece, char* to, qint64 most) {
  if (at_ == 0) {
    file_.close();
    file_.setFileName(piece.path);
    if (!file_.open(ReadOnly)) return -1;
  }
  const auto length = file_.read(to, most);
  return length == 0 && most > 0 ? -1 : length;
}

}  // namespace core
