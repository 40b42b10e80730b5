// What lives and ends with the media room: the local devices, subscriptions, statistics and so on.
// The room session calls its companions; they reach the room through liveKitServiceProvider.
//
//   class SenderStatsLog : public RoomCompanion { … };
//   extern const kit::Provider<std::shared_ptr<SenderStatsLog>> senderStatsLogProvider;
//
// and a line in room_session/room_companions.cpp.
#pragma once

#include "kit/state/container.h"
#include "media/media_client.h"

namespace providers {

class RoomCompanion {
 public:
  virtual ~RoomCompanion() = default;

  // A join has begun. What takes long starts here, beside the way to the room's token.
  virtual void joining() {}
  // The room stands. The user is in it when every companion has answered, one after another;
  // ended() may come meanwhile. A failure is logged and the join goes on.
  virtual kit::Task<> connected(std::shared_ptr<media::MediaRoom>) { co_return; }
  // The user sees the others. What he need not wait for comes now, in the same way.
  virtual kit::Task<> entered() { co_return; }
  // Something happened in the room, from its first moment on, so perhaps before connected(). A live
  // room state shows it already.
  virtual void happened(const media::RoomEvent&) {}
  // The room is left or lost, or was never reached. Follows each joining() once,
  // also when the program ends: then the companion's own ref is no longer alive.
  virtual void ended() {}
};

}  // namespace providers
