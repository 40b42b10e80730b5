#include "data/room_end.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace data {
namespace {

using enum RoomEnd::Reason;

struct Code {
  RoomEnd::Reason reason;
  QLatin1StringView code;
};

constexpr Code codes[] = {{waitingRoom, "waiting_room_required"_L1},
                          {passcodeNeeded, "passcode_required"_L1},
                          {lockedOut, "passcode_locked_out"_L1},
                          {accountNeeded, "authentication_required"_L1},
                          {joinedElsewhere, "already_joined"_L1},
                          {notStarted, "meeting_not_started"_L1},
                          {notOpenNow, "not_in_schedule"_L1},
                          {linkExpired, "meeting_link_expired"_L1},
                          {ended, "meeting_ended_by_host"_L1},
                          {removed, "removed_from_meeting_by_host"_L1},
                          {displaced, "duplicate_meeting_session"_L1},
                          {planLimit, "plan_limit"_L1},
                          {full, "meeting_full"_L1},
                          {refused, "entry_refused"_L1},
                          {noAnswer, "no_answer"_L1},
                          {noConnection, "meeting_connect_failed"_L1},
                          {noMediaPath, "no_media_path"_L1},
                          {notSecure, "meeting_not_secure"_L1},
                          {noMediaLibrary, "no_media_library"_L1},
                          {connectionLost, "connection_lost"_L1}};

}  // namespace

QString codeOf(RoomEnd::Reason reason) {
  return std::ranges::find(codes, reason, &Code::reason)->code;
}

std::optional<RoomEnd::Reason> reasonIn(const QString& words) {
  const auto named = [&](const Code& one) { return words.contains(one.code); };
  const auto* const found = std::ranges::find_if(codes, named);
  return found == std::end(codes) ? std::nullopt : std::optional(found->reason);
}

}  // namespace data
