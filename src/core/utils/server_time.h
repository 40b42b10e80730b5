// The meeting service's clock: its time stamps, and how far it is ahead of this device.
#pragma once

#include <optional>

#include "kit/clock.h"
#include "kit/json.h"

namespace core {

// Takes the service's own time in milliseconds since the epoch; 0 and less change nothing.
void updateServerClockOffset(std::int64_t serverMillis, const kit::Clock& clock);

// The device's time, set right by the service's clock.
kit::Instant serverNow(const kit::Clock& clock);

// A time stamp of the service as local time. One without a zone is UTC; anything unreadable, or no
// text at all, gives none.
std::optional<kit::Instant> parseServerTime(const QString& text);
std::optional<kit::Instant> parseServerTime(const kit::Json& value);

}  // namespace core
