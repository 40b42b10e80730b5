#include "providers/devices/sender_stats_log.h"
#include "providers/rights/rights.h"
#include "services/media/meeting.h"

using namespace devices_test;

namespace {

// --- Joining ---

TEST_F(Meeting, IsJoinedWithWhatWasAskedFor) {
  join(true, false);
  EXPECT_TRUE(state().isCameraEnabled());
  EXPECT_FALSE(track(Source::microphone));
}

TEST_F(Meeting, IsJoinedWithTheSystemsMicrophoneWhenTheChosenOneFails) {
  client->failNext(u"openMicrophone"_s, u"busy"_s);
  client->failNext(u"openMicrophone"_s, u"busy"_s);
  auto joining = session->connect(u"m1"_s, u"Ada"_s, std::nullopt);
  await(std::move(joining));
  await(session->disconnect());
  container.set(preMeetingPreferencesProvider, {.micEnabled = true, .micDeviceId = u"mic"_s});
  session->connect(u"m1"_s, u"Ada"_s, std::nullopt).detach();
  settle();
  pass(400ms);
  ASSERT_TRUE(state().isConnected());
  EXPECT_TRUE(state().isMicrophoneEnabled());
  EXPECT_EQ(client->calls().filter(u"openMicrophone"_s).mid(0, 3),
            (QStringList{u"openMicrophone mic"_s, u"openMicrophone mic"_s, u"openMicrophone"_s}));
}

TEST_F(Meeting, IsJoinedMutedWithoutAnyDevice) {
  client->deviceList.clear();
  for (int i = 0; i < 8; ++i) {
    client->failNext(u"openMicrophone"_s, u"none"_s);
    client->failNext(u"openCamera"_s, u"none"_s);
  }
  container.set(preMeetingPreferencesProvider, {.cameraEnabled = true, .micEnabled = true});
  session->connect(u"m1"_s, u"Ada"_s, std::nullopt).detach();
  settle();
  pass(400ms);
  EXPECT_TRUE(state().isConnected());
  EXPECT_FALSE(state().isCameraEnabled() || state().isMicrophoneEnabled());
  EXPECT_THROW(await(control->setMicrophoneEnabled(true)), media::MediaError);
  EXPECT_EQ(container.read(deviceOpStateProvider), DeviceOpState());
}

TEST_F(Meeting, ThatIsLeftWhileJoiningClosesItsDevices) {
  const auto opening = client->holdNext(u"openCamera"_s);
  container.set(preMeetingPreferencesProvider, {.cameraEnabled = true});
  session->connect(u"m1"_s, u"Ada"_s, std::nullopt).detach();
  settle();
  await(session->disconnect());
  opening.complete();
  settle();
  EXPECT_EQ(called(u"publish"_s), 0);
  EXPECT_EQ(called(u"stop camera"_s), 1);
}

TEST_F(Meeting, IsOpenBeforeASlowCameraIs) {
  const auto opening = client->holdNext(u"openCamera"_s);
  container.set(preMeetingPreferencesProvider, {.cameraEnabled = true});
  session->connect(u"m1"_s, u"Ada"_s, std::nullopt).detach();
  settle();
  EXPECT_TRUE(state().isConnected());
  EXPECT_TRUE(isShownOn(Source::camera)) << "it is on its way";
  EXPECT_FALSE(state().isCameraEnabled());
  opening.complete();
  settle();
  EXPECT_TRUE(state().isCameraEnabled());
  await(control->toggleCamera());
  EXPECT_FALSE(isShownOn(Source::camera));
}

TEST_F(Meeting, IsJoinedAsTheUserWishedLast) {
  const auto token = client->holdNext(u"connect"_s);
  container.set(preMeetingPreferencesProvider, {.cameraEnabled = true, .micEnabled = false});
  session->connect(u"m1"_s, u"Ada"_s, std::nullopt).detach();
  settle();
  ASSERT_TRUE(state().isConnecting());
  await(control->toggleCamera());
  await(control->setMicrophoneEnabled(true));
  EXPECT_FALSE(isShownOn(Source::camera));
  EXPECT_TRUE(isShownOn(Source::microphone));
  token.complete();
  settle();
  ASSERT_TRUE(state().isConnected());
  EXPECT_FALSE(track(Source::camera)) << "not even for a moment";
  EXPECT_EQ(called(u"stop camera"_s), 1);
  EXPECT_TRUE(state().isMicrophoneEnabled());
  await(control->toggleMicrophone());
  EXPECT_FALSE(state().isMicrophoneEnabled());
}

TEST_F(Meeting, IsJoinedMutedWhenTheMicrophoneDoesNotAnswer) {
  const auto opening = client->holdNext(u"openMicrophone"_s);
  container.set(preMeetingPreferencesProvider, {.micEnabled = true});
  session->connect(u"m1"_s, u"Ada"_s, std::nullopt).detach();
  settle();
  EXPECT_TRUE(state().isConnected());
  pass(10s);
  opening.complete();
  settle();
  EXPECT_EQ(called(u"stop microphone"_s), 1) << "it does not go live unasked";
  EXPECT_FALSE(state().isMicrophoneEnabled());
}

TEST_F(Meeting, IsLeftAtOnceThoughTheServerIsSilent) {
  join(true, true);
  const auto camera = track(Source::camera), microphone = track(Source::microphone);
  const auto goodbye = client->holdNext(u"disconnect"_s);
  session->disconnect().detach();
  settle();
  EXPECT_FALSE(camera->isCapturing() || microphone->isCapturing());
  session->connect(u"m2"_s, u"Ada"_s, std::nullopt).detach();
  settle();
  pass(3s);
  EXPECT_TRUE(state().isConnected()) << "the next meeting does not wait for the last one";
}

TEST_F(Meeting, ThatStaysLostIsGivenUp) {
  join(false, false);
  client->room->loseConnection();
  pass(19s);
  EXPECT_TRUE(state().isReconnecting());
  client->room->regainConnection();
  pass(60s);
  EXPECT_TRUE(state().isConnected());
  client->room->loseConnection();
  client->room->carriesMedia = true;
  pass(5min);
  EXPECT_TRUE(state().isReconnecting()) << "people still see and hear each other";
  client->room->carriesMedia = false;
  pass(18s);
  EXPECT_TRUE(state().isReconnecting());
  pass(2s);
  EXPECT_TRUE(state().isError()) << "so that it is joined anew";
}

// --- On and off ---

TEST_F(Meeting, TogglesEachDeviceForItself) {
  join(false, false);
  const auto opening = client->holdNext(u"openCamera"_s);
  auto first = control->toggleCamera();
  EXPECT_TRUE(container.read(deviceOpStateProvider).camera);
  await(control->toggleMicrophone());
  EXPECT_TRUE(state().isMicrophoneEnabled()) << "the other kind does not wait";
  opening.complete();
  await(std::move(first));
  EXPECT_TRUE(state().isCameraEnabled());
  EXPECT_FALSE(container.read(deviceOpStateProvider).camera);
  await(control->toggleCamera());
  EXPECT_FALSE(state().isCameraEnabled());
  EXPECT_FALSE(track(Source::camera)->isCapturing());
}

TEST_F(Meeting, DoesNotWaitForeverForADevice) {
  join(false, false);
  const auto cameraOpens = client->holdNext(u"openCamera"_s);
  const auto microphoneOpens = client->holdNext(u"openMicrophone"_s);
  auto slowCamera = control->setCameraEnabled(true);
  auto slowMicrophone = control->setMicrophoneEnabled(true);
  auto next = control->setMicrophoneEnabled(false);
  clock->advance(10s);
  EXPECT_THROW(await(std::move(slowCamera)), kit::TimedOut);
  EXPECT_NO_THROW(await(std::move(slowMicrophone)));
  await(std::move(next));
  EXPECT_EQ(container.read(deviceOpStateProvider), DeviceOpState());
  cameraOpens.complete();
  microphoneOpens.complete();
  settle();
  EXPECT_FALSE(state().isCameraEnabled() || state().isMicrophoneEnabled())
      << "nothing goes live long after it was asked for";
}

TEST_F(Meeting, ACameraThatDidNotOpenDoesNotComeOnLater) {
  join(false, false);
  client->failNext(u"openCamera"_s, u"no such camera"_s);
  EXPECT_ANY_THROW(await(control->setCameraEnabled(true)));
  pass(60s);
  EXPECT_FALSE(state().isCameraEnabled());
  EXPECT_EQ(called(u"openCamera"_s), 1);
}

TEST_F(Meeting, ACameraThatShowsNothingGetsTwoChancesEachTimeItIsTurnedOn) {
  join(false, false);
  client->camerasAreBroken = true;
  for (int time = 1; time <= 2; ++time) {
    await(control->setCameraEnabled(true));
    EXPECT_EQ(client->cameraSize, QSize(1280, 720));
    pass(60s);
    EXPECT_EQ(client->cameraSize, QSize(640, 480));
    EXPECT_EQ(called(u"openCamera"_s), 2 * time);
    EXPECT_FALSE(state().isCameraEnabled());
  }
}

TEST_F(Meeting, OpensADeviceAnewThatDoesNotComeBack) {
  join(true, false);
  await(control->setCameraEnabled(false));
  client->failNext(u"setMuted"_s, u"unplugged"_s);
  await(control->setCameraEnabled(true));
  EXPECT_TRUE(state().isCameraEnabled());
  EXPECT_EQ(called(u"openCamera"_s), 1);
}

TEST_F(Meeting, EndsThePreviewBeforeTheCameraOpens) {
  join(false, false);
  container.set(previewCaptureReleaseProvider,
                std::make_shared<const std::function<kit::Task<>()>>([this]() -> kit::Task<> {
                  client->calls() += u"preview ended"_s;
                  return kit::nextTurn();
                }));
  await(control->setCameraEnabled(true));
  EXPECT_EQ(client->calls().mid(0, 2), (QStringList{u"preview ended"_s, u"openCamera"_s}));
}

TEST_F(Meeting, SendsOnlyWhatItMay) {
  struct Case {
    media::Permissions permissions;
    bool camera, microphone, screen;
  };
  const Case cases[] = {{{}, true, true, true},
                        {{.sources = {Source::camera}}, true, false, false},
                        {{.canPublish = false}, false, false, false}};
  for (const auto& one : cases) {
    join(true, true);
    await(container.read(screenSharingProvider)->setScreenShareEnabled(true, u"w1"_s));
    client->room->permit(one.permissions);
    settle();
    EXPECT_EQ(state().isCameraEnabled(), one.camera);
    EXPECT_EQ(state().isMicrophoneEnabled(), one.microphone);
    EXPECT_EQ(state().isScreenShareEnabled(), one.screen);
    await(session->disconnect());
  }
}

TEST_F(Meeting, IsHeardAgainAfterABan) {
  for (const bool isHost : {false, true}) {
    token["host"] = isHost;
    join(true, true);
    for (const bool muted : {false, true}) {
      if (muted) await(control->setMicrophoneEnabled(false));
      client->room->permit({.canPublish = false});
      EXPECT_THROW(await(control->setMicrophoneEnabled(true)), NotAllowed);
      client->room->permit({});
      client->room->loseConnection();
      client->room->regainConnection();
      pass(1min);
      EXPECT_FALSE(state().isMicrophoneEnabled() || state().isCameraEnabled()) << "nobody asked";
      EXPECT_EQ(container.read(micRepairFailedProvider).number, 0) << "nothing is broken";
      client->calls().clear();
      await(control->setMicrophoneEnabled(true));
      await(control->setCameraEnabled(true));
      EXPECT_EQ(called(u"publish"_s), 2) << "the server has taken the former ones away";
      EXPECT_TRUE(state().isMicrophoneEnabled() && state().isCameraEnabled());
    }
    await(session->disconnect());
  }
}

// --- How the microphone sounds ---

TEST_F(Meeting, ChangesTheMicrophonesModeAndKeepsItMuted) {
  join(false, true);
  await(control->setMicMode(MicMode::originalSound));
  EXPECT_EQ(called(u"openMicrophone"_s), 1);
  EXPECT_TRUE(state().isMicrophoneEnabled());

  await(control->setMicrophoneEnabled(false));
  await(control->setMicMode(MicMode::noiseRemoval));
  EXPECT_EQ(called(u"openMicrophone"_s), 1);
  EXPECT_FALSE(state().isMicrophoneEnabled());
  await(control->toggleMicrophone());
  EXPECT_EQ(called(u"openMicrophone"_s), 2) << "an old track keeps its old processing";
  EXPECT_TRUE(state().isMicrophoneEnabled());

  client->failNext(u"openMicrophone"_s, u"no"_s);
  EXPECT_THROW(await(control->setMicMode(MicMode::originalSound)), media::MediaError);
  EXPECT_EQ(container.read(micModeProvider), MicMode::noiseRemoval);
  EXPECT_TRUE(state().isMicrophoneEnabled()) << "the present microphone goes on";
}

TEST_F(Meeting, ChangesTheModeAfterAMuteThatWaits) {
  join(false, true);
  const auto muting = client->holdNext(u"setMuted"_s);
  auto mute = control->setMicrophoneEnabled(false);
  auto change = control->setMicMode(MicMode::originalSound);
  muting.complete();
  await(std::move(mute));
  await(std::move(change));
  EXPECT_FALSE(state().isMicrophoneEnabled());
  EXPECT_EQ(called(u"openMicrophone"_s), 0);
}

// --- Health ---

TEST_F(Meeting, RepairsAMicrophoneThatSendsNothing) {
  join(false, true);
  const auto dead = track(Source::microphone);
  dead->sent = {{.bytesSent = 100}};
  pass(5s);
  pass(5s);
  EXPECT_EQ(track(Source::microphone), dead);
  pass(5s);
  EXPECT_NE(track(Source::microphone), dead);
  EXPECT_TRUE(state().isMicrophoneEnabled());

  const auto muted = track(Source::microphone);
  muted->sent = {{.bytesSent = 100}};
  await(control->setMicrophoneEnabled(false));
  pass(30s);
  EXPECT_EQ(track(Source::microphone), muted);
}

TEST_F(Meeting, SaysOnceThatARepairedMicrophoneBringsNothing) {
  join(false, true);
  track(Source::microphone)->sent = {{.bytesSent = 100}};
  pass(15s);
  const auto repaired = track(Source::microphone);
  repaired->sent = {{.bytesSent = 0}};
  pass(60s);
  EXPECT_EQ(container.read(micSilentProvider).number, 1);
  EXPECT_EQ(track(Source::microphone), repaired) << "one repair is enough to see that none helps";

  // Silence is sound: somebody may have used a switch at the microphone.
  repaired->sent = {{.bytesSent = 100}};
  pass(20s);
  EXPECT_NE(track(Source::microphone), repaired) << "it worked meanwhile";
  pass(60s);
  EXPECT_EQ(container.read(micSilentProvider).number, 1);
}

TEST_F(Meeting, SaysOnceThatADeadMicrophoneDoesNotOpenAgain) {
  join(false, true);
  const auto dead = track(Source::microphone);
  dead->sent = {{.bytesSent = 100}};
  const auto opening = client->holdNext(u"openMicrophone"_s);
  for (int i = 0; i < 12; ++i) pass(10s);
  EXPECT_EQ(called(u"openMicrophone"_s), 1);
  EXPECT_EQ(container.read(micSilentProvider).number, 1);
  EXPECT_EQ(track(Source::microphone), dead);
  opening.complete();
}

TEST_F(Meeting, GoesOnWithWhatAnOutageHasTakenAway) {
  for (const bool muted : {false, true}) {
    join(true, true);
    if (muted) await(control->setMicrophoneEnabled(false));
    client->room->loseConnection();
    for (const Source one : {Source::camera, Source::microphone})
      client->room->withdraw(u"me"_s, client->room->localParticipant().publication(one)->sid, true);
    client->room->regainConnection();
    pass(1ms);
    EXPECT_TRUE(state().isCameraEnabled());
    EXPECT_EQ(state().isMicrophoneEnabled(), !muted);
    await(session->disconnect());
  }
}

TEST_F(Meeting, SaysWhenTheMicrophoneCannotBeRepaired) {
  join(false, true);
  client->failNext(u"openMicrophone"_s, u"gone"_s);
  client->room->withdraw(u"me"_s,
                         client->room->localParticipant().publication(Source::microphone)->sid);
  pass(5s);
  EXPECT_EQ(container.read(micRepairFailedProvider).number, 1);
  pass(60s);
  EXPECT_EQ(container.read(micRepairFailedProvider).number, 1);
}

TEST_F(Meeting, RestartsTheMicrophoneAfterSleep) {
  join(false, true);
  await(switching->recoverAudioAfterResume());
  EXPECT_EQ(called(u"restart"_s), 1);
  client->failNext(u"restart"_s, u"asleep"_s);
  const auto before = track(Source::microphone);
  await(switching->recoverAudioAfterResume());
  pass(5s);
  EXPECT_NE(track(Source::microphone), before);
  await(control->setMicrophoneEnabled(false));
  await(switching->recoverAudioAfterResume());
  EXPECT_EQ(called(u"restart"_s), 2) << "a muted microphone stays closed";
}

TEST_F(Meeting, BringsACameraBackThatWasTakenAway) {
  join(true, false);
  const auto take = [&] {
    client->room->withdraw(u"me"_s,
                           client->room->localParticipant().publication(Source::camera)->sid);
  };
  take();
  EXPECT_FALSE(state().isCameraEnabled());
  pass(5s);
  EXPECT_TRUE(state().isCameraEnabled());

  client->calls().clear();
  for (int i = 0; i < 9; ++i) client->failNext(u"openCamera"_s, u"gone"_s);
  take();
  for (int i = 0; i < 30; ++i) pass(5s);
  EXPECT_EQ(called(u"openCamera"_s), 5);
  EXPECT_FALSE(isShownOn(Source::camera));
  EXPECT_EQ(container.read(cameraLostProvider).number, 1);
}

TEST(VideoStatistics, AreOneLine) {
  using Layers = std::vector<media::SentStream>;
  const std::pair<Layers, QString> cases[] = {
      {{}, u"no layers"_s},
      {{{.layer = u"q"_s, .size = {320, 180}, .frameRate = 15},
        {.layer = u"h"_s},
        {.size = {1280, 720}, .frameRate = 29.7, .limitation = u"bandwidth"_s}},
       u"f 1280x720@30 | q 320x180@15 | h off | limited=bandwidth"_s},
      {{{.size = {640, 480}, .limitation = u"none"_s}}, u"f 640x480 | limited=none"_s}};
  for (const auto& [layers, text] : cases) EXPECT_EQ(describeVideoSend(layers), text);
}

}  // namespace
