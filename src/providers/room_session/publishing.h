// What the local user may send into the room.
#pragma once

#include "providers/room_session/room_state.h"

namespace providers {

// The host may send everything, whatever the media room says. While nobody knows, everybody may.
bool mayPublish(const RoomState& room, media::TrackSource source);

}  // namespace providers
