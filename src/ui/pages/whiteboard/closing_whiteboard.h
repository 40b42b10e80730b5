// Ending the whiteboard for everybody, wherever that is offered.
#pragma once

#include "kit/state/container.h"
#include "kit/task.h"

namespace ui {

// Asks first.
kit::Task<> closeWhiteboard(const kit::Container& values, QString meetingId);

}  // namespace ui
