#include "providers/devices/room_media_values.h"

namespace providers {

const kit::Cell<DeviceOpState> deviceOpStateProvider{"deviceOpState"};
const kit::Cell<MicMode> micModeProvider{"micMode", MicMode::noiseRemoval};
const kit::Cell<int> micRepairFailedProvider{"micRepairFailed", 0};
const kit::Cell<int> micSilentProvider{"micSilent", 0};
const kit::Cell<int> screenSourceLostProvider{"screenSourceLost", 0};
const kit::Cell<int> screenShareLostProvider{"screenShareLost", 0};
const kit::Cell<kit::Wish<QString>> screenShareStoppedProvider{"screenShareStopped"};
const kit::Cell<int> audioOutputErrorProvider{"audioOutputError", 0};
const kit::Cell<QStringList> screenShareOrderProvider{"screenShareOrder"};
const kit::Provider<std::optional<QString>> currentScreenSharerProvider{
    "currentScreenSharer", [](kit::Ref ref) {
      const auto order = ref.watch(screenShareOrderProvider);
      return order.isEmpty() ? std::nullopt : std::optional(order.last());
    }};
const kit::Cell<CaptureRelease> previewCaptureReleaseProvider{"previewCaptureRelease"};

}  // namespace providers
