// Asks the service to record the meeting in the cloud, or to end that.
#pragma once

#include <QString>

#include "kit/state/container.h"
#include "kit/task.h"

namespace providers {

// What it asks for shows at once (recordingUiActiveProvider); the media room tells when it is so.
// Never fails: a refusal takes the sign back and is answered with what to tell the user.
kit::Task<QString> changeCloudRecording(const kit::Container& values, QString meetingId,
                                        bool record);

}  // namespace providers
