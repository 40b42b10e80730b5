// Asks before a meeting is started long before its time: everybody who is invited may be called.
#pragma once

#include "data/models/meeting.h"
#include "kit/clock.h"
#include "kit/task.h"

namespace ui {

// True at once for standing rooms, for what is on already and within half an hour of the beginning,
// by the service's clock.
kit::Task<bool> confirmEarlyStartIfNeeded(std::shared_ptr<kit::Clock> clock,
                                          data::MeetingModel meeting);

}  // namespace ui
