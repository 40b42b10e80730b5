#include "ui/invite/invitee.h"

#include "core/utils/email_validation.h"
#include "kit/text.h"

using namespace Qt::StringLiterals;

namespace ui {

std::optional<Invitee> Invitee::read(const QString& text) {
  static const QRegularExpression named(uR"re(\A"?([^"]*)"?\s*<([^<>]*)>\z)re"_s);
  const QString written = text.trimmed();
  const auto parts = named.match(written);
  const QString address = parts.hasMatch() ? parts.captured(2).trimmed() : written;
  if (!core::isValidEmail(address)) return std::nullopt;
  const QString name = kit::plainLine(parts.captured(1)).trimmed();
  return name.isEmpty() ? typed(address) : Invitee{name, address};
}

}  // namespace ui
