#include "services/media/capture_exclusion.h"
#include "services/media/meeting.h"
#include "services/sounds/audio_player.h"

using namespace devices_test;

namespace {

// --- By people ---

TEST_F(Meeting, SwitchesAMutedCameraWithoutShowingIt) {
  join(true, false);
  await(control->setCameraEnabled(false));
  client->calls().clear();
  bool shown = false;
  const auto watch = client->room->events().listen(
      [&](const media::RoomEvent&) { shown |= state().isCameraEnabled(); });
  await(switching->switchCameraDevice(u"cam2"_s));
  EXPECT_EQ(track(Source::camera)->deviceId(), u"cam2"_s);
  EXPECT_FALSE(track(Source::camera)->isCapturing());
  EXPECT_FALSE(shown);
  EXPECT_LT(client->calls().indexOf(u"setMuted camera true"_s),
            client->calls().indexOf(u"publish video"_s));
}

TEST_F(Meeting, OnlyRemembersADeviceThatIsOff) {
  join(false, false);
  await(switching->switchCameraDevice(u"cam2"_s));
  await(switching->switchMicrophoneDevice(u"mic2"_s));
  EXPECT_EQ(called(u"open"_s), 0);
  EXPECT_EQ(preferences().cameraDeviceId, u"cam2"_s);
  EXPECT_EQ(preferences().micDeviceId, u"mic2"_s);
  EXPECT_EQ(container.read(explicitDeviceChoiceProvider),
            (ExplicitDeviceChoice{.mic = u"mic2"_s, .camera = u"cam2"_s}));
}

TEST_F(Meeting, KeepsTheMicrophoneWhenAnotherOneFails) {
  join(false, true);
  const auto before = track(Source::microphone);
  client->failNext(u"openMicrophone"_s, u"broken"_s);
  EXPECT_THROW(await(switching->switchMicrophoneDevice(u"mic2"_s)), media::MediaError);
  EXPECT_EQ(track(Source::microphone), before);
  EXPECT_TRUE(state().isMicrophoneEnabled());
  EXPECT_EQ(preferences().micDeviceId, u"mic"_s);
  EXPECT_FALSE(container.read(explicitDeviceChoiceProvider).mic);

  await(control->setMicrophoneEnabled(false));
  await(switching->switchMicrophoneDevice(u""_s));
  EXPECT_EQ(track(Source::microphone)->deviceId(), u""_s);
  EXPECT_FALSE(state().isMicrophoneEnabled());
  EXPECT_EQ(preferences().micDeviceId, std::nullopt);
}

// Also where it had to make room: the system's own choice is the same camera by another name.
TEST_F(Meeting, KeepsTheCameraWhenAnotherOneIsBusy) {
  Device standard = camera(u"cam"_s);
  standard.isDefault = true;
  plug({mic(u"mic"_s), standard, camera(u"two"_s)});
  join(true, false);
  for (const auto& id : {u"two"_s, u"cam"_s}) {
    client->failNext(u"openCamera"_s, u"busy"_s);
    EXPECT_THROW(await(switching->switchCameraDevice(id)), media::MediaError);
    settle();
    EXPECT_TRUE(state().isCameraEnabled() && track(Source::camera)->isCapturing())
        << id.toStdString();
    EXPECT_EQ(preferences().cameraDeviceId, std::nullopt);
  }
}

TEST_F(Meeting, KeepsTheLaterChoiceWhenAnEarlierOneFails) {
  join(true, true);
  for (const auto& open : {u"openCamera"_s, u"openMicrophone"_s}) {
    const auto opening = client->holdNext(open);
    const bool isCamera = open == u"openCamera"_s;
    const auto choose = [&](const QString& id) {
      if (isCamera) return switching->switchCameraDevice(id);
      return switching->switchMicrophoneDevice(id);
    };
    auto first = choose(u"first"_s), second = choose(u"second"_s), third = choose(u"third"_s);
    opening.fail(media::MediaError("broken"));
    for (auto* const one : {&first, &second, &third}) await(std::move(*one));
    EXPECT_EQ(isCamera ? preferences().cameraDeviceId : preferences().micDeviceId, u"third"_s);
    EXPECT_EQ(track(isCamera ? Source::camera : Source::microphone)->deviceId(), u"third"_s);
  }
}

TEST_F(Meeting, NamesTheDeviceInUseWhenALaterChoiceFails) {
  join(true, true);
  for (const bool isCamera : {true, false}) {
    const QString open = isCamera ? u"openCamera"_s : u"openMicrophone"_s;
    const auto opening = client->holdNext(open);
    client->failNext(open, u"broken"_s);
    const auto choose = [&](const QString& id) {
      return isCamera ? switching->switchCameraDevice(id) : switching->switchMicrophoneDevice(id);
    };
    auto first = choose(u"first"_s), second = choose(u"second"_s);
    opening.complete();
    await(std::move(first));
    EXPECT_THROW(await(std::move(second)), media::MediaError);
    const auto pins = container.read(explicitDeviceChoiceProvider);
    EXPECT_EQ(track(isCamera ? Source::camera : Source::microphone)->deviceId(), u"first"_s);
    EXPECT_EQ(isCamera ? preferences().cameraDeviceId : preferences().micDeviceId, u"first"_s);
    EXPECT_EQ(isCamera ? pins.camera : pins.mic, u"first"_s);
  }
}

TEST_F(Meeting, RoutesItsSoundWhereItWasChosen) {
  join(false, false);
  await(switching->switchAudioOutputDevice(u"out"_s));
  EXPECT_EQ(container.read(selectedAudioOutputProvider), u"out"_s);
  client->failNext(u"selectAudioOutput"_s, u"busy"_s);
  await(switching->switchAudioOutputDevice(u"other"_s));
  EXPECT_EQ(container.read(audioOutputErrorProvider).number, 1);
  EXPECT_EQ(preferences().audioOutputDeviceId, u"out"_s);

  client->calls().clear();
  await(switching->switchAudioOutputDevice(u""_s));
  EXPECT_EQ(client->calls(), QStringList{u"selectAudioOutput "_s.trimmed()});
  EXPECT_EQ(container.read(selectedAudioOutputProvider), std::nullopt);
  EXPECT_FALSE(container.read(explicitDeviceChoiceProvider).output);
}

TEST_F(Meeting, MovesItsSoundToTheHeadsetOfTheMicrophone) {
  const std::vector<Device> inner{mic(u"mic"_s, u"pci"_s), speaker(u"out"_s, u"pci"_s)},
      all{inner[0], inner[1], mic(u"head-mic"_s, u"usb"_s), speaker(u"head"_s, u"usb"_s)};
  client->deviceList = all;
  join(false, false);
  await(switching->switchMicrophoneDevice(u"head-mic"_s, false));
  EXPECT_EQ(container.read(selectedAudioOutputProvider), std::nullopt);
  await(switching->switchMicrophoneDevice(u"head-mic"_s));
  EXPECT_EQ(container.read(selectedAudioOutputProvider), u"head"_s);
  plug(inner);
  EXPECT_EQ(container.read(selectedAudioOutputProvider), u"out"_s);
  plug(all);
  EXPECT_EQ(container.read(selectedAudioOutputProvider), u"head"_s) << "it is there again";
  plug(inner);
  await(switching->switchMicrophoneDevice(u"mic"_s));
  plug(all);
  EXPECT_EQ(container.read(selectedAudioOutputProvider), u"out"_s) << "of another microphone";
  await(switching->switchAudioOutputDevice(u"out"_s));
  await(switching->switchMicrophoneDevice(u"head-mic"_s));
  EXPECT_EQ(container.read(selectedAudioOutputProvider), u"out"_s) << "people chose it";
}

TEST_F(Meeting, IsHeardOnTheStoredOutputWhileThatIsThere) {
  container.set(preMeetingPreferencesProvider, {.audioOutputDeviceId = u"out"_s});
  join(false, false);
  EXPECT_EQ(container.read(selectedAudioOutputProvider), u"out"_s);
  await(session->disconnect());
  plug({mic(u"mic"_s), speaker(u"HDMI"_s)});
  join(false, false);
  EXPECT_EQ(container.read(selectedAudioOutputProvider), std::nullopt);
  EXPECT_EQ(preferences().audioOutputDeviceId, u"out"_s);
  plug({mic(u"mic"_s), speaker(u"HDMI"_s), speaker(u"out"_s)});
  EXPECT_EQ(container.read(selectedAudioOutputProvider), u"out"_s);

  plug({mic(u"mic"_s), speaker(u"HDMI"_s)});
  EXPECT_EQ(container.read(selectedAudioOutputProvider), u"HDMI"_s);
  await(session->disconnect());
  plug({mic(u"mic"_s), speaker(u"HDMI"_s), speaker(u"out"_s)});
  client->calls().clear();
  testing_kit::Meeting::join();
  settle();
  EXPECT_EQ(client->calls().filter(u"selectAudioOutput"_s), QStringList{u"selectAudioOutput out"_s})
      << "it is there from the first word";
}

// --- By what is plugged in and out ---

TEST_F(Meeting, GoesOnWithTheBestMicrophoneLeft) {
  client->deviceList = {mic(u"mic"_s), mic(u"Webcam"_s), mic(u"Bluetooth"_s)};
  join(false, true);
  // Its capture ends, so the track leaves the room by itself.
  client->room->withdraw(u"me"_s,
                         client->room->localParticipant().publication(Source::microphone)->sid);
  plug({mic(u"Webcam"_s), mic(u"Bluetooth"_s)});
  EXPECT_EQ(container.read(deviceGoneProvider).what,
            (DeviceGone{DeviceKind::audioInput, u"mic"_s, u"Bluetooth"_s}));
  ASSERT_TRUE(track(Source::microphone));
  EXPECT_EQ(track(Source::microphone)->deviceId(), u"Bluetooth"_s);
  EXPECT_TRUE(state().isMicrophoneEnabled());
  EXPECT_FALSE(container.read(explicitDeviceChoiceProvider).mic);
}

// One that is busy now may be free at the next press.
TEST_F(Meeting, OpensWhatTakesOverFromAMutedMicrophoneWhenItIsWanted) {
  join(false, true);
  await(control->setMicrophoneEnabled(false));
  client->calls().clear();
  plug({mic(u"Webcam"_s)});
  EXPECT_EQ(preferences().micDeviceId, u"Webcam"_s);
  EXPECT_EQ(called(u"open"_s), 0);

  client->failNext(u"openMicrophone"_s, u"busy"_s);
  EXPECT_THROW(await(control->setMicrophoneEnabled(true)), media::MediaError);
  const auto opening = client->holdNext(u"openMicrophone"_s);
  auto first = control->setMicrophoneEnabled(true);
  await(control->setMicrophoneEnabled(false));
  opening.fail(media::MediaError("busy"));
  EXPECT_THROW(await(std::move(first)), media::MediaError);
  await(control->setMicrophoneEnabled(true));
  EXPECT_EQ(track(Source::microphone)->deviceId(), u"Webcam"_s);
  EXPECT_TRUE(state().isMicrophoneEnabled());
}

// Another program may hold it.
TEST_F(Meeting, IsSpokenInWithTheMicrophoneLeftWhereTheChosenOneDoesNotOpenOnItsReturn) {
  for (const bool wasOn : {true, false}) {
    plug({mic(u"inner"_s), mic(u"mic"_s)});
    join(false, wasOn);
    await(switching->switchMicrophoneDevice(u"mic"_s));
    await(control->setMicrophoneEnabled(false));
    plug({mic(u"inner"_s)});
    plug({mic(u"inner"_s), mic(u"mic"_s)});
    EXPECT_EQ(preferences().micDeviceId, u"mic"_s);

    client->failNext(u"openMicrophone"_s, u"busy"_s);
    await(control->setMicrophoneEnabled(true));
    EXPECT_TRUE(state().isMicrophoneEnabled());
    EXPECT_EQ(track(Source::microphone)->deviceId(), u"inner"_s);
    EXPECT_EQ(preferences().micDeviceId, u"inner"_s);
    EXPECT_EQ(container.read(explicitDeviceChoiceProvider).mic, u"mic"_s);
    await(session->disconnect());
  }
}

TEST_F(Meeting, ReturnsToWhatPeopleChose) {
  join(false, true);
  await(switching->switchMicrophoneDevice(u"mic"_s));
  await(switching->switchAudioOutputDevice(u"out"_s));
  plug({mic(u"Webcam"_s), speaker(u"HDMI"_s)});
  EXPECT_EQ(preferences().micDeviceId, u"Webcam"_s);
  EXPECT_EQ(container.read(selectedAudioOutputProvider), u"HDMI"_s);
  plug({mic(u"Webcam"_s), mic(u"mic"_s), speaker(u"HDMI"_s), speaker(u"out"_s)});
  EXPECT_EQ(preferences().micDeviceId, u"mic"_s);
  EXPECT_EQ(container.read(selectedAudioOutputProvider), u"out"_s);
}

// Its microphone is switched on, which makes it another device for the sound server.
TEST_F(Meeting, StaysOnABluetoothHeadset) {
  const Device music = speaker(u"bluez_sink.00_1F.a2dp_sink"_s, u"00_1F"_s),
               speech = speaker(u"bluez_sink.00_1F.handsfree_head_unit"_s, u"00_1F"_s),
               inner = speaker(u"Built-in"_s, u"pci-1"_s),
               screen = speaker(u"alsa_output.pci-1.hdmi-stereo"_s, u"pci-1"_s),
               nameless = speaker(u"AirPods"_s);
  const auto chosen = [&] { return container.read(selectedAudioOutputProvider); };
  plug({mic(u"mic"_s), nameless, inner, screen, music});
  join(false, false);
  await(switching->switchAudioOutputDevice(music.id));
  plug({mic(u"mic"_s), nameless, inner, screen, speech});
  EXPECT_EQ(chosen(), speech.id);
  EXPECT_EQ(container.read(deviceGoneProvider).number, 0);
  plug({mic(u"mic"_s), inner, screen});
  EXPECT_EQ(chosen(), inner.id);
  plug({mic(u"mic"_s), inner, screen, speech});
  EXPECT_EQ(chosen(), speech.id) << "for a moment there was neither";

  await(switching->switchAudioOutputDevice(screen.id));
  plug({mic(u"mic"_s), nameless, inner});
  EXPECT_EQ(chosen(), nameless.id) << "what else the same card has is another device";
}

TEST_F(Meeting, LeavesWorkingDevicesAlone) {
  join(false, true);
  plug({mic(u"mic"_s), mic(u"AirPods"_s), speaker(u"AirPods"_s)});
  EXPECT_EQ(client->calls(), QStringList()) << "the system's default output never vanishes";
  EXPECT_EQ(container.read(deviceGoneProvider).number, 0);
}

TEST_F(Meeting, LeavesTheSystemsMicrophoneToTheSystem) {
  join(false, true);
  await(switching->switchMicrophoneDevice(u""_s));
  client->calls().clear();
  plug({mic(u"mic"_s), mic(u"AirPods"_s), speaker(u"HDMI"_s)});
  EXPECT_EQ(client->calls(), QStringList());
  EXPECT_EQ(preferences().micDeviceId, std::nullopt);

  // The only one is unplugged for a while.
  client->room->withdraw(u"me"_s,
                         client->room->localParticipant().publication(Source::microphone)->sid);
  plug({});
  EXPECT_FALSE(track(Source::microphone));
  plug({mic(u"mic"_s)});
  ASSERT_TRUE(track(Source::microphone));
  EXPECT_EQ(track(Source::microphone)->deviceId(), QString());
  EXPECT_TRUE(state().isMicrophoneEnabled());
}

TEST_F(Meeting, TellsOfOneVanishedDeviceAndForgetsTheCamera) {
  container.set(preMeetingPreferencesProvider, {.cameraDeviceId = u"cam"_s});
  join(false, false);
  EXPECT_TRUE(container.read(cameraIsFrontProvider));
  plug({});
  EXPECT_EQ(container.read(deviceGoneProvider).what,
            (DeviceGone{DeviceKind::audioInput, u"mic"_s, std::nullopt}));
  EXPECT_EQ(preferences().cameraDeviceId, std::nullopt);
}

TEST_F(Meeting, TakesABurstOfChangesAsOne) {
  int changes = 0;
  const auto watch = container.subscribe(mediaDevicesProvider, [&](auto*, auto&) { ++changes; });
  for (int i = 0; i < 5; ++i) {
    client->changeDevices({mic(QString::number(i))});
    clock->advance(50ms);
  }
  EXPECT_EQ(changes, 0);
  clock->advance(200ms);
  EXPECT_EQ(changes, 1);
  EXPECT_EQ(container.read(audioInputDevicesProvider).front().id, u"4"_s);
}

TEST(CaptureExclusion, IsInForceOnlyWhenTheDesktopDidIt) {
  kit::Container container;
  const auto here = container.read(services::captureExclusionProvider);
  EXPECT_FALSE(here->set(true));
  EXPECT_FALSE(here->isInForce());
  services::CaptureExclusion able([](bool) { return true; });
  EXPECT_TRUE(able.set(true));
  EXPECT_TRUE(able.isInForce());
  able.set(false);
  EXPECT_FALSE(able.isInForce());
}

}  // namespace
