// What stands in place of the people while there is no meeting to see.
#pragma once

#include "l10n/app_localizations.h"
#include "providers/joining/room_values.h"
#include "providers/room_page/room_events.h"
#include "providers/room_session/room_reconnect_controller.h"
#include "providers/room_session/room_state.h"

namespace providers {

struct RoomMessage {
  enum class Kind { none, joining, ended, offline, reconnecting, lost };

  Kind kind = Kind::none;
  QString title;
  QString text;
  bool canRejoin = false;
  bool canLeave = false;
  friend bool operator==(const RoomMessage&, const RoomMessage&) = default;
};

// Who was never inside is not brought back.
RoomMessage roomMessage(const l10n::AppLocalizations& texts, const RoomState& room,
                        const RoomReconnectStatus& reconnect,
                        const std::optional<MeetingEndReason>& endReason, bool wasInside);

// The banner of a meeting's last minute; empty before that.
QString endingText(const l10n::AppLocalizations& texts, const RoomEvents::Ending& ending);

// What is said when the page has gone after such an end.
QString farewellText(const l10n::AppLocalizations& texts, const data::RoomEnd& end,
                     const std::optional<MeetingEndReason>& endReason);

}  // namespace providers
