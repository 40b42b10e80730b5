// Whether the meeting is being recorded, as everybody in it is told.
#pragma once

#include "kit/state/container.h"

namespace providers {

// Somebody records on a device of his own.
extern const kit::Provider<bool> recordedOnDeviceProvider;

// The same, or the cloud records, or is about to.
extern const kit::Provider<bool> anyRecordingActiveProvider;

// Nobody records but the local user, and he pauses.
extern const kit::Provider<bool> recordingPausedProvider;

}  // namespace providers
