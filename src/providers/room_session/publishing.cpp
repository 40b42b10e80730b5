#include "providers/room_session/publishing.h"

namespace providers {

bool mayPublish(const RoomState& room, media::TrackSource source) {
  if (room.isHost()) return true;
  const auto* const self = room.localParticipant();
  return !self || self->permissions.allows(source);
}

}  // namespace providers
