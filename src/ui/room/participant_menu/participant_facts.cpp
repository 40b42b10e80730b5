#include "ui/room/participant_menu/participant_facts.h"

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace ui {

QString canonicalIdOf(const media::Participant& person) {
  static const QRegularExpression chatId(uR"re("chatId"\s*:\s*"([^"]+)")re"_s);
  static const QRegularExpression account(u"^([0-9]+)-"_s);
  static const QLatin1String guest("guest-");
  if (const auto found = chatId.match(person.metadata); found.hasMatch()) return found.captured(1);
  if (person.identity.startsWith(guest)) return u"g:"_s + person.identity.sliced(guest.size());
  const auto found = account.match(person.identity);
  return found.hasMatch() ? u"u:"_s + found.captured(1) : QString();
}

bool hasRole(const media::Participant& person, const QString& role) {
  static const QRegularExpression entry(uR"re("role"\s*:\s*"([^"]*)")re"_s);
  for (auto found = entry.globalMatch(person.metadata); found.hasNext();)
    if (found.next().captured(1) == role) return true;
  return false;
}

}  // namespace ui
