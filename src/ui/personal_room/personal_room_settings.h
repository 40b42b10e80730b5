// The way to the settings of the user's own room.
#pragma once

#include "kit/state/container.h"
#include "kit/task.h"

namespace ui {

// Ends with the number under which the room is from now on; empty when nothing was saved.
kit::Task<QString> showPersonalRoomSettings(const kit::Container& container);

}  // namespace ui
