// Where the computer's clock stands in the calendar, and on the globe.
#pragma once

#include "kit/state/container.h"

namespace kit {

struct Today {
  QDate day;
  QByteArray zone;
  friend bool operator==(const Today&, const Today&) = default;
};

// Changes soon after midnight, and after the computer woke up on another day or in another place.
extern const Provider<Today> todayProvider;

// Changes once a day, in each program at a time of its own: for what all would ask at midnight.
extern const Provider<QDate> ownDayProvider;

}  // namespace kit
