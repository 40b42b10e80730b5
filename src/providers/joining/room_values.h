// What the open meeting tells the rest of the program.
#pragma once

#include <optional>

#include <QString>

#include "kit/state/news.h"

namespace providers {

// Why the meeting has ended; none until the service tells.
enum class MeetingEndReason { byHost, durationExpired, hostAlone, maxRuntime };
extern const kit::Cell<std::optional<MeetingEndReason>> meetingEndReasonProvider;
// From the event's own word ("HOST_ALONE").
MeetingEndReason meetingEndReasonFrom(const QString& word);

// A host has muted the microphone.
extern const kit::Cell<kit::News<>> mutedByHostProvider;

// Whether the media room is being recorded in the cloud.
extern const kit::Cell<bool> recordingActiveProvider;

}  // namespace providers
