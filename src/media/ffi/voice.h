// When somebody's sound was last heard.
#pragma once

#include <atomic>
#include <chrono>
#include <memory>

#include "media/feed.h"
#include "media/frames.h"

namespace media::ffi {

class Voice {
 public:
  explicit Voice(Feed<AudioFrame>& sound);

  // Something other than the sound says that he speaks.
  void renew() { *last_ = Clock::now(); }
  bool isQuiet() const;

 private:
  using Clock = std::chrono::steady_clock;

  // Sound travels on media threads.
  std::shared_ptr<std::atomic<Clock::time_point>> last_;
  Tap tap_;
};

}  // namespace media::ffi
