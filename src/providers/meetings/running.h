// Whether a meeting runs, where the answer to its start or its end was lost.
#pragma once

#include "data/models/meeting.h"
#include "kit/state/container.h"
#include "kit/task.h"

namespace providers {

// Waits for a call that starts a meeting, or ends it. Without an answer the meeting itself tells
// what came of the call.
kit::Task<data::MeetingResponse> startedOrEnded(kit::Ref ref, QString meetingUuid, bool runs,
                                                kit::Task<data::MeetingResponse> call);

}  // namespace providers
