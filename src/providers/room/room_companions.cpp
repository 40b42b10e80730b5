#include "providers/room/room_companion.h"
#include "providers/room/room_signals.h"
#include "providers/room_media/audio_device_watcher.h"
#include "providers/room_media/camera_health.h"
#include "providers/room_media/join_media.h"
#include "providers/room_media/microphone_health.h"
#include "providers/room_media/remote_subscriptions.h"
#include "providers/room_media/screen_sharing.h"
#include "providers/room_media/sender_stats_log.h"

namespace providers {

// What others wait for comes first: people are heard before the own camera is open.
RoomCompanions makeRoomCompanions(kit::Ref ref) {
  return {ref.read(roomSignalsProvider),        ref.read(remoteSubscriptionsProvider),
          ref.read(deviceSwitchingProvider),    ref.read(localMediaControlProvider),
          ref.read(screenSharingProvider),      ref.read(joinMediaProvider),
          ref.read(audioDeviceWatcherProvider), ref.read(microphoneHealthProvider),
          ref.read(cameraHealthProvider),       ref.read(senderStatsLogProvider)};
}

}  // namespace providers
