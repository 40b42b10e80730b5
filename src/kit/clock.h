// Time as the program sees it. Everything that waits or asks for the time does it through a Clock,
// so that tests move time by hand.
#pragma once

#include <functional>
#include <map>
#include <memory>

#include "kit/instant.h"

namespace kit {

// A running timer. Destroying or assigning it cancels the call.
class Timer {
 public:
  Timer() = default;
  explicit Timer(std::shared_ptr<void> running) : running_(std::move(running)) {}
  Timer(Timer&&) noexcept = default;
  Timer& operator=(Timer&&) noexcept = default;

  void cancel() { running_.reset(); }

 private:
  std::shared_ptr<void> running_;
};

class Clock {
 public:
  virtual ~Clock() = default;

  // The wall clock, in local time.
  virtual Instant now() const = 0;
  // Never jumps; for measuring how long something took. It stands still while the computer sleeps,
  // as timers do.
  virtual Duration monotonic() const = 0;
  // The wall clock's time at the program's start, counted on from there also while the computer
  // sleeps. Nobody can set it; for how long ago something was.
  virtual Instant steadyNow() const = 0;

  // Calls once after the delay; with `every`, again and again.
  [[nodiscard]] virtual Timer after(Duration delay, std::function<void()> call) = 0;
  [[nodiscard]] virtual Timer every(Duration period, std::function<void()> call) = 0;
};

class SystemClock final : public Clock {
 public:
  Instant now() const override;
  Duration monotonic() const override;
  Instant steadyNow() const override;
  Timer after(Duration delay, std::function<void()> call) override;
  Timer every(Duration period, std::function<void()> call) override;
};

// Stands still until a test moves it.
class ManualClock final : public Clock {
 public:
  explicit ManualClock(Instant start = Instant::utc(2026, 1, 5, 9)) : start_(start.toLocal()) {}

  Instant now() const override { return steadyNow() + setForward_; }
  Duration monotonic() const override { return elapsed_; }
  Instant steadyNow() const override { return start_ + elapsed_ + slept_; }
  Timer after(Duration delay, std::function<void()> call) override;
  Timer every(Duration period, std::function<void()> call) override;

  // Moves on, calling each timer at its own time; events posted meanwhile are delivered too.
  void advance(Duration by);
  // The computer sleeps so long.
  void sleep(Duration time) { slept_ += time; }
  // Somebody sets the wall clock.
  void setForward(Duration by) { setForward_ += by; }
  // How many timers wait.
  std::size_t pending() const;

 private:
  struct Entry {
    Duration period;
    std::function<void()> call;
  };
  Timer add(Duration delay, Entry entry);

  Instant start_;
  Duration elapsed_{0};
  Duration slept_{0};
  Duration setForward_{0};
  std::multimap<Duration, std::weak_ptr<Entry>> queue_;
};

}  // namespace kit
