#include "room_bar_model.h"

#include <QClipboard>
#include <QGuiApplication>

#include "core/utils/server_time.h"
#include "device_menus.h"
#include "more_menu.h"
#include "panel_menus.h"
#include "providers/account/plan_limits.h"
#include "providers/chat/chat_drafts.h"
#include "providers/chat/chat_notifier.h"
#include "providers/devices/camera_background.h"
#include "providers/devices/device_providers.h"
#include "providers/devices/screen_sharing.h"
#include "providers/room_view/room_view.h"
#include "providers/signals/co_hosts.h"
#include "record_entry.h"
#include "services/media/background_effect_client.h"
#include "testing/meeting.h"
#include "ui/devices/room_media_switches.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

using fake_service::FakeSender;
using media::DeviceKind;

class RoomBarTest : public testing_kit::Meeting {
 protected:
  explicit RoomBarTest(std::vector<kit::Override> own = {}) : Meeting(std::move(own)) {
    client->deviceList = {{.id = u"a"_s, .kind = DeviceKind::audioInput, .label = u"Desk"_s},
                          {.id = u"b"_s, .kind = DeviceKind::audioInput, .label = u"Headset"_s}};
    join();
    bar.setProperty("meetingId", u"m1"_s);
    bar.startWith(container);
    media.startWith(container);
    settle();
  }

  // What the camera's menu offers.
  QStringList cameraMenu() {
    CameraMenu menu;
    menu.startWith(container);
    settle();
    QStringList texts;
    for (const auto& entry : menu.entries()) texts += entry.toMap().value(u"text"_s).toString();
    return texts;
  }

  RoomBarModel bar;
  RoomMediaSwitches media;
};

TEST_F(RoomBarTest, EveryPressOfTheMicrophoneCountsWhileItOpens) {
  const auto opened = client->holdNext(u"openMicrophone"_s);
  media.toggleMicrophone();
  settle();
  EXPECT_TRUE(media.isMicrophoneOn());
  EXPECT_TRUE(media.isMicrophoneBusy());
  const int before = media.microphoneTurnedOff();
  media.toggleMicrophone();
  EXPECT_FALSE(media.isMicrophoneOn());
  EXPECT_NE(media.microphoneTurnedOff(), before) << "a double click would undo it";
  opened.complete();
  settle();
  EXPECT_FALSE(state().isMicrophoneEnabled());
  media.toggleMicrophone();
  settle();
  EXPECT_TRUE(media.isMicrophoneOn());
}

TEST_F(RoomBarTest, WhoIsOnHisWayInCanStillTurnThemOff) {
  media.toggleMicrophone();
  testing_kit::await(session->disconnect());
  EXPECT_FALSE(bar.isInMeeting());
  const auto joined = client->holdNext(u"connect"_s);
  session->connect(u"m1"_s, u"Ada"_s, std::nullopt).detach();
  EXPECT_TRUE(bar.isInMeeting());
  media.toggleMicrophone();
  joined.complete();
  settle();
  ASSERT_TRUE(state().isConnected());
  EXPECT_FALSE(state().isMicrophoneEnabled());
}

// By a key of the keyboard, or in its mixer.
TEST_F(RoomBarTest, AMicrophoneThatTheSystemMutesIsOffUntilItIsPressed) {
  media.toggleMicrophone();
  settle();
  auto devices = client->deviceList;
  devices.front().isDefault = devices.front().muted = true;
  client->changeDevices(devices);
  pass(1s);
  EXPECT_FALSE(media.isMicrophoneOn());
  EXPECT_FALSE(state().isMicrophoneEnabled()) << "so it is shown everywhere";
  media.toggleMicrophone();
  pass(1s);
  EXPECT_TRUE(media.isMicrophoneOn());
}

TEST_F(RoomBarTest, AMicrophoneThatTheHostForbidsStaysClosed) {
  client->room->permit({.sources = {media::TrackSource::camera}});
  settle();
  EXPECT_FALSE(media.isMicrophoneAllowed());
  media.toggleMicrophone();
  settle();
  EXPECT_FALSE(media.isMicrophoneOn());
  EXPECT_EQ(Toasts::instance().message(), u"The host has disabled participant audio."_s);
}

TEST_F(RoomBarTest, AFailureIsSaidAndTheNextPressTriesAgain) {
  client->failNext(u"openCamera"_s, u"broken"_s);
  media.toggleCamera();
  settle();
  EXPECT_EQ(Toasts::instance().message(), u"Unable to update camera state."_s);
  media.toggleCamera();
  settle();
  EXPECT_TRUE(media.isCameraOn());
}

