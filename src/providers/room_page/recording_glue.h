// Ties recording to the open page: tells people once that they are recorded, gives the local
// recorder its picture, and starts it where the meeting wants that.
#pragma once

#include "providers/room_page/room_part.h"

namespace providers {

class RecordingGlue : public RoomPart {
 public:
  explicit RecordingGlue(RoomDesk& desk) : RoomPart(desk) {}

  void start();
  void roomChanged(const RoomState* previous, const RoomState& next);

 private:
  void recordingChanged(bool before, bool now);
  void announce();
  kit::Task<> seed();
  kit::Task<bool> trySeed();
  kit::Task<> recordAutomatically();

  bool announced_ = false;
  bool triedAutomatically_ = false;
};

}  // namespace providers
