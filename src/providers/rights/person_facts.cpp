#include "providers/rights/person_facts.h"

#include <algorithm>

#include <QRegularExpression>

using namespace Qt::StringLiterals;

namespace providers {

// The facts may stand beside others or within them, so they are searched for.
QString chatIdOf(const media::Participant& person) {
  static const QRegularExpression entry(uR"re("chatId"\s*:\s*"([^"]+)")re"_s);
  static const QRegularExpression guest(u"^guest-(.+)"_s), user(u"^([0-9]+)-"_s);
  if (const auto told = entry.match(person.metadata); told.hasMatch()) return told.captured(1);
  if (const auto found = guest.match(person.identity); found.hasMatch())
    return u"g:"_s + found.captured(1);
  const auto found = user.match(person.identity);
  return found.hasMatch() ? u"u:"_s + found.captured(1) : QString();
}

bool hasRole(const media::Participant& person, const QString& role) {
  static const QRegularExpression entry(uR"re("role"\s*:\s*"([^"]*)")re"_s);
  for (auto found = entry.globalMatch(person.metadata); found.hasNext();)
    if (found.next().captured(1) == role) return true;
  return false;
}

bool waitsToBeLetIn(const media::Participant& person) {
  static const QRegularExpression waiting(uR"("waitingRoom"\s*:\s*true)"_s);
  return person.metadata.contains(waiting);
}

bool sharesScreen(const media::Participant& person) {
  return std::ranges::any_of(person.publications, [](const media::Publication& one) {
    return one.source == media::TrackSource::screenShare && !one.muted;
  });
}

bool showAsSpeaking(const media::Participant& person) {
  const auto* const voice = person.voice();
  return person.isSpeaking && voice && !voice->muted;
}

}  // namespace providers
