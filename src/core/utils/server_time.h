// The meeting service's clock: its time stamps, and how far it is ahead of this device.
#pragma once

#include <optional>

#include "kit/clock.h"
#include "kit/json.h"

namespace core {

// Takes the service's own time in milliseconds since the epoch; 0 and less change nothing.
void updateServerClockOffset(std::int64_t serverMillis, const kit::Clock& clock);

// Takes the date of an answer. It is less exact: only when it has moved is the time set right by
// it.
void hearServerDate(const QString& date, const kit::Clock& clock);

// The service's time, whatever happens to this device's clock. Until the service has told it, the
// device's time at the program's start counts.
kit::Instant serverNow(const kit::Clock& clock);

// A time stamp of the service as local time. One without a zone is UTC; anything unreadable, or no
// text at all, gives none.
std::optional<kit::Instant> parseServerTime(const QString& text);
std::optional<kit::Instant> parseServerTime(const kit::Json& value);

}  // namespace core
