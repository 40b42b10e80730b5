// Brings a camera back that the system has taken away while the user wanted it on.
#pragma once

#include "providers/devices/local_media_control.h"

namespace providers {

class CameraHealth final : public RoomCompanion, public std::enable_shared_from_this<CameraHealth> {
 public:
  explicit CameraHealth(kit::Ref ref);

  kit::Task<> connected(std::shared_ptr<media::MediaRoom> room) override;
  void happened(const media::RoomEvent& event) override;
  void ended() override { timer_.cancel(); }

 private:
  void check();
  kit::Task<> republish();

  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<services::LiveKitService> service_;
  std::shared_ptr<services::LocalTracks> tracks_;
  std::shared_ptr<LocalMediaControl> control_;
  kit::Timer timer_;
  int missingPasses_ = 0;
  int attempts_ = 0;
};

extern const kit::Provider<std::shared_ptr<CameraHealth>> cameraHealthProvider;

}  // namespace providers
