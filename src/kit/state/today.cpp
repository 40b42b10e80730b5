#include "kit/state/today.h"

#include <memory>

#include "kit/state/basics.h"

namespace kit {
namespace {

// Every ten seconds: nobody tells of a new day, and a timer until midnight would stand still while
// the computer sleeps.
const Provider<Instant> nowProvider{
    "now", [](Ref ref) {
      const auto clock = ref.read(clockProvider);
      const auto next = std::make_shared<Timer>(
          clock->after(std::chrono::seconds(10), [ref] { ref.invalidate(nowProvider); }));
      ref.onDispose([next] { next->cancel(); });
      return clock->now();
    }};

// So long after midnight the program's own day begins.
const Provider<Duration> delayProvider{
    "ownDelay", [](Ref ref) {
      constexpr Duration longest = std::chrono::hours(4);
      return std::chrono::duration_cast<Duration>(ref.read(randomProvider)->fraction() * longest);
    }};

}  // namespace

const Provider<Today> todayProvider{
    "today", [](Ref ref) {
      return Today{ref.watch(nowProvider).toDateTime().date(), QTimeZone::systemTimeZoneId()};
    }};

const Provider<QDate> ownDayProvider{
    "ownDay",
    [](Ref ref) { return (ref.watch(nowProvider) - ref.read(delayProvider)).toDateTime().date(); }};

}  // namespace kit
