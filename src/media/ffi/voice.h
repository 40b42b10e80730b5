// Whether somebody speaks, by his sound.
#pragma once

#include <atomic>
#include <chrono>
#include <memory>

#include "media/media_client.h"

namespace media::ffi {

class Voice {
 public:
  explicit Voice(Track& track);

  // Something other than the sound says that he speaks.
  void begin() { *last_ = Clock::now(); }
  bool speaks() const;

 private:
  using Clock = std::chrono::steady_clock;

  // Sound travels on media threads.
  std::shared_ptr<std::atomic<Clock::time_point>> last_;
  Tap tap_;
};

}  // namespace media::ffi
