// What one page of the way into a meeting leaves for the next.
#pragma once

#include <optional>

#include <QString>

#include "kit/instant.h"
#include "kit/state/container.h"

namespace providers {

// What was entered, or found out, on the way into one meeting. Forgotten when it is left.
struct JoinValues {
  std::optional<QString> guestName;
  QString title;
  std::optional<QString> passcode;
  QString seriesId;                     // in the links of a whole series, which lead to this room
  std::optional<kit::Instant> opensAt;  // a series that is not on
  int turnedBack = 0;                   // by the media room, since he was last inside
  bool isNewGuest = false;              // nobody of this name was here before
  friend bool operator==(const JoinValues&, const JoinValues&) = default;
};
extern const kit::Family<kit::Cell<JoinValues>, QString> joinValuesProvider;  // by meeting

// The meeting that somebody wanted to join before signing in. Whoever turns away from signing in
// has given it up.
struct PendingJoin {
  QString meetingId;
  QString passcode;
  QString accountId = {};  // who was on his way there; empty for anybody
  friend bool operator==(const PendingJoin&, const PendingJoin&) = default;
};
extern const kit::Cell<std::optional<PendingJoin>> pendingJoinProvider;

}  // namespace providers
