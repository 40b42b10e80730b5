// The realtime channel of the meeting that the user is in.
#pragma once

#include <QString>

#include "kit/state/container.h"
#include "kit/task.h"

namespace providers {

// Opens it with what the media room knows of him; as WebSocketNotifier::connect.
kit::Task<> openMeetingChannel(const kit::state::Reader& values, const QString& meetingId);

}  // namespace providers
