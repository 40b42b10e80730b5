/*
 * Keeps the length as time already banked in before_ plus, while growing_ is set, the time since
 * since_. The public methods take lock_ and read the clock under it; lengthAt() expects the lock
 * to be held. resume() and stop() wake waitFor(), because both change what it waits for.
 */
#include "native/local_recording/recorded_time.h"

namespace native {

void RecordedTime::start() {
  const std::lock_guard lock(lock_);
  before_ = {};
  since_ = clock_->now();
  growing_ = true;
  stopped_ = false;
}

void RecordedTime::pause() {
  const std::lock_guard lock(lock_);
  // Banked before growing_ is cleared, or the running stretch would be lost. A waiter needs no
  // wake-up: at its old moment it finds time still missing and waits on.
  before_ = lengthAt(clock_->now());
  growing_ = false;
}

void RecordedTime::resume() {
  {
    const std::lock_guard lock(lock_);
    if (growing_ || stopped_) return;
    since_ = clock_->now();
    growing_ = true;
  }
  changed_.notify_all();
}

void RecordedTime::stop() {
  {
    const std::lock_guard lock(lock_);
    const auto now = clock_->now();
    before_ = lengthAt(now);
    // From here on since_ is the moment of the stop, which sinceStop() counts from.
    since_ = now;
    growing_ = false;
    stopped_ = true;
  }
  changed_.notify_all();
}

bool RecordedTime::waitFor(Duration length) {
  std::unique_lock lock(lock_);
  while (!stopped_) {
    const auto now = clock_->now();
    const Duration missing = length - lengthAt(now);
    if (missing <= Duration::zero()) return true;
    // With 4 of 10 seconds recorded this waits 6 more. In a pause no moment can be named, so only
    // a notification ends the wait.
    clock_->wait(changed_, lock, growing_ ? now + missing : RecordingClock::Point::max());
  }
  return false;
}

RecordedTime::Duration RecordedTime::length() const {
  const std::lock_guard lock(lock_);
  return lengthAt(clock_->now());
}

void RecordedTime::forget(Duration lost) {
  const std::lock_guard lock(lock_);
  before_ -= lost;
}

RecordedTime::Duration RecordedTime::sinceStop() const {
  const std::lock_guard lock(lock_);
  return stopped_ ? clock_->now() - since_ : Duration::zero();
}

RecordedTime::Duration RecordedTime::lengthAt(RecordingClock::Point now) const {
  return growing_ ? before_ + (now - since_) : before_;
}

}  // namespace native
