// The way from any screen into a meeting: the page with the camera preview opens above it.
#pragma once

#include "kit/state/container.h"

namespace ui {

// `starting` says that the host has just begun the meeting.
void showPreMeeting(const kit::state::Reader& container, const QString& meetingId,
                    bool starting = false);

// The page that waits for the host, and says so when the meeting is over.
void showWaitingRoom(const kit::state::Reader& container, const QString& meetingId);

// The same for a button: a double click opens one page.
void openPreMeeting(const kit::state::Reader& container, const QString& meetingId,
                    bool starting = false);

}  // namespace ui
