// Why somebody is not in a meeting: he was refused, or was in it and is not any more.
#pragma once

#include "core/errors/plan_limit_refusal.h"
#include "data/failure.h"
#include "kit/instant.h"

namespace data {

struct RoomEnd {
  enum class Reason {
    waitingRoom,
    passcodeNeeded,
    lockedOut,  // after too many wrong passcodes
    accountNeeded,
    joinedElsewhere,  // the account is in the meeting already
    notStarted,
    notOpenNow,  // a series between two of its times
    linkExpired,
    ended,
    removed,
    displaced,  // by another device of the same person
    planLimit,
    full,
    refused,       // for another reason, which the service tells in words
    noAnswer,      // of the meeting service
    noConnection,  // to the media server
    noMediaPath,   // it answers, and no sound or picture passes
    notSecure,
    noMediaLibrary,
    connectionLost
  };

  Reason reason = Reason::connectionLost;
  QString device = {};                    // where the account is: "web"
  std::optional<kit::Instant> time = {};  // since when, or when the series opens next
  std::optional<core::PlanLimitRefusal> limit = {};
  QString words = {};      // the service's own, of what it refuses
  bool wasInside = false;  // a moment ago

  friend bool operator==(const RoomEnd&, const RoomEnd&) = default;
};

// As which a reason travels, and stands in the log.
QString codeOf(RoomEnd::Reason reason);
// The reason whose code the service names.
std::optional<RoomEnd::Reason> reasonIn(const QString& words);

// The service lets nobody in, or does not answer. The text is for the log.
class EntryRefusal : public Failure {
 public:
  EntryRefusal(RoomEnd end, const QString& text) : Failure(text), end(std::move(end)) {}
  const RoomEnd end;
};

}  // namespace data
