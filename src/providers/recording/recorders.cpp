#include "providers/recording/recorders.h"

#include <algorithm>

#include "providers/room_session/room_notifier.h"
#include "providers/signals/local_recording_room.h"
#include "providers/signals/recording_transition.h"

namespace providers {
namespace {

bool isRecordedOnDevice(kit::Ref ref) {
  const auto recorders = ref.watch(localRecordingRoomProvider).recorders;
  const auto room = ref.watch(roomNotifierProvider);
  return std::ranges::any_of(room.participants(), [&](const media::Participant& person) {
    return recorders.contains(person.identity);
  });
}

}  // namespace

const kit::Provider<bool> recordedOnDeviceProvider{"recordedOnDevice", isRecordedOnDevice,
                                                   kit::Keep::whileUsed};
const kit::Provider<bool> anyRecordingActiveProvider{
    "anyRecordingActive",
    [](kit::Ref ref) {
      const bool inCloud = ref.watch(recordingUiActiveProvider);
      return ref.watch(recordedOnDeviceProvider) || inCloud;
    },
    kit::Keep::whileUsed};

}  // namespace providers
