#include "pre_meeting_model.h"

#include "door.h"
#include "fake_service/channel_address.h"
#include "providers/devices/device_switching.h"
#include "providers/joining/room_values.h"
#include "ui/devices/camera_preview.h"
#include "ui/devices/device_menu.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using namespace std::chrono_literals;

namespace {

class PreMeetingPage : public Door {
 protected:
  PreMeetingPage() {
    using media::DeviceKind;
    client->deviceList = {
        {.id = u"cam"_s, .kind = DeviceKind::videoInput, .label = u"Webcam"_s},
        {.id = u"desk"_s, .kind = DeviceKind::videoInput, .label = u"Desk camera"_s},
        {.id = u"mic"_s, .kind = DeviceKind::audioInput, .label = u"Headset"_s},
        {.id = u"out"_s, .kind = DeviceKind::audioOutput, .label = u"Headset"_s}};
  }

  void open(bool starting = false) {
    model.emplace();
    model->setProperty("meetingId", u"m1"_s);
    model->setProperty("starting", starting);
    model->startWith(container);
    settle();
  }
  int openDevices() const {
    return client->capturing(media::TrackKind::video) + client->capturing(media::TrackKind::audio);
  }

  std::optional<ui::PreMeetingModel> model;
};

TEST_F(PreMeetingPage, LeadsToTheRoomOrToTheWaitingRoom) {
  struct Case {
    const char* what;
    bool asHost;
    Json change;
    QString leadsTo;
    bool startsMeeting = false;
  };
  const QString room = u"/room/m1"_s, waiting = u"/room/m1/waiting"_s;
  const Case cases[] = {
      {"a running meeting", false, Json::object(), room},
      {"one with a waiting room", false, {{"waitingRoomEnabled", true}}, waiting},
      {"one that has not begun", false, {{"meetingStatus", "SCHEDULED"}}, waiting},
      {"the host's own", true, {{"waitingRoomEnabled", true}}, room},
      {"the host's own, not begun", true, {{"meetingStatus", "SCHEDULED"}}, room, true},
  };
  const Json plain = meeting;
  for (const auto& one : cases) {
    if (one.asHost) signIn();
    meeting = plain;
    meeting.update(one.change);
    router->go(u"/landing"_s);
    open();
    EXPECT_EQ(model->startsMeeting(), one.startsMeeting) << one.what;
    model->join();
    model->join();
    settle();
    EXPECT_EQ(location(), one.leadsTo) << one.what;
  }
}

TEST_F(PreMeetingPage, SaysWhyAMeetingCannotBeJoined) {
  joinability = {{"canJoin", false}, {"reason", "LINK_EXPIRED"}};
  open();
  EXPECT_EQ(model->blockText(),
            u"This meeting link has expired. Please request a new meeting link from the host."_s);
  router->go(u"/landing"_s);
  model->join();
  settle();
  EXPECT_EQ(location(), u"/landing"_s);

  fake_service::StompServer server;
  const fake_service::ChannelAddress address(server);
  signIn();
  const QString queue = u"/user/queue/ring"_s;
  ASSERT_TRUE(waitUntil([&] { return server.subscriptions().contains(queue); }));
  joinability = {{"canJoin", true}};
  server.publish(queue, uR"({"event": "RING_START", "ringId": "r1", "publicJoinId": "j1"})"_s);
  EXPECT_TRUE(waitUntil([&] { return model->blockText().isEmpty(); })) << "its host calls him";
}

TEST_F(PreMeetingPage, ASlowServiceKeepsNobodyFromHisCamera) {
  service->gate.emplace();
  open();
  EXPECT_TRUE(model->preparing());
  pass(3s);
  EXPECT_FALSE(model->preparing());
  std::exchange(service->gate, std::nullopt)->complete();
  settle();
  EXPECT_EQ(model->title(), u"Stand-up"_s) << "what comes late is taken up";
}

TEST_F(PreMeetingPage, WhoJoinsBeforeTheServiceAnswersEntersByItsAnswerAllTheSame) {
  struct Case {
    bool asHost;
    const char* reason;
    QString leadsTo;
  };
  const Case cases[] = {{false, "LINK_EXPIRED", u"/landing"_s}, {true, nullptr, u"/room/m1"_s}};
  const auto hasEntered = [this] { return location().startsWith(u"/room"); };
  for (const auto& one : cases) {
    if (one.asHost) signIn();
    joinability = {{"canJoin", !one.reason}};
    if (one.reason) joinability["reason"] = one.reason;
    router->go(u"/landing"_s);
    service->gate.emplace();
    open();
    pass(3s);
    model->join();
    pass(5s);
    EXPECT_FALSE(hasEntered());
    std::exchange(service->gate, std::nullopt)->complete();
    settle();
    EXPECT_EQ(location(), one.leadsTo);
    EXPECT_EQ(model->blockText().isEmpty(), !one.reason);
  }
  // A service that never answers keeps nobody out for ever.
  router->go(u"/landing"_s);
  service->gate.emplace();
  open();
  pass(3s);
  model->join();
  pass(10s);
  EXPECT_EQ(location(), u"/room/m1/waiting"_s);
}

// A token that is fetched earlier knows the former rules, and the former passcode.
TEST_F(PreMeetingPage, RulesThatChangeMeanwhileHoldAtTheDoor) {
  const QString path = u"/meetings/m1/livekit/token"_s;
  const auto tokens = [&] { return service->count(path); };
  token["accessToken"] = "token";
  service->answer = [&](const core::HttpRequest& call) {
    return call.path == path ? FakeSender::json(200, token) : answerTo(call);
  };
  open();
  for (const bool isAllowed : {false, true}) {
    meeting["participantAudioOn"] = isAllowed;
    pass(10s);
    EXPECT_EQ(model->isMicrophoneAllowed(), isAllowed);
  }
  EXPECT_EQ(tokens(), 0);
  model->join();
  settle();
  EXPECT_EQ(location(), u"/room/m1"_s);
  await(session->connect(u"m1"_s, u"Ada"_s, std::nullopt));
  EXPECT_EQ(tokens(), 1) << "fetched on the way";
}

TEST_F(PreMeetingPage, WithoutDevicesOneCanStillJoin) {
  client->deviceList.clear();
  open();
  EXPECT_EQ(model->notice(), u"No camera found. You can join with audio only."_s)
      << "a microphone that opens is there, listed or not";
  client->failNext(u"openMicrophone"_s, u"none"_s);
  open();
  EXPECT_EQ(model->notice(), u"No camera or microphone found. You can still join the meeting."_s);
  model->join();
  settle();
  EXPECT_EQ(location(), u"/room/m1"_s);
}

TEST_F(PreMeetingPage, TheSystemMayChooseTheCamera) {
  open();
  ui::DeviceMenu menu;
  menu.setProperty("systemCamera", true);
  menu.startWith(container);
  EXPECT_GT(menu.chosen(), 0) << "one's own at first";
  menu.choose(0);
  settle();
  EXPECT_EQ(menu.chosen(), 0);
  EXPECT_EQ(container.read(providers::preMeetingPreferencesProvider).cameraDeviceId, std::nullopt);
}

// The user has chosen the microphone of a headset, and its speaker has followed.
TEST_F(PreMeetingPage, ShowsTheDevicesThatTheMeetingWillUse) {
  using media::DeviceKind;
  const std::vector<media::Device> inner = {
      {u"inner-mic"_s, u"pci"_s, DeviceKind::audioInput, u"Built-in"_s},
      {u"inner"_s, u"pci"_s, DeviceKind::audioOutput, u"Built-in"_s}};
  auto all = inner;
  all.push_back({u"head-mic"_s, u"usb"_s, DeviceKind::audioInput, u"USB"_s});
  all.push_back({u"head"_s, u"usb"_s, DeviceKind::audioOutput, u"USB"_s});
  const auto plug = [this](const std::vector<media::Device>& devices) {
    client->changeDevices(devices);
    pass(1s);
  };
  const auto shown = [this](ui::DeviceMenu::Kind kind) {
    ui::DeviceMenu menu;
    menu.setProperty("kind", kind);
    menu.startWith(container);
    return menu.entries()[menu.chosen()].toMap()[u"id"_s].toString();
  };
  token["accessToken"] = "token";
  service->answer = [&](const core::HttpRequest& call) {
    return call.path.endsWith(u"/token") ? FakeSender::json(200, token) : answerTo(call);
  };
  struct Case {
    const char* what;
    std::vector<std::vector<media::Device>> before, open;
    QString microphone, speaker;
  };
  const Case cases[] = {
      {"pulled", {}, {inner}, u"inner-mic"_s, u"inner"_s},
      {"pulled for a moment", {}, {inner, all}, u"head-mic"_s, u"head"_s},
      {"missing", {inner}, {}, {}, {}},
      {"missing at first", {inner}, {all}, u"head-mic"_s, u"head"_s},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    plug(all);
    await(
        container.read(providers::deviceSwitchingProvider)->switchMicrophoneDevice(u"head-mic"_s));
    for (const auto& devices : one.before) plug(devices);
    open();
    for (const auto& devices : one.open) plug(devices);
    model->toggleMicrophone();
    for (const bool isInside : {false, true}) {
      if (isInside) join();
      settle();
      EXPECT_EQ(shown(ui::DeviceMenu::Microphone), one.microphone);
      EXPECT_EQ(shown(ui::DeviceMenu::Speaker), one.speaker);
    }
    EXPECT_EQ(client->calls().filter(u"selectAudioOutput"_s).last(),
              (u"selectAudioOutput "_s + one.speaker).trimmed());
    model.reset();
    await(session->disconnect());
    plug(all);
    EXPECT_EQ(shown(ui::DeviceMenu::Speaker), one.speaker) << "outside, nothing moves the sound";
  }
}

TEST_F(PreMeetingPage, ACameraThatIsPluggedInAgainIsChosenByItsName) {
  auto devices = client->deviceList;
  open();
  client->changeDevices({});
  pass(1s);
  devices.front().id = u"cam again"_s;  // each time it gets another
  client->changeDevices(devices);
  pass(1s);
  EXPECT_EQ(container.read(providers::preMeetingPreferencesProvider).cameraDeviceId,
            devices.front().id);
}

TEST_F(PreMeetingPage, SaysThatTheCameraDoesNotOpenUntilItIsTriedAgain) {
  open();
  client->failNext(u"openCamera"_s, u"busy"_s);
  const auto view = container.holder(ui::cameraPreviewProvider)->show();
  model->toggleCamera();
  settle();
  EXPECT_FALSE(model->notice().isEmpty());
  EXPECT_FALSE(model->property("cameraOn").toBool());
  model->toggleCamera();
  EXPECT_TRUE(model->notice().isEmpty());
}

TEST_F(PreMeetingPage, TheMicrophoneIsHeardForAsLongAsItIsOn) {
  open();
  model->toggleMicrophone();
  pass(5min);
  EXPECT_EQ(openDevices(), 1);
  model->toggleMicrophone();
  settle();
  EXPECT_EQ(openDevices(), 0);
}

TEST_F(PreMeetingPage, APressCountsUntilTheMeetingIsThere) {
  open();
  model->toggleCamera();
  model->toggleMicrophone();
  service->gate.emplace();
  model->join();
  settle();
  ASSERT_FALSE(location().startsWith(u"/room"_s));
  model->toggleMicrophone();
  std::exchange(service->gate, std::nullopt)->complete();
  settle();
  ASSERT_EQ(location(), u"/room/m1"_s);
  const auto wishes = container.read(providers::preMeetingPreferencesProvider);
  EXPECT_TRUE(wishes.cameraEnabled);
  EXPECT_FALSE(wishes.micEnabled);
}

// By a key of the keyboard, or in its mixer.
TEST_F(PreMeetingPage, AMicrophoneThatTheSystemMutesIsOffUntilItIsPressed) {
  auto devices = client->deviceList;
  const auto microphone =
      std::ranges::find(devices, media::DeviceKind::audioInput, &media::Device::kind);
  microphone->isDefault = microphone->muted = true;
  open();
  model->toggleMicrophone();
  client->changeDevices(devices);
  pass(1s);
  EXPECT_FALSE(model->isMicrophoneOn());
  model->toggleMicrophone();
  pass(1s);
  EXPECT_TRUE(model->isMicrophoneOn());

  client->changeDevices(devices);
  pass(1s);
  microphone->id = u"another"_s;
  microphone->muted = false;
  client->changeDevices(devices);
  pass(1s);
  EXPECT_FALSE(model->isMicrophoneOn()) << "nobody has asked for that one";
}

ui::PreMeetingModel* modelOf(const QQuickItem* item) {
  if (auto* const found = item->property("model").value<ui::PreMeetingModel*>()) return found;
  for (const auto* child : item->childItems())
    if (auto* const found = modelOf(child)) return found;
  return nullptr;
}

TEST_F(PreMeetingPage, NothingIsOnBehindTheMessageThatAMeetingCannotBeJoined) {
  open();
  model->toggleCamera();
  model->toggleMicrophone();
  settle();
  ASSERT_EQ(openDevices(), 1) << "a camera is open where it is shown";
  for (const bool canJoin : {false, true}) {
    joinability = {{"canJoin", canJoin}, {"reason", "CANCELLED"}};
    pass(10s);
    EXPECT_EQ(model->blockText().isEmpty(), canJoin);
    EXPECT_EQ(openDevices(), 0);
    EXPECT_FALSE(model->property("cameraOn").toBool()) << "nor does it go on by itself";
  }
}

// The page itself, left by every road and in the middle of everything.
TEST_F(PreMeetingPage, LeavesNoDeviceOn) {
  router->go(u"/landing"_s);
  PageDriver page(container, {1280, 800});
  const auto devices = client->deviceList;
  int mostOpen = 0;
  for (int round = 0; round < 100; ++round) {
    router->push(u"/room/m1/preview"_s).detach();
    ASSERT_TRUE(page.shows(u"Audio & Video Settings"_s));
    std::optional<kit::Completer<>> slow;
    if (round % 3 == 0) slow = client->holdNext(u"openCamera"_s);
    if (round % 4 == 0) client->failNext(u"openMicrophone"_s, u"busy"_s);
    auto* const model = modelOf(page.window().contentItem());
    ASSERT_TRUE(model);
    if (round % 5) model->toggleCamera();
    if (round % 7) model->toggleMicrophone();
    if (round % 2) settle();
    if (round % 6 == 1) {
      auto choice = container.read(providers::preMeetingPreferencesProvider);
      choice.cameraDeviceId = u"desk"_s;
      container.set(providers::preMeetingPreferencesProvider, choice);
    }
    if (round % 8 == 0) client->changeDevices({});
    pass(round % 9 * 1s);
    mostOpen = std::max(mostOpen, openDevices());
    switch (round % 4) {
      case 0:
        router->pop();
        break;
      case 1:
        router->go(u"/landing"_s);
        break;
      case 2:
        page.press(Qt::Key_Escape);
        break;
      case 3:
        router->replace(u"/guest-join"_s);
        break;
    }
    settle();
    if (slow) slow->complete();
    router->go(u"/landing"_s);
    client->changeDevices(devices);
    pass(15s);
    ASSERT_EQ(openDevices(), 0) << "round " << round;
  }
  EXPECT_EQ(mostOpen, 2) << "camera and microphone were on";
}

}  // namespace
