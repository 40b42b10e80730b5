#include "providers/devices/room_media_values.h"

namespace providers {

using kit::Keep;

const kit::Cell<DeviceOpState> deviceOpStateProvider{"deviceOpState", {}, Keep::always};
const kit::Cell<MicMode> micModeProvider{"micMode", MicMode::noiseRemoval};
const kit::Cell<kit::News<>> micRepairFailedProvider{"micRepairFailed", {}, Keep::always};
const kit::Cell<kit::News<>> cameraLostProvider{"cameraLost", {}, Keep::always};
const kit::Cell<kit::News<media::TrackSource>> notTurnedOnProvider{"notTurnedOn", {}, Keep::always};
const kit::Cell<kit::News<>> micSilentProvider{"micSilent", {}, Keep::always};
const kit::Cell<kit::News<>> screenSourceLostProvider{"screenSourceLost", {}, Keep::always};
const kit::Cell<kit::News<>> screenShareLostProvider{"screenShareLost", {}, Keep::always};
const kit::Cell<kit::News<QString>> screenShareStoppedProvider{
    "screenShareStopped", {}, Keep::always};
const kit::Cell<kit::News<>> audioOutputErrorProvider{"audioOutputError", {}, Keep::always};
const kit::Cell<QStringList> screenShareOrderProvider{"screenShareOrder", {}, Keep::always};
const kit::Provider<std::optional<QString>> currentScreenSharerProvider{
    "currentScreenSharer", [](kit::Ref ref) {
      const auto order = ref.watch(screenShareOrderProvider);
      return order.isEmpty() ? std::nullopt : std::optional(order.last());
    }};
const kit::Cell<CaptureRelease> previewCaptureReleaseProvider{
    "previewCaptureRelease", {}, Keep::always};

}  // namespace providers
