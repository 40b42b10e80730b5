// Days of the calendar.
#pragma once

#include "kit/instant.h"

namespace core {

struct DateTimeUtils {
  // The day is that of the time's own zone.
  static bool isToday(kit::Instant time, kit::Instant now) { return dayFrom(time, now) == 0; }
  static bool isTomorrow(kit::Instant time, kit::Instant now) { return dayFrom(time, now) == 1; }

 private:
  static qint64 dayFrom(kit::Instant time, kit::Instant now) {
    return now.toLocal().toDateTime().date().daysTo(time.toDateTime().date());
  }
};

}  // namespace core
