// Whether a meeting has ended since the user was in it. A program whose line was cut, or whose
// computer slept, hears nothing of the end, and by the time it comes back others may meet in the
// same room. The chat knows its sessions apart.
#pragma once

#include "data/repositories/chat_repository.h"
#include "kit/state/container.h"

namespace data {
class MeetingRepository;
}

namespace providers {

enum class SessionNews { none, start, end };
SessionNews sessionNewsIn(const data::ChatMessageModel& message);

// By this a session is known again: a message that stood in its chat when the user came in.
struct SessionSign {
  std::int64_t messageId = 0;
  bool hasBegun = false;  // not while people wait in the meeting for its host

  // The chat's next message. After the last one this is the session that is on.
  void read(const data::ChatMessageModel& message);
  friend bool operator==(const SessionSign&, const SessionSign&) = default;
};

// The session that the user is in, by the meeting. None until its chat is read.
extern const kit::Family<kit::Cell<std::optional<SessionSign>>, QString> ownSessionProvider;

// Asks the service, and fails when that does not answer. What it wrote before `from`, by its own
// clock, ended nothing: an earlier session may be closed late.
kit::Task<bool> hasEnded(kit::Ref values, SessionSign session, QString meetingId,
                         data::ChatToken token, kit::Instant from = {});

// Whether the service says that no meeting is on there. Not when it says nothing.
kit::Task<bool> isIdle(std::shared_ptr<data::MeetingRepository> meetings, QString meetingId);

}  // namespace providers
