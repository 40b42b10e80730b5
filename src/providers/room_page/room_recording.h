// Ties recording to the open page: tells people once that they are recorded, gives the local
// recorder its picture, and starts it where the meeting wants that.
#pragma once

#include "kit/tasks.h"
#include "providers/room_page/room_part.h"

namespace services {
struct RecordingScene;
}

namespace providers {

struct LocalRecordingRoomState;

class RoomRecording : public RoomPart {
 public:
  explicit RoomRecording(RoomContext& context) : RoomPart(context) {}

  void start();
  void roomChanged(const RoomState* previous, const RoomState& next);
  // Who records, and who may: events tell only what changes while they are heard.
  void askAgain();

 private:
  void recordingChanged(bool before, bool now);
  bool isRecorded() const;
  void announce();
  bool isPermitted(const LocalRecordingRoomState& state) const;
  void permissionChanged(bool permitted);
  void rightChanged(bool mayRecord);
  kit::Task<> seed(kit::Generation::Token question);
  kit::Task<bool> trySeed();
  kit::Task<> recordAutomatically();
  void receive(const services::RecordingScene& scene) const;

  kit::Generation questions_;
  bool announced_ = false;
  bool triedAutomatically_ = false;
};

}  // namespace providers
