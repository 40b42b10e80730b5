// Whether a meeting has ended since the user was in it. A program whose line was cut, or whose
// computer slept, hears nothing of the end, and by the time it comes back others may meet in the
// same room. The chat knows its sessions apart.
#pragma once

#include "data/repositories/chat_repository.h"
#include "kit/state/container.h"

namespace providers {

// By this a session is known again: a message that stood in its chat when the user came in.
struct SessionSign {
  std::int64_t messageId = 0;
  bool hasBegun = false;  // not while people wait in the meeting for its host
  bool isOver = false;
  friend bool operator==(const SessionSign&, const SessionSign&) = default;
};

enum class SessionNews { none, start, end };
SessionNews sessionNewsIn(const data::ChatMessageModel& message);

// The session that is on, by the messages of the meeting's chat: those that tell of sessions, and
// the first that is here of a chat that `isLong`.
SessionSign signOfSession(const QList<data::ChatMessageModel>& messages, bool isLong);

// The session that the user is in, by the meeting. None until its chat is read.
extern const kit::Family<kit::Cell<std::optional<SessionSign>>, QString> ownSessionProvider;

// Asks the service, and fails when that does not answer.
kit::Task<bool> hasEnded(SessionSign session, std::shared_ptr<data::ChatRepository> chats,
                         QString meetingId, data::ChatToken token);

}  // namespace providers
