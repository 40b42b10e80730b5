#include "kit/clock.h"

#include <chrono>

#include <time.h>

#include <QCoreApplication>
#include <QTimer>

namespace kit {
namespace {

Timer startTimer(Duration delay, bool repeats, std::function<void()> call) {
  // deleteLater, because a timer may be cancelled from inside its own call.
  const std::shared_ptr<QTimer> timer(new QTimer, [](QTimer* t) {
    t->stop();
    t->disconnect();
    t->deleteLater();
  });
  timer->setSingleShot(!repeats);
  timer->setTimerType(Qt::PreciseTimer);
  QObject::connect(timer.get(), &QTimer::timeout, timer.get(), [call = std::move(call)] {
    // The call may cancel its timer, and with it this closure.
    const auto kept = call;
    kept();
  });
  timer->start(std::chrono::ceil<std::chrono::milliseconds>(std::max(delay, Duration{0})));
  return Timer(timer);
}

Duration sinceBoot() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return std::chrono::duration_cast<Duration>(std::chrono::seconds(time.tv_sec) +
                                              std::chrono::nanoseconds(time.tv_nsec));
}

}  // namespace

Instant SystemClock::now() const {
  const auto since = std::chrono::system_clock::now().time_since_epoch();
  return {std::chrono::duration_cast<Duration>(since).count(), false};
}

Duration SystemClock::monotonic() const {
  return std::chrono::duration_cast<Duration>(std::chrono::steady_clock::now().time_since_epoch());
}

Instant SystemClock::steadyNow() const {
  static const Instant boot = now() - sinceBoot();
  return boot + sinceBoot();
}

Timer SystemClock::after(Duration delay, std::function<void()> call) {
  return startTimer(delay, false, std::move(call));
}

Timer SystemClock::every(Duration period, std::function<void()> call) {
  return startTimer(period, true, std::move(call));
}

Timer ManualClock::add(Duration delay, Entry entry) {
  auto shared = std::make_shared<Entry>(std::move(entry));
  queue_.emplace(elapsed_ + std::max(delay, Duration{0}), shared);
  return Timer(shared);
}

Timer ManualClock::after(Duration delay, std::function<void()> call) {
  return add(delay, {Duration{0}, std::move(call)});
}

Timer ManualClock::every(Duration period, std::function<void()> call) {
  return add(period, {std::max(period, Duration{1}), std::move(call)});
}

void ManualClock::advance(Duration by) {
  const auto deliver = [] {
    QCoreApplication::sendPostedEvents();
    QCoreApplication::processEvents();
  };
  const auto end = elapsed_ + by;
  deliver();
  while (!queue_.empty() && queue_.begin()->first <= end) {
    const auto node = queue_.extract(queue_.begin());
    elapsed_ = std::max(elapsed_, node.key());
    if (const auto entry = node.mapped().lock()) {
      if (entry->period > Duration{0}) queue_.emplace(node.key() + entry->period, entry);
      entry->call();
      deliver();
    }
  }
  elapsed_ = end;
}

std::size_t ManualClock::pending() const {
  std::size_t count = 0;
  for (const auto& [at, entry] : queue_) count += !entry.expired();
  return count;
}

}  // namespace kit
