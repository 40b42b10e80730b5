// How others get into the meeting.
#pragma once

#include "kit/state/container.h"

namespace ui {

// Puts the meeting's link on the clipboard and says so.
void copyInviteLink(const kit::Container& values, const QString& meetingId);

}  // namespace ui
