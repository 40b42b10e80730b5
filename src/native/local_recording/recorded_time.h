// How long a recording is by now: the time since its start without the pauses.
#pragma once

#include <chrono>
#include <condition_variable>
#include <memory>
#include <mutex>

namespace native {

// What a recording runs by. Tests bring one that they move themselves.
class RecordingClock {
 public:
  using Point = std::chrono::steady_clock::time_point;
  virtual ~RecordingClock() = default;
  virtual Point now() const { return std::chrono::steady_clock::now(); }
  // Waits for this moment or for the change, whichever comes first.
  virtual void wait(std::condition_variable& change, std::unique_lock<std::mutex>& lock,
                    Point until) {
    change.wait_until(lock, until);
  }
};

class RecordedTime {
 public:
  using Duration = std::chrono::steady_clock::duration;

  explicit RecordedTime(std::shared_ptr<RecordingClock> clock) : clock_(std::move(clock)) {}

  void start();
  void pause();
  void resume();
  void stop();  // The recording grows no longer.

  // Waits until the recording is this long; false when it was stopped before.
  bool waitFor(Duration length);

  Duration length() const;
  // Takes time out of the recording that is lost to it.
  void forget(Duration lost);

  Duration sinceStop() const;

 private:
  Duration lengthAt(RecordingClock::Point now) const;

  const std::shared_ptr<RecordingClock> clock_;
  mutable std::mutex lock_;
  std::condition_variable changed_;
  Duration before_{};  // Up to the last pause.
  RecordingClock::Point since_;
  bool growing_ = false;
  bool stopped_ = true;
};

}  // namespace native
