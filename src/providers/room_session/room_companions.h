// All that lives with the media room, in the order in which the room session calls it.
#pragma once

#include "providers/devices/room_companion.h"

namespace providers {

using RoomCompanions = std::vector<std::shared_ptr<RoomCompanion>>;

// Making them must not touch the room session.
extern const kit::Provider<RoomCompanions> roomCompanionsProvider;

}  // namespace providers
