#include "services/media/camera_watchdog.h"

namespace services {

void CameraWatchdog::watch(const std::shared_ptr<media::LocalTrack>& camera,
                           kit::Duration patience) {
  if (camera && camera == camera_.lock()) return;
  camera_ = camera;
  look_.cancel();
  pictures_.end();
  if (!camera) return;
  const auto shows = std::make_shared<std::atomic<bool>>(false);
  pictures_ = camera->pictures().listen([shows](const media::VideoFrame&) { *shows = true; });
  wait(shows, patience, false);
}

// Counted from the last look: after a pause of the whole program, looks of a fixed beat would
// follow each other at once.
void CameraWatchdog::wait(std::shared_ptr<std::atomic<bool>> shows, kit::Duration patience,
                          bool hasShown) {
  look_ = clock_->after(patience, [=, this] {
    if (shows->exchange(false)) return wait(shows, patience, true);
    pictures_.end();
    silent_(hasShown);
  });
}

}  // namespace services
