#include "providers/room/room_companion.h"

namespace providers {

const kit::Provider<RoomCompanions> roomCompanionsProvider{"roomCompanions", makeRoomCompanions};

}  // namespace providers
