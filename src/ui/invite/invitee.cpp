#include "ui/invite/invitee.h"

#include "core/utils/email_validation.h"
#include "kit/text.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

const QRegularExpression& separator() {
  static const QRegularExpression signs(u"[,;\n]"_s);
  return signs;
}

}  // namespace

std::optional<Invitee> Invitee::read(const QString& text) {
  static const QRegularExpression named(uR"re(\A"?([^"<>]*)"?\s*<([^<>]*)>\z)re"_s);
  const QString written = text.trimmed();
  const auto parts = named.match(written);
  const QString address = parts.hasMatch() ? parts.captured(2).trimmed() : written;
  if (!core::isValidEmail(address)) return std::nullopt;
  const QString name = kit::plainLine(parts.captured(1)).trimmed();
  return name.isEmpty() ? typed(address) : Invitee{name, address};
}

qsizetype endOfFinished(const QString& text) { return text.lastIndexOf(separator()) + 1; }

ReadInvitees readInvitees(const QString& text) {
  ReadInvitees read;
  auto& [people, unread] = read;
  qsizetype end = -1;
  bool isNameBegun = false;
  for (const auto& part : text.split(separator())) {
    end += part.size() + 1;
    const QString piece = part.trimmed();
    if (piece.isEmpty()) continue;
    // What a comma parts from "Anna <anna@x.org>" is the beginning of her name: "Li, Anna <…>".
    const bool isNamed = isNameBegun && piece.contains(u'<');
    const auto who = Invitee::read(isNamed ? unread.last() + u", "_s + piece : piece);
    isNameBegun = !who && !piece.contains(u'@') && text.mid(end, 1) == u",";
    if (!who) {
      unread += piece;
      continue;
    }
    if (isNamed) unread.removeLast();
    people += *who;
  }
  return read;
}

}  // namespace ui
