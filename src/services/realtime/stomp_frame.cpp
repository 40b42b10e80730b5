#include "services/realtime/stomp_frame.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

constexpr std::pair<char16_t, char16_t> escapes[] = {
    {u'\\', u'\\'}, {u'\r', u'r'}, {u'\n', u'n'}, {u':', u'c'}};

// These two are older than the escapes.
bool isPlain(const QString& command) { return command == u"CONNECT" || command == u"CONNECTED"; }

QString escaped(const QString& text) {
  QString result;
  for (const QChar c : text) {
    QString written = c;
    for (const auto& [plain, letter] : escapes)
      if (c == plain) written = QString(u'\\') + QChar(letter);
    result += written;
  }
  return result;
}

std::optional<QString> unescaped(const QString& text) {
  QString result;
  for (qsizetype i = 0; i < text.size(); ++i) {
    if (text[i] != u'\\') {
      result += text[i];
      continue;
    }
    if (++i == text.size()) return std::nullopt;
    const auto before = result.size();
    for (const auto& [plain, letter] : escapes)
      if (text[i] == letter) result += QChar(plain);
    if (result.size() == before) return std::nullopt;
  }
  return result;
}

// One line without its end; `at` moves behind it. None when no line ends any more.
std::optional<QString> takeLine(const QByteArray& bytes, qsizetype& at) {
  const auto end = bytes.indexOf('\n', at);
  if (end < 0) return std::nullopt;
  auto line = bytes.sliced(at, end - at);
  if (line.endsWith('\r')) line.chop(1);
  at = end + 1;
  return QString::fromUtf8(line);
}

bool takeHeaders(const QByteArray& bytes, qsizetype& at, StompFrame& frame) {
  while (const auto line = takeLine(bytes, at)) {
    if (line->isEmpty()) return true;
    const auto colon = line->indexOf(u':');
    if (colon < 0) return false;
    const bool plain = isPlain(frame.command);
    const auto name = plain ? line->first(colon) : unescaped(line->first(colon));
    const auto value = plain ? line->sliced(colon + 1) : unescaped(line->sliced(colon + 1));
    if (!name || !value) return false;
    frame.headers.emplace_back(*name, *value);
  }
  return false;
}

bool takeBody(const QByteArray& bytes, qsizetype& at, StompFrame& frame) {
  bool counted = false;
  const auto length = frame.header(u"content-length").toLongLong(&counted);
  if (counted && (length < 0 || length >= bytes.size() - at)) return false;
  const auto end = counted ? at + length : bytes.indexOf('\0', at);
  if (end < 0 || bytes[end] != '\0') return false;
  frame.body = QString::fromUtf8(bytes.sliced(at, end - at));
  at = end + 1;
  return true;
}

}  // namespace

QString StompFrame::header(QStringView name) const {
  for (const auto& [key, value] : headers)
    if (key == name) return value;
  return {};
}

QByteArray StompFrame::toBytes() const {
  const auto text = [plain = isPlain(command)](const QString& part) {
    // A line break cannot be written in a plain frame, and would begin another header.
    return plain ? QString(part).remove(u'\n').remove(u'\r') : escaped(part);
  };
  QString head = command + u'\n';
  for (const auto& [name, value] : headers) head += text(name) + u':' + text(value) + u'\n';
  const QByteArray content = body.toUtf8();
  if (!content.isEmpty()) head += u"content-length:"_s + QString::number(content.size()) + u'\n';
  return head.toUtf8() + '\n' + content + '\0';
}

std::optional<QList<StompFrame>> StompFrame::readAll(const QByteArray& bytes) {
  QList<StompFrame> frames;
  for (qsizetype at = 0;;) {
    while (at < bytes.size() && (bytes[at] == '\n' || bytes[at] == '\r')) ++at;
    if (at == bytes.size()) return frames;
    const auto command = takeLine(bytes, at);
    if (!command) return std::nullopt;
    StompFrame frame{*command, {}, {}};
    if (!takeHeaders(bytes, at, frame) || !takeBody(bytes, at, frame)) return std::nullopt;
    frames += frame;
  }
}

}  // namespace services
