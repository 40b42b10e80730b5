#include "providers/devices/device_button.h"

#include "providers/devices/device_providers.h"
#include "providers/devices/room_media_values.h"
#include "providers/rights/rights.h"

namespace providers {

const kit::Family<kit::Provider<DeviceButton>, media::TrackSource> deviceButtonProvider{
    "deviceButton",
    [](kit::Ref ref, media::TrackSource source) {
      const bool isCamera = source == media::TrackSource::camera;
      const auto busy = ref.watch(deviceOpStateProvider);
      // Nobody hears a microphone that the system mutes.
      const bool isMuted = !isCamera && ref.watch(microphoneMutedProvider);
      const bool on = ref.watch(preMeetingPreferencesProvider).*wishFor(source) && !isMuted;
      return DeviceButton{
          .on = on,
          .busy = isCamera ? busy.camera : busy.mic,
          .allowed = on || ref.watch(mayProvider(actOf(source))),
          .turnedOff = 2 * ref.watch(deviceTurnedOffProvider(source)).number + isMuted};
    },
    kit::Keep::whileUsed};

}  // namespace providers
