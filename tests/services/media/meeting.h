// A meeting on a computer with a camera, a microphone and a speaker.
#pragma once

#include "providers/devices/audio_device_watcher.h"
#include "providers/devices/device_button.h"
#include "providers/devices/remote_subscriptions.h"
#include "providers/devices/screen_sharing.h"
#include "testing/meeting.h"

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

class Meeting : public testing_kit::Meeting {
 protected:
  Meeting() { client->deviceList = {camera(u"cam"_s), mic(u"mic"_s), speaker(u"out"_s)}; }

  void join(bool withCamera, bool withMicrophone) {
    auto preferences = container.read(preMeetingPreferencesProvider);
    preferences.cameraEnabled = withCamera;
    preferences.micEnabled = withMicrophone;
    preferences.micDeviceId = u"mic"_s;
    container.set(preMeetingPreferencesProvider, preferences);
    testing_kit::Meeting::join();
    settle();
    client->calls().clear();
  }
  void plug(std::vector<Device> devices) {
    client->changeDevices(std::move(devices));
    pass(250ms);
  }

  std::shared_ptr<media::FakeLocalTrack> track(Source source) const {
    const auto* found = client->room->localParticipant().publication(source);
    return found ? std::static_pointer_cast<media::FakeLocalTrack>(found->track) : nullptr;
  }
  bool isShownOn(Source source) const { return container.read(deviceButtonProvider(source)).on; }
  PreMeetingPreferences preferences() const {
    return container.read(preMeetingPreferencesProvider);
  }

  std::shared_ptr<LocalMediaControl> control = container.read(localMediaControlProvider);
  std::shared_ptr<DeviceSwitching> switching = container.read(deviceSwitchingProvider);
};

}  // namespace devices_test
