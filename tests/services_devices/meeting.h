// A meeting with the program's own handling of devices, over a fake media client. Time stands
// still.
#pragma once

#include "fake_service/fake_sender.h"
#include "media/testing/fake_media.h"
#include "providers/room_media/audio_device_watcher.h"
#include "providers/room_media/camera_health.h"
#include "providers/room_media/microphone_health.h"
#include "providers/room_media/remote_subscriptions.h"
#include "providers/room_media/screen_sharing.h"
#include "providers/room_notifier.h"
#include "testing/testing.h"

namespace devices_test {

using namespace providers;
using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using fake_service::FakeSender;
using media::Device;
using media::DeviceKind;
using Source = media::TrackSource;
using testing_kit::await;
using testing_kit::deliverEvents;
using testing_kit::LogLines;

inline Device mic(const QString& id, const QString& group = {}) {
  return {id, group, DeviceKind::audioInput, id};
}
inline Device speaker(const QString& id, const QString& group = {}) {
  return {id, group, DeviceKind::audioOutput, id};
}
inline Device camera(const QString& id) { return {id, {}, DeviceKind::videoInput, id}; }

class Meeting : public testing::Test {
 protected:
  Meeting() {
    service->answer = [](const core::HttpRequest&) {
      return FakeSender::json(200, {{"accessToken", "token"},
                                    {"wsUrl", "ws://media"},
                                    {"roomName", "room"},
                                    {"participantId", "me"}});
    };
    client->deviceList = {camera(u"cam"_s), mic(u"mic"_s), speaker(u"out"_s)};
  }

  void join(bool withCamera, bool withMicrophone) {
    auto preferences = container.read(preMeetingPreferencesProvider);
    preferences.cameraEnabled = withCamera;
    preferences.micEnabled = withMicrophone;
    preferences.micDeviceId = u"mic"_s;
    container.set(preMeetingPreferencesProvider, preferences);
    await(session->connect(u"m1"_s, u"Ada"_s, std::nullopt));
    settle();
    client->calls().clear();
  }
  void settle() {
    for (int i = 0; i < 5; ++i) deliverEvents();
  }
  void pass(kit::Duration time) {
    clock->advance(time);
    settle();
  }
  void plug(std::vector<Device> devices) {
    client->changeDevices(std::move(devices));
    pass(250ms);
  }

  RoomState state() const { return container.read(roomNotifierProvider); }
  std::shared_ptr<media::FakeLocalTrack> track(Source source) const {
    const auto* found = client->room->localParticipant().publication(source);
    return found ? std::static_pointer_cast<media::FakeLocalTrack>(found->track) : nullptr;
  }
  int called(const QString& call) const {
    return static_cast<int>(std::ranges::count_if(
        client->calls(), [&](const QString& line) { return line.startsWith(call); }));
  }
  PreMeetingPreferences preferences() const {
    return container.read(preMeetingPreferencesProvider);
  }

  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  std::shared_ptr<FakeSender> service = std::make_shared<FakeSender>();
  std::shared_ptr<media::FakeMediaClient> client = std::make_shared<media::FakeMediaClient>();
  kit::Container container{overrides()};
  kit::Subscription open = container.keep(roomNotifierProvider);
  std::shared_ptr<RoomNotifier> session = container.holder(roomNotifierProvider);
  std::shared_ptr<LocalMediaControl> control = container.read(localMediaControlProvider);
  std::shared_ptr<DeviceSwitching> switching = container.read(deviceSwitchingProvider);

 private:
  std::vector<kit::Override> overrides() {
    using namespace kit;
    auto all = FakeSender::overrides(service);
    all.push_back(
        overrideWith(clockProvider, [this](Ref) -> std::shared_ptr<Clock> { return clock; }));
    all.push_back(
        overrideWith(services::mediaClientProvider,
                     [this](Ref) -> std::shared_ptr<media::MediaClient> { return client; }));
    return all;
  }
};

}  // namespace devices_test
