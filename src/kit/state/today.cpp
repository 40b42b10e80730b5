#include "kit/state/today.h"

#include <QTimeZone>

#include "kit/state/basics.h"

namespace kit {

// Nobody tells of it, and a timer until midnight would stand still while the computer sleeps.
const Provider<Today> todayProvider{
    "today", [](Ref ref) {
      const auto clock = ref.read(clockProvider);
      const auto next = std::make_shared<Timer>(
          clock->after(std::chrono::seconds(10), [ref] { ref.invalidate(todayProvider); }));
      ref.onDispose([next] { next->cancel(); });
      return Today{clock->now().toDateTime().date(), QTimeZone::systemTimeZoneId()};
    }};

}  // namespace kit
