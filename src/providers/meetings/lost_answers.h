// What became of a meeting, where the answer to a call was lost or a refusal: the meeting itself
// tells.
#pragma once

#include "data/models/meeting.h"
#include "kit/state/container.h"
#include "kit/task.h"

namespace providers {

// Waits for a call that starts a meeting, or ends it.
kit::Task<data::MeetingResponse> startedOrEnded(kit::Ref ref, QString meetingUuid, bool runs,
                                                kit::Task<data::MeetingResponse> call);
// Waits for a call that deletes a meeting.
kit::Task<> deleted(kit::Ref ref, QString meetingUuid, kit::Task<> call);

}  // namespace providers
