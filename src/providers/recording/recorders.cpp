#include "providers/recording/recorders.h"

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

}  // namespace providers
