#include "services/media/camera_watchdog.h"

#include <atomic>

using namespace std::chrono_literals;

namespace services {

void CameraWatchdog::watch(const std::shared_ptr<media::LocalTrack>& camera) {
  limit_.cancel();
  pictures_.end();
  if (!camera) return;
  const auto seen = std::make_shared<std::atomic<bool>>(false);
  pictures_ = camera->pictures().listen([seen](const media::VideoFrame&) { *seen = true; });
  limit_ = clock_->after(3s, [this, seen] {
    pictures_.end();
    if (!*seen) silent_();
  });
}

}  // namespace services
