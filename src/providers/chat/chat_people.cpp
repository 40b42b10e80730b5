#include "providers/chat/chat_people.h"

#include <algorithm>

#include "l10n/localization.h"
#include "providers/meetings/meeting_details.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/person_facts.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/co_hosts.h"

using namespace Qt::StringLiterals;

namespace providers {

QList<ChatPerson> peopleInRoom(const RoomState& room) {
  QList<ChatPerson> people;
  for (const auto& participant : room.participants())
    if (const QString chatId = chatIdOf(participant); !participant.isLocal && !chatId.isEmpty())
      people.append({chatId, participant.name});
  return people;
}

QStringList chatPeople(const ChatState& chat, const QList<ChatPerson>& inRoom) {
  QStringList people = chat.directPeers;
  for (const auto& person : inRoom)
    if (person.chatId != chat.myChatId && !people.contains(person.chatId)) people += person.chatId;
  return people;
}

QList<ChatPerson> peopleNamed(const QList<ChatPerson>& people, const QString& typed) {
  // Taken apart, half a syllable of Korean is the beginning of the whole one.
  const auto apart = [](const QString& text) {
    return text.normalized(QString::NormalizationForm_KD);
  };
  const QString wanted = apart(typed);
  QList<ChatPerson> first, others;
  for (const auto& person : people) {
    const QString name = u' ' + apart(person.name);
    if (name.contains(u' ' + wanted, Qt::CaseInsensitive))
      first += person;
    else if (name.contains(wanted, Qt::CaseInsensitive))
      others += person;
  }
  // In the scripts of India a consonant has this sign until its vowel is typed. Some names end with
  // it, so it counts wherever it fits.
  constexpr int virama = 9;
  const bool isHalf = !typed.isEmpty() && typed.back().combiningClass() == virama;
  const auto found = first + others;
  return found.isEmpty() && isHalf ? peopleNamed(people, typed.chopped(1)) : found;
}

bool ChatRules::maySendTo(const std::optional<QString>& peer) const {
  if (leads) return true;
  if (permission == u"GROUP_ONLY") return !peer;
  if (permission == u"HOSTS_ONLY") return peer && moderators.contains(*peer);
  return permission != u"NO_ONE";
}

QString ChatRules::whyNotTo(const std::optional<QString>& peer) const {
  if (maySendTo(peer)) return {};
  const auto texts = l10n::texts();
  return permission == u"GROUP_ONLY"   ? texts.chat_blockedGroupOnly()
         : permission == u"HOSTS_ONLY" ? texts.chat_blockedHostsOnly()
                                       : texts.chat_blockedNoOne();
}

bool ChatRules::mayStartConversation() const {
  return leads || permission == u"EVERYONE" || permission == u"HOSTS_ONLY";
}

bool ChatRules::offers(const QString& chatId) const {
  return leads || permission != u"HOSTS_ONLY" || moderators.contains(chatId);
}

ChatRules chatRules(const kit::state::Reader& values, const QString& meetingId) {
  ChatRules rules{.leads = values.read(effectiveHostProvider)};
  if (const auto meeting = meetingOf(values.read(meetingDetailsNotifierProvider(meetingId))))
    rules.permission = meeting->chatPermission;
  rules.moderators = chatModerators(values.read(roomNotifierProvider), values.read(coHostProvider));
  return rules;
}

QSet<QString> chatModerators(const RoomState& room, const QSet<QString>& coHosts) {
  QSet<QString> moderators;
  for (const auto& participant : room.participants()) {
    if (participant.isLocal || !leadsMeeting(participant, coHosts)) continue;
    if (const QString chatId = chatIdOf(participant); !chatId.isEmpty()) moderators += chatId;
  }
  return moderators;
}

}  // namespace providers
