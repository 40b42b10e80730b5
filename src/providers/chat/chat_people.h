// Whom one can write to, and who may.
#pragma once

#include <QSet>

#include "providers/chat/chat_state.h"
#include "providers/room_session/room_state.h"

namespace providers {

struct ChatPerson {
  QString chatId;
  QString name;
  friend bool operator==(const ChatPerson&, const ChatPerson&) = default;
};

// By chat id, how those are called who are or were in a meeting's room. Private words to somebody
// who has left go on under his name.
extern const kit::Family<kit::Cell<QHash<QString, QString>>, QString> chatNamesProvider;
// How somebody is called in a meeting's chat, also one who has left and never wrote.
QString chatNameOf(const kit::state::Reader& values, const QString& meetingId,
                   const QString& chatId);

// The other people in the room; their names may be empty.
QList<ChatPerson> peopleInRoom(const RoomState& room);
// The chat ids of those with whom there is a conversation, the latest first, then of everybody else
// in the room. Who has left comes last: a guest who is back with another device is another one, of
// the same name.
QStringList chatPeople(const ChatState& chat, const QList<ChatPerson>& inRoom);
// How much of a name is typed, the best first: all of it, a word, or the beginning of one. Where it
// only stands inside of a word, as "eve" in Steven, the person is not meant.
enum class NameFit { all, word, beginning, inside, none };
NameFit fitOf(const QString& name, const QString& typed);
// Those who have this in their names, in that order. An input method may still put it together.
QList<ChatPerson> peopleNamed(const QList<ChatPerson>& people, const QString& typed);

// Who has just written to the user alone, and is not read yet: whoever opens the chat now answers
// that, and nobody else may read it. None while he shares his screen, where all would read along.
std::optional<QString> privateCaller(const kit::state::Reader& values, const QString& meetingId);

// What the meeting allows people who do not lead it.
struct ChatRules {
  QString permission = QStringLiteral("EVERYONE");  // or "GROUP_ONLY", "HOSTS_ONLY", "NO_ONE"
  bool leads = false;
  QSet<QString> moderators;  // chat ids

  // None is the conversation of everybody.
  bool maySendTo(const std::optional<QString>& peer) const;
  // What to tell who may not; empty for who may.
  QString whyNotTo(const std::optional<QString>& peer) const;
  bool mayStartConversation() const;
  // Whether somebody is offered for a new conversation.
  bool offers(const QString& chatId) const;
  friend bool operator==(const ChatRules&, const ChatRules&) = default;
};

// As they are now: whoever sends something asks for them.
ChatRules chatRules(const kit::state::Reader& values, const QString& meetingId);

// The chat ids of those who lead the meeting.
QSet<QString> chatModerators(const RoomState& room, const QSet<QString>& coHosts);

}  // namespace providers