TEST_F(RoomBarTest, AnAnswerToAPrivateWordIsPrivate) {
  kit::Json said = kit::Json::array();
  service->answer = [&, others = service->answer](const core::HttpRequest& call) {
    return call.path.endsWith(u"/m1/chat") ? FakeSender::json(200, {{"messages", said}})
                                           : others(call);
  };
  const auto write = [&](const kit::Json& recipient, const char* sender = "u:2") {
    said.push_back({{"id", said.size() + 1},
                    {"content", "he is late again"},
                    {"senderChatId", sender},
                    {"recipientChatId", recipient},
                    {"sentAt", core::serverNow(*clock).toUtc().toIso8601()}});
    clock->sleep(10min);  // and so does the computer
    const auto chat = container.holder(providers::chatNotifierProvider(u"m1"_s));
    chat->reload();
    EXPECT_TRUE(testing_kit::waitUntil([&] {
      pass(10ms);
      return chat->state().messages.size() == qsizetype(said.size());
    }));
  };
  const auto view = container.holder(providers::roomViewProvider);
  const auto opensWith = [&](const QString& left = {}) {
    view->reset();
    view->keepChatWith(left);
    bar.toggleChat();
    EXPECT_TRUE(view->state().isOpen(providers::RoomPanel::chat));
    return view->state().chatPeerId.what;
  };
  write("u:1");
  EXPECT_EQ(opensWith(), QString()) << "it was said long before he came";
  write("u:1");
  write(nullptr, "u:1");
  EXPECT_EQ(opensWith(), u"u:2"_s) << "a file for everybody was still on its way";
  write("u:3", "u:1");
  EXPECT_EQ(opensWith(), u"u:2"_s) << "he has answered somebody else first";
  providers::keepChatDraft(container, u"m1"_s, u"u:3"_s, {.text = u"and the"_s});
  EXPECT_EQ(opensWith(), u"u:2"_s) << "he has left that sentence";
  write("u:1");
  EXPECT_EQ(opensWith(u"u:3"_s), u"u:3"_s) << "its end is for u:3";
  const auto answered = container.read(providers::chatNotifierProvider(u"m1"_s)).messages.at(0);
  providers::keepChatDraft(container, u"m1"_s, u"u:3"_s, {.replyTo = answered});
  EXPECT_EQ(opensWith(u"u:3"_s), u"u:3"_s) << "he answers, and has no words yet";
  providers::keepChatDraft(container, u"m1"_s, u"u:3"_s, {.text = u" "_s});
  EXPECT_EQ(opensWith(u"u:3"_s), u"u:2"_s) << "the space bar was to let him talk";
  write(nullptr);
  providers::keepChatDraft(container, u"m1"_s, {}, {.text = u"begun long ago"_s});
  EXPECT_EQ(opensWith(), u"u:2"_s);
  bar.toggleChat();
  EXPECT_FALSE(view->state().isOpen(providers::RoomPanel::chat));

  pass(10min);
  EXPECT_EQ(opensWith(), QString()) << "he has something to say to everybody";
  providers::keepChatDraft(container, u"m1"_s, u"u:3"_s, {});
  EXPECT_EQ(opensWith(u"u:3"_s), u"u:2"_s) << "u:3 has his answer";
  write("u:1");
  // There is no line: it stays last.
  container.holder(providers::chatNotifierProvider(u"m1"_s))
      ->send({.text = u"lunch?"_s, .recipientChatId = u"u:3"_s});
  EXPECT_EQ(opensWith(), u"u:2"_s);
  testing_kit::await(container.read(providers::screenSharingProvider)->setScreenShareEnabled(true));
  EXPECT_EQ(opensWith(), QString()) << "everybody would read along";
}

TEST_F(RoomBarTest, OnlyWhoLeadsTheMeetingIsOfferedToChangeIt) {
  MoreMenu menu;
  menu.setProperty("meetingId", u"m1"_s);
  menu.startWith(container);
  const auto texts = [&] {
    QStringList all;
    for (const auto& entry : menu.entries()) all += entry.toMap().value(u"text"_s).toString();
    return all;
  };
  EXPECT_TRUE(texts().contains(u"Meeting Info"_s));
  EXPECT_FALSE(texts().contains(u"Open Whiteboard"_s));
  container.holder(providers::coHostProvider)->grant(u"me"_s);
  settle();
  EXPECT_TRUE(texts().contains(u"Open Whiteboard"_s));
  EXPECT_FALSE(texts().contains(u"Meeting Option"_s));
}

TEST_F(RoomBarTest, WhatTheHostForbidsIsFadedInTheMenu) {
  MoreMenu menu;
  menu.setCompact(true);
  menu.startWith(container);
  const auto share = [&] {
    for (const auto& entry : menu.entries())
      if (entry.toMap().value(u"text"_s) == u"Share Screen"_s) return entry.toMap();
    return QVariantMap();
  };
  EXPECT_EQ(share().value(u"barred"_s), false);
  client->room->permit({.sources = {media::TrackSource::microphone}});
  settle();
  EXPECT_EQ(share().value(u"barred"_s), true);
  EXPECT_EQ(share().value(u"enabled"_s), true) << "a press says why";
}

