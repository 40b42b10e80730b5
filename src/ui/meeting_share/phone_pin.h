// The number that people type who call a meeting by telephone.
#pragma once

#include "data/models/meeting.h"
#include "kit/state/container.h"
#include "kit/task.h"

namespace ui {

// Asks, replaces it, and says how that went. True when there may be a new one: what shows it loads
// it.
kit::Task<bool> confirmAndRegenerateDialInPin(const kit::Container& container,
                                              data::MeetingModel meeting);

}  // namespace ui
