// What the open meeting tells the rest of the program.
#pragma once

#include <optional>

#include <QString>

#include "kit/state/container.h"

namespace providers {

// Why the service ended the meeting; none when its host did.
enum class MeetingEndReason { durationExpired, hostAlone, maxRuntime };
extern const kit::Cell<std::optional<MeetingEndReason>> meetingEndReasonProvider;
// From the event's own word ("HOST_ALONE").
std::optional<MeetingEndReason> meetingEndReasonFrom(const QString& word);

// Whether the media room is being recorded in the cloud.
extern const kit::Cell<bool> recordingActiveProvider;

}  // namespace providers
