#include "providers/recording/recorders.h"

#include "providers/recording/local_recording_controller.h"
#include "providers/rights/own_place.h"
#include "providers/room_session/room_notifier.h"
#include "providers/signals/local_recording_room.h"
#include "providers/signals/recording_transition.h"

namespace providers {

const kit::Provider<bool> recordedOnDeviceProvider{
    "recordedOnDevice",
    [](kit::Ref ref) {
      const bool hasRecorders = !ref.watch(localRecordingRoomProvider).recorders.isEmpty();
      return hasRecorders && ref.watch(roomNotifierProvider).isLive();
    },
    kit::Keep::whileUsed};
const kit::Provider<bool> anyRecordingActiveProvider{
    "anyRecordingActive",
    [](kit::Ref ref) {
      const bool inCloud = ref.watch(recordingUiActiveProvider);
      return ref.watch(recordedOnDeviceProvider) || inCloud;
    },
    kit::Keep::whileUsed};
const kit::Provider<bool> recordingPausedProvider{
    "recordingPaused",
    [](kit::Ref ref) {
      const bool pauses =
          ref.watch(localRecordingControllerProvider) == LocalRecordingStatus::paused;
      auto others = ref.watch(localRecordingRoomProvider).recorders;
      others.remove(ref.watch(ownPlaceProvider).self.identity);
      return pauses && others.isEmpty() && !ref.watch(recordingUiActiveProvider);
    },
    kit::Keep::whileUsed};

}  // namespace providers
