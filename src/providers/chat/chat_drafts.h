// What was written in a meeting's chat and has not gone out. Each conversation has its own, which
// outlives the panel and the page: whoever comes back to the meeting finds it again.
#pragma once

#include "kit/state/container.h"
#include "kit/task.h"
#include "providers/chat/chat_state.h"

namespace providers {

struct ChatDraft {
  QString text;  // with its mentions in markup
  ChatState::Message replyTo;
  // A message that is being corrected, and how it shall read. The text waits until that has ended.
  ChatState::Message corrected;
  QString correction;

  // What stands in the field.
  QString& written() { return corrected ? correction : text; }
  // What is lost when nobody sends it: a correction only once it says something new.
  QStringList unsent() const;
  // For a correction that will not reach its message: what it says is a text like any other.
  void endCorrection();
  // Puts what could not be sent before what was written since.
  void takeBack(const QString& unsent);

  friend bool operator==(const ChatDraft&, const ChatDraft&) = default;
};

// By the other person's chat id. Everybody's conversation has none.
using ChatDrafts = QHash<QString, ChatDraft>;
// Those of the person who uses the program, in one meeting. Somebody whose session has ended under
// them finds them again once he has signed in.
kit::Cell<ChatDrafts> chatDrafts(const kit::state::Reader& values, const QString& meetingId);

ChatDraft chatDraft(const kit::state::Reader& values, const QString& meetingId,
                    const std::optional<QString>& peer);
void keepChatDraft(const kit::state::Reader& values, const QString& meetingId,
                   const std::optional<QString>& peer, const ChatDraft& draft);

// What was written before the meeting ended was meant for then, and he was told that it was not
// sent. Once another one is on, nobody finds it in the field, unless he has written on since.
kit::Task<> forgetEarlierDrafts(kit::Ref values, QString meetingId,
                                std::optional<QString> chatToken);

// With the whole chat here, a message that is missing stood in an earlier session of the meeting:
// there it can be neither corrected nor answered any more.
void freeChatDrafts(const kit::state::Reader& values, const QString& meetingId,
                    const ChatState& chat);

// Whether the end of the program would lose something that was written in this chat.
bool hasUnsent(const ChatDrafts& drafts, const ChatState& chat, bool isOnline);

}  // namespace providers
