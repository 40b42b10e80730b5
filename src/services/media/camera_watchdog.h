// Notices a camera that is open and shows nothing.
#pragma once

#include "kit/clock.h"
#include "media/media_client.h"

namespace services {

class CameraWatchdog {
 public:
  // `silent` is called once for a camera that gave no picture within three seconds.
  CameraWatchdog(std::shared_ptr<kit::Clock> clock, std::function<void()> silent)
      : clock_(std::move(clock)), silent_(std::move(silent)) {}

  // In place of the camera before; null ends the watching.
  void watch(const std::shared_ptr<media::LocalTrack>& camera);

 private:
  std::shared_ptr<kit::Clock> clock_;
  std::function<void()> silent_;
  media::Tap pictures_;
  kit::Timer limit_;
};

}  // namespace services
