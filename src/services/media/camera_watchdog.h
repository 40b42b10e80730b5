// Notices a camera that is open and shows nothing, from the beginning or since it froze.
#pragma once

#include <atomic>

#include "kit/clock.h"
#include "media/media_client.h"

namespace services {

class CameraWatchdog {
 public:
  // Called once for a camera that gave no picture for as long as was waited for one.
  using Silent = std::function<void(bool hasShown)>;

  CameraWatchdog(std::shared_ptr<kit::Clock> clock, Silent silent)
      : clock_(std::move(clock)), silent_(std::move(silent)) {}

  // In place of the camera before; null ends the watching.
  void watch(const std::shared_ptr<media::LocalTrack>& camera,
             kit::Duration patience = std::chrono::seconds(3));

 private:
  void wait(std::shared_ptr<std::atomic<bool>> shows, kit::Duration patience, bool hasShown);

  std::shared_ptr<kit::Clock> clock_;
  Silent silent_;
  std::weak_ptr<media::LocalTrack> camera_;
  media::Tap pictures_;
  kit::Timer look_;
};

}  // namespace services
