#include "ui/room/participant_menu/participant_facts.h"

#include <QRegularExpression>

#include "providers/rights/person_facts.h"

using namespace Qt::StringLiterals;

namespace ui {

QString canonicalIdOf(const media::Participant& person) {
  static const QRegularExpression account(u"^([0-9]+)-"_s);
  static const QLatin1String guest("guest-");
  if (const QString known = providers::chatIdOf(person); !known.isEmpty()) return known;
  if (person.identity.startsWith(guest)) return u"g:"_s + person.identity.sliced(guest.size());
  const auto found = account.match(person.identity);
  return found.hasMatch() ? u"u:"_s + found.captured(1) : QString();
}

}  // namespace ui
