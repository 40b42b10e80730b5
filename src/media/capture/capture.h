// Something that produces pictures or sound for a local track.
#pragma once

#include <functional>
#include <memory>

#include <QString>

#include "kit/task.h"
#include "media/frames.h"

namespace media {

template <typename Frame>
class Capture {
 public:
  struct Receiver {
    std::function<void(const Frame&)> frame;  // on a thread of the capture
    std::function<void()> ended;              // on the application's thread: the device is gone
  };

  virtual ~Capture() = default;
  virtual QString deviceId() const = 0;
  // Fails with MediaError when the device does not open.
  virtual kit::Task<> start(Receiver receiver) = 0;
  // Afterwards the receiver is not called any more.
  virtual void stop() = 0;
};

using VideoCapture = Capture<VideoFrame>;
using AudioCapture = Capture<AudioFrame>;

}  // namespace media
