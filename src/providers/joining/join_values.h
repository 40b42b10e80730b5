// What one page of the way into a meeting leaves for the next.
#pragma once

#include <optional>

#include <QString>

#include "kit/state/container.h"

namespace providers {

// The meeting that somebody wanted to join before signing in.
extern const kit::Cell<std::optional<QString>> pendingJoinMeetingIdProvider;

}  // namespace providers