// A plan that does not speak of backgrounds allows them.
class SilentPlan : public RoomBarTest {
 protected:
  SilentPlan()
      : RoomBarTest({kit::overrideWith(
            providers::planLimitsProvider,
            [](kit::Ref) -> kit::Task<providers::PlanLimits> { co_return {}; })}) {}
};

TEST_F(SilentPlan, OffersToBlurTheBackground) {
  EXPECT_TRUE(cameraMenu().contains(u"Blur my background"_s))
      << cameraMenu().join(u", "_s).toStdString();
}

class PlanWithoutBackgrounds : public RoomBarTest {
 protected:
  PlanWithoutBackgrounds()
      : RoomBarTest({kit::overrideWith(providers::planAllowsVirtualBackgroundProvider,
                                       [](kit::Ref) { return false; })}) {}
};

TEST_F(PlanWithoutBackgrounds, LeavesTheOneOfYesterdayToItsOwner) {
  EXPECT_FALSE(cameraMenu().contains(u"Blur my background"_s));
  const auto blurred = data::BackgroundEffect::blurred();
  const auto background = container.read(providers::cameraBackgroundProvider);
  container.read(services::backgroundEffectServiceProvider)->saveEffect(blurred);
  background->restore();
  EXPECT_EQ(container.read(providers::preMeetingPreferencesProvider).backgroundEffect, blurred);
  testing_kit::await(background->setBackgroundEffect({}));
  EXPECT_TRUE(cameraMenu().contains(u"Blur my background"_s)) << "he cannot go back";
}

TEST(RecordEntry, SaysWhatAPressDoesNow) {
  using providers::LocalRecordingStatus, providers::RecordControl, providers::RecordingLocation;
  const auto cloud = RecordControl::to(RecordingLocation::cloud);
  const auto local = RecordControl::to(RecordingLocation::local);
  const auto idle = LocalRecordingStatus::idle;
  const std::pair<RecordEntry, RecordEntry> cases[] = {
      {recordEntry(cloud, {}, idle), {u"Start Recording"_s, true, false}},
      {recordEntry(cloud, {true, true}, idle), {u"Starting Recording…"_s, false, true}},
      {recordEntry(cloud, {true, false}, idle), {u"Stop Recording"_s, true, true}},
      {recordEntry(cloud, {false, true}, idle), {u"Stopping Recording…"_s, false, false}},
      {recordEntry(local, {true, false}, idle), {u"Record on this device"_s, true, false}},
      {recordEntry(local, {}, LocalRecordingStatus::paused),
       {u"Stop device recording"_s, true, true}},
      {recordEntry(local, {}, LocalRecordingStatus::stopping),
       {u"Saving recording…"_s, false, false}}};
  for (const auto& [entry, expected] : cases)
    EXPECT_EQ(entry, expected) << expected.text.toStdString();
}

TEST_F(RoomBarTest, TheMicrophoneMenuFollowsDevicesAndSwitchesThem) {
  MicrophoneMenu menu;
  menu.startWith(container);
  const auto row = [&](const QString& text) {
    for (const auto& entry : menu.entries())
      if (entry.toMap().value(u"text"_s) == text) return entry.toMap();
    return QVariantMap();
  };
  EXPECT_TRUE(row(u"Same as System"_s).value(u"checked"_s).toBool());
  menu.choose(row(u"Headset"_s).value(u"value"_s).toInt());
  settle();
  EXPECT_TRUE(row(u"Headset"_s).value(u"checked"_s).toBool());
  EXPECT_FALSE(row(u"Same as System"_s).value(u"checked"_s).toBool());
  client->changeDevices({client->deviceList.front()});
  pass(std::chrono::seconds(1));
  EXPECT_TRUE(row(u"Headset"_s).isEmpty());
}

TEST_F(RoomBarTest, TheMenusBesideThePanelsBringPeopleInAndOpenTheSettings) {
  PeopleMenu people;
  people.setProperty("meetingId", u"m1"_s);
  people.startWith(container);
  people.choose(people.entries().back().toMap().value(u"value"_s).toInt());
  EXPECT_TRUE(QGuiApplication::clipboard()->text().endsWith(u"/join/m1"_s))
      << QGuiApplication::clipboard()->text().toStdString();
  ChatMenu chat;
  chat.startWith(container);
  chat.choose(chat.entries().front().toMap().value(u"value"_s).toInt());
  EXPECT_TRUE(container.read(providers::roomViewProvider).isOpen(providers::RoomPanel::settings));
}

}  // namespace
}  // namespace ui
