#include "providers/room_companion.h"

namespace providers {

// What others wait for comes first: people are heard before the own camera is open.
RoomCompanions makeRoomCompanions(kit::Ref) { return {}; }

}  // namespace providers
