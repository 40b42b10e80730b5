#include "media/capture/paced_capture.h"

#include <chrono>

namespace media {

kit::Task<> PacedCapture::start(Receiver receiver) {
  grab_ = open_();
  outlet_ = std::make_shared<Outlet>(std::move(receiver));
  const auto pace =
      std::chrono::microseconds(static_cast<int64_t>(1e6 / std::max(1.0, frameRate_)));
  thread_ = std::jthread([&grab = grab_, pace, outlet = outlet_](std::stop_token stop) {
    auto next = std::chrono::steady_clock::now();
    while (!stop.stop_requested()) {
      const VideoFrame frame = grab();
      if (frame.isNull()) return Outlet::reportEnd(outlet);
      outlet->send(frame);
      next = std::max(next + pace, std::chrono::steady_clock::now());
      std::this_thread::sleep_until(next);
    }
  });
  co_return;
}

void PacedCapture::stop() {
  if (outlet_) outlet_->close();
  outlet_.reset();
  thread_ = {};
  grab_ = nullptr;
}

}  // namespace media
