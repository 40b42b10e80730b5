// What was written in a meeting's chat and has not gone out. Each conversation has its own, which
// outlives the panel and the page: whoever comes back to the meeting finds it again.
#pragma once

#include "kit/state/container.h"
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

// By the meeting's id, then by the other person's chat id. Everybody's conversation has none.
using ChatDrafts = QHash<QString, ChatDraft>;
extern const kit::Family<kit::Cell<ChatDrafts>, QString> chatDraftsProvider;

ChatDraft chatDraft(const kit::state::Reader& values, const QString& meetingId,
                    const std::optional<QString>& peer);
void keepChatDraft(const kit::state::Reader& values, const QString& meetingId,
                   const std::optional<QString>& peer, const ChatDraft& draft);

}  // namespace providers
