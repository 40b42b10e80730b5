#include "providers/devices/room_media_values.h"

namespace providers {

using kit::Keep;

const kit::Cell<DeviceOpState> deviceOpStateProvider{"deviceOpState", {}, Keep::always};
const kit::Cell<DeviceWishes> deviceWishesProvider{"deviceWishes", {}, Keep::always};
const kit::Cell<MicMode> micModeProvider{"micMode", MicMode::noiseRemoval};
const kit::Cell<int> micRepairFailedProvider{"micRepairFailed", 0, Keep::always};
const kit::Cell<int> micSilentProvider{"micSilent", 0, Keep::always};
const kit::Cell<int> screenSourceLostProvider{"screenSourceLost", 0, Keep::always};
const kit::Cell<int> screenShareLostProvider{"screenShareLost", 0, Keep::always};
const kit::Cell<kit::Wish<QString>> screenShareStoppedProvider{
    "screenShareStopped", {}, Keep::always};
const kit::Cell<int> audioOutputErrorProvider{"audioOutputError", 0, Keep::always};
const kit::Cell<QStringList> screenShareOrderProvider{"screenShareOrder", {}, Keep::always};
const kit::Provider<std::optional<QString>> currentScreenSharerProvider{
    "currentScreenSharer", [](kit::Ref ref) {
      const auto order = ref.watch(screenShareOrderProvider);
      return order.isEmpty() ? std::nullopt : std::optional(order.last());
    }};
const kit::Cell<CaptureRelease> previewCaptureReleaseProvider{
    "previewCaptureRelease", {}, Keep::always};

}  // namespace providers
