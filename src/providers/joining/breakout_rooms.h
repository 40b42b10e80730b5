// Smaller rooms beside a meeting. Everybody stays in the main room, which has no number.
#pragma once

#include <optional>

#include <QString>

#include "kit/state/container.h"

namespace providers {

struct BreakoutState {
  std::optional<std::int64_t> currentRoomId;
  friend bool operator==(const BreakoutState&, const BreakoutState&) = default;
};

// By meeting.
extern const kit::Family<kit::Provider<BreakoutState>, QString> breakoutNotifierProvider;

}  // namespace providers
