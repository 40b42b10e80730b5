// What the room's devices tell its screen. These last for the whole run.
#pragma once

#include <functional>
#include <memory>
#include <optional>

#include <QStringList>

#include "kit/state/news.h"
#include "kit/task.h"
#include "media/media_types.h"

namespace providers {

// Which kinds of device are just being switched, or wanted and not on the air yet.
struct DeviceOpState {
  bool mic = false;
  bool camera = false;
  friend bool operator==(const DeviceOpState&, const DeviceOpState&) = default;
};
extern const kit::Cell<DeviceOpState> deviceOpStateProvider;

// How the microphone's sound is treated: cleaned, or as it is.
enum class MicMode { noiseRemoval, originalSound };
extern const kit::Cell<MicMode> micModeProvider;

// Microphones that failed and could not be brought back.
extern const kit::Cell<kit::News<>> micRepairFailedProvider;

// Cameras that a host has turned off, or that failed and could not be brought back.
extern const kit::Cell<kit::News<>> cameraLostProvider;

// Which device did not get into the meeting, long after the user had turned it on.
extern const kit::Cell<kit::News<media::TrackSource>> notTurnedOnProvider;

// Microphones that bring nothing, also after they were opened anew.
extern const kit::Cell<kit::News<>> micSilentProvider;

// Shares that ended because their window or screen went away.
extern const kit::Cell<kit::News<>> screenSourceLostProvider;

// A share that did not come back after an outage, or that ended with its room.
extern const kit::Cell<kit::News<>> screenShareLostProvider;

// Why a share ended that the user did not end, for him to read.
extern const kit::Cell<kit::News<QString>> screenShareStoppedProvider;

// Outputs that could not be used.
extern const kit::Cell<kit::News<>> audioOutputErrorProvider;

// Who shares a screen, in the order in which they began.
extern const kit::Cell<QStringList> screenShareOrderProvider;
extern const kit::Provider<std::optional<QString>> currentScreenSharerProvider;

// A screen with a camera preview of its own puts here how to end it: the room calls that before it
// opens the camera. Empty it only while it still holds your own.
using CaptureRelease = std::shared_ptr<const std::function<kit::Task<>()>>;
extern const kit::Cell<CaptureRelease> previewCaptureReleaseProvider;

}  // namespace providers
