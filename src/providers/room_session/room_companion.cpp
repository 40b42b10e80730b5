#include "providers/room_session/room_companion.h"

namespace providers {

const kit::Provider<RoomCompanions> roomCompanionsProvider{"roomCompanions", makeRoomCompanions};

}  // namespace providers
