#include "providers/room_session/room_companions.h"

#include "providers/devices/audio_device_watcher.h"
#include "providers/devices/remote_subscriptions.h"
#include "providers/devices/screen_sharing.h"
#include "providers/devices/sender_stats_log.h"
#include "providers/room_session/hand_news.h"
#include "providers/room_session/room_signals.h"

namespace providers {
namespace {

// What others wait for comes first: people are heard before the own camera is open.
RoomCompanions allCompanions(kit::Ref ref) {
  return {ref.read(roomSignalsProvider),       ref.read(remoteSubscriptionsProvider),
          ref.read(deviceSwitchingProvider),   ref.read(screenSharingProvider),
          ref.read(localMediaControlProvider), ref.read(audioDeviceWatcherProvider),
          ref.read(senderStatsLogProvider),    ref.read(handNewsProvider)};
}

}  // namespace

const kit::Provider<RoomCompanions> roomCompanionsProvider{"roomCompanions", allCompanions};

}  // namespace providers
