#include "providers/room_session/room_companions.h"

#include "providers/devices/audio_device_watcher.h"
#include "providers/devices/remote_subscriptions.h"
#include "providers/devices/screen_sharing.h"
#include "providers/devices/sender_stats_log.h"
#include "providers/room_session/hand_news.h"
#include "providers/room_session/room_signals.h"

using namespace Qt::StringLiterals;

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

void RoomCompanions::joining() {
  areCalled_ = true;
  tell([](RoomCompanion& one) { one.joining(); });
}

kit::Task<> RoomCompanions::connected(std::shared_ptr<media::MediaRoom> room) {
  return start([room](RoomCompanion& one) { return one.connected(room); });
}

kit::Task<> RoomCompanions::entered() {
  return start([](RoomCompanion& one) { return one.entered(); });
}

void RoomCompanions::happened(const media::RoomEvent& event) {
  tell([&](RoomCompanion& one) { one.happened(event); });
}

void RoomCompanions::ended() {
  if (!std::exchange(areCalled_, false)) return;
  rooms_.next();
  tell([](RoomCompanion& one) { one.ended(); });
}

void RoomCompanions::tell(const std::function<void(RoomCompanion&)>& call) {
  const auto room = rooms_.current();
  for (const auto& one : all_) {
    if (!room.current()) return;
    try {
      call(*one);
    } catch (const std::exception&) {
      kit::logWarning(u"A part of the meeting failed: "_s + kit::currentErrorText());
    }
  }
}

kit::Task<> RoomCompanions::start(std::function<kit::Task<>(RoomCompanion&)> call) {
  const auto room = rooms_.current();
  for (const auto& one : all_) {
    if (!room.current()) co_return;
    try {
      co_await call(*one);
    } catch (const std::exception&) {
      kit::logWarning(u"A part of the meeting did not start: "_s + kit::currentErrorText());
    }
  }
}

const kit::Provider<RoomCompanions> roomCompanionsProvider{"roomCompanions", allCompanions};

}  // namespace providers
