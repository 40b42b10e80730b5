#include "providers/chat/chat_people.h"

#include <algorithm>

#include "core/utils/server_time.h"
#include "l10n/localization.h"
#include "providers/chat/chat_drafts.h"
#include "providers/chat/chat_notifier.h"
#include "providers/meetings/meeting_details.h"
#include "providers/rights/effective_host.h"
#include "providers/rights/person_facts.h"
#include "providers/room_session/room_notifier.h"
#include "providers/room_view/room_view.h"
#include "providers/signals/co_hosts.h"

using namespace Qt::StringLiterals;

namespace providers {

const kit::Family<kit::Cell<QHash<QString, QString>>, QString> chatNamesProvider{
    "chatNames", QHash<QString, QString>()};

QString chatNameOf(const kit::state::Reader& values, const QString& meetingId,
                   const QString& chatId) {
  const QString inRoom = values.read(chatNamesProvider(meetingId)).value(chatId);
  if (!inRoom.isEmpty()) return inRoom;
  const auto speakers = values.read(chatNotifierProvider(meetingId)).speakers;
  return speakers.contains(chatId) ? speakers[chatId].name : l10n::texts().room_participant();
}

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
  std::ranges::stable_partition(people, [&](const QString& chatId) {
    return std::ranges::find(inRoom, chatId, &ChatPerson::chatId) != inRoom.end();
  });
  return people;
}

namespace {

// Where a whole name is one word, its parts are meant as words are elsewhere.
bool isWrittenTogether(QChar letter) {
  const auto scripts = {QChar::Script_Han, QChar::Script_Hangul, QChar::Script_Hiragana,
                        QChar::Script_Katakana};
  return std::ranges::find(scripts, letter.script()) != scripts.end();
}

// The signs of Thai, and those of India, are letters like others.
bool isAccent(QChar sign) {
  const int kind = sign.combiningClass();
  return kind > 200 || (kind >= 10 && kind <= 35);  // of Latin letters, and of Hebrew and Arabic
}

}  // namespace

NameFit fitOf(const QString& name, const QString& typed) {
  using enum NameFit;
  // Taken apart, half a syllable of Korean is the beginning of the whole one.
  QString whole = name.normalized(QString::NormalizationForm_KD);
  const QString wanted = typed.normalized(QString::NormalizationForm_KD);
  if (whole.compare(wanted, Qt::CaseInsensitive) == 0) return all;
  // Many leave accents out: "maria" means María, not Mariana.
  whole.removeIf([&](QChar sign) { return isAccent(sign) && !wanted.contains(sign); });
  const auto isInWord = [&](qsizetype at) {
    return at >= 0 && at < whole.size() && (whole[at].isLetterOrNumber() || whole[at].isMark());
  };
  NameFit best = none;
  for (auto at = whole.indexOf(wanted, 0, Qt::CaseInsensitive); at >= 0;
       at = whole.indexOf(wanted, at + 1, Qt::CaseInsensitive)) {
    const bool begins = !isInWord(at - 1);
    if (begins && !isInWord(at + wanted.size())) return word;
    best = std::min(best, begins || isWrittenTogether(whole[at]) ? beginning : inside);
  }
  return best;
}

QList<ChatPerson> peopleNamed(const QList<ChatPerson>& people, const QString& typed) {
  if (typed.isEmpty()) return people;
  const auto fit = [&](const ChatPerson& person) { return fitOf(person.name, typed); };
  auto found = people;
  found.removeIf([&](const ChatPerson& person) { return fit(person) == NameFit::none; });
  std::ranges::stable_sort(found, {}, fit);
  // In the scripts of India a consonant has this sign until its vowel is typed. Some names end with
  // it, so it counts wherever it fits.
  constexpr int virama = 9;
  const bool isHalf = typed.back().combiningClass() == virama;
  return found.isEmpty() && isHalf ? peopleNamed(people, typed.chopped(1)) : found;
}

std::optional<QString> privateCaller(const kit::state::Reader& values, const QString& meetingId) {
  if (values.read(roomNotifierProvider).isScreenShareEnabled()) return std::nullopt;
  // Whoever has begun a private sentence ends it where it stands. One that he does not see, as a
  // space that was meant to let him talk, is none.
  const QString open = values.read(roomViewProvider).chatPeerId.what;
  ChatDraft begun = chatDraft(values, meetingId, open);
  begun.text = begun.text.trimmed();
  if (!open.isEmpty() && begun != ChatDraft()) return std::nullopt;
  const auto chat = values.read(chatNotifierProvider(meetingId));
  const auto latest = chat.messages.findLast([&](const data::ChatMessageModel& message) {
    const auto peer = chat.peerOf(message);
    return peer && chat.unreadByPeer.contains(*peer);
  });
  if (latest < 0) return std::nullopt;
  const auto& message = *chat.messages.at(latest);
  const auto peer = chat.peerOf(message);
  const auto& clock = *values.read(kit::clockProvider);
  constexpr auto news = std::chrono::minutes(5);
  // It may have come long after it was sent, as to a computer that slept. Later he has something to
  // say to everybody, but nothing to whoever he wrote to before.
  const auto called = chat.calledAt.constFind(*peer);
  const bool isNews = (called != chat.calledAt.cend() &&
                       (!open.isEmpty() || clock.monotonic() - *called < news)) ||
                      (message.sentAt && core::serverNow(clock) - *message.sentAt < news);
  return isNews ? peer : std::nullopt;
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
