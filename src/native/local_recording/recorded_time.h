// How long a recording is by now: the time since its start without the pauses.
#pragma once

#include <chrono>
#include <condition_variable>
#include <mutex>

namespace native {

class RecordedTime {
 public:
  using Duration = std::chrono::steady_clock::duration;

  void start();
  void pause();
  void resume();
  void stop();  // The recording grows no longer.

  // Waits until the recording is this long; false when it was stopped before.
  bool waitFor(Duration length);

  Duration length() const;
  // Takes time out of the recording that is lost to it.
  void forget(Duration lost);

  bool isStopped() const;
  Duration sinceStop() const;

 private:
  using Clock = std::chrono::steady_clock;
  Duration lengthAt(Clock::time_point now) const;

  mutable std::mutex lock_;
  std::condition_variable changed_;
  Duration before_{};  // Up to the last pause.
  Clock::time_point since_;
  bool growing_ = false;
  bool stopped_ = true;
};

}  // namespace native
