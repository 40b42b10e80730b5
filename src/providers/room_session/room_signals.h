// Takes to their places what happens in the media room beside pictures and sound: data packets,
// the state of the recording, changed tracks and permissions.
#pragma once

#include "providers/devices/room_companion.h"

namespace providers {

class RoomSignals : public RoomCompanion {
 public:
  explicit RoomSignals(kit::Ref ref) : ref_(std::move(ref)) {}

  void joining() override;
  void happened(const media::RoomEvent& event) override;
  void ended() override;

 private:
  void deliver(const media::event::DataReceived& packet);

  kit::Ref ref_;
};

extern const kit::Provider<std::shared_ptr<RoomSignals>> roomSignalsProvider;

// These grow with every change of the room's tracks and of somebody's permissions.
extern const kit::Cell<int> roomTrackRevisionProvider;
extern const kit::Cell<int> roomPermissionRevisionProvider;

}  // namespace providers
