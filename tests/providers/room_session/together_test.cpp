// Two people in a meeting: what one does, the other sees and hears, whatever the network does.
#include "providers/devices/local_media_control.h"
#include "providers/devices/screen_sharing.h"
#include "providers/room_session/person.h"
#include "providers/room_session/room_reconnect_controller.h"
#include "providers/signals/participant_requests.h"
#include "providers/signals/reactions.h"

using namespace room_test;

namespace {

class Together : public testing::Test {
 protected:
  void SetUp() override {
    if (const auto reason = whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
    service.emplace();
    ada.emplace();
    ada->signIn(u"demo@example.com"_s);
    meeting = ada->meetingNamed(u"Product sync"_s);
    ben.emplace();
  }
  void TearDown() override {
    ben.reset();
    ada.reset();
  }
  void meet() {
    ada->join(meeting, u"Ada"_s, true);
    ben->join(meeting, u"Ben"_s, true);
    ASSERT_TRUE(waitUntil([&] { return ada->seen() == QStringList{u"Ada"_s, u"Ben"_s}; }));
  }
  void expectBothReceiveEachOther() {
    for (const Source source : {Source::camera, Source::microphone}) {
      EXPECT_TRUE(ada->receives(*ben, source)) << "source " << static_cast<int>(source);
      EXPECT_TRUE(ben->receives(*ada, source)) << "source " << static_cast<int>(source);
    }
  }

  std::optional<Standin> service;
  QString meeting;
  std::optional<Person> ada, ben;
};

TEST_F(Together, SeeHearAndTellEachOther) {
  meet();
  expectBothReceiveEachOther();

  ada->container.holder(reactionsProvider)->send(u"👏"_s);
  EXPECT_TRUE(waitUntil([&] { return !ben->container.read(reactionsProvider).isEmpty(); }));
  EXPECT_EQ(ben->container.read(reactionsProvider).value(0).participantName, u"Ada"_s);
  await(ada->container.holder(participantRequestsProvider)->askToUnmute(ben->identity()));
  EXPECT_TRUE(
      waitUntil([&] { return ben->container.read(participantRequestsProvider).number > 0; }));

  const auto control = ben->container.read(localMediaControlProvider);
  for (const bool muted : {true, false}) {
    await(control->toggleMicrophone());
    EXPECT_EQ(ben->state().isMicrophoneEnabled(), !muted);
    EXPECT_TRUE(waitUntil([&] { return ada->offered(*ben, Source::microphone)->muted == muted; }));
  }
  EXPECT_TRUE(ada->receives(*ben, Source::microphone));

  const auto sharing = ben->container.read(screenSharingProvider);
  await(sharing->setScreenShareEnabled(true, u"synthetic"_s));
  EXPECT_TRUE(ben->state().isScreenShareEnabled());
  EXPECT_TRUE(ada->receives(*ben, Source::screenShare, {1920, 1080}));
  EXPECT_EQ(ada->container.read(screenShareOrderProvider), QStringList{ben->identity()});
  await(sharing->setScreenShareEnabled(false));
  EXPECT_TRUE(waitUntil([&] { return !ada->offered(*ben, Source::screenShare); }));
}

TEST_F(Together, ComeBackWhenTheNetworkDoes) {
  meet();
  await(ben->container.read(screenSharingProvider)->setScreenShareEnabled(true, u"synthetic"_s));
  for (const auto& event : {u"drop"_s, u"reconnect"_s}) {
    SCOPED_TRACE(event.toStdString());
    // Heard, not looked for now and then: it may be over within one turn of the event loop.
    bool reconnecting = false;
    const auto listening = ben->container.subscribe(
        roomNotifierProvider,
        [&](auto*, const auto& state) { reconnecting = reconnecting || state.isReconnecting(); });
    service->inRoom(event, meeting, ben->identity());
    EXPECT_TRUE(waitUntil([&] { return reconnecting; }));
    EXPECT_TRUE(waitUntil([&] { return ben->state().isConnected(); }));
    expectBothReceiveEachOther();
    EXPECT_TRUE(ada->receives(*ben, Source::screenShare));
  }

  service->stop();
  for (Person* const person : {&*ada, &*ben}) {
    EXPECT_TRUE(waitUntil([&] { return person->state().isError(); }));
    EXPECT_EQ(endOf(person->state()), u"connection_lost"_s);
    person->container.holder(roomReconnectControllerProvider)->start(meeting);
  }
  const auto phase = [&] { return ben->container.read(roomReconnectControllerProvider).phase; };
  EXPECT_TRUE(waitUntil([&] { return phase() == RoomReconnectPhase::waitingForNetwork; }));
  service->start();
  for (Person* const person : {&*ada, &*ben})
    EXPECT_TRUE(waitUntil([&] { return person->state().isConnected(); }))
        << person->state().toText().toStdString();
  expectBothReceiveEachOther();
  EXPECT_EQ(phase(), RoomReconnectPhase::idle);
}

// What a button says is true: whoever turns it on is seen and heard, whatever was before.
TEST_F(Together, AreSeenAndHeardWheneverTheyAreOn) {
  meet();
  const auto control = ben->container.read(localMediaControlProvider);
  const auto turn = [&](bool on) {
    await(control->setCameraEnabled(on));
    await(control->setMicrophoneEnabled(on));
  };
  const auto allow = [&](const QString& publish) {
    service->inRoom(u"permission"_s, meeting, ben->identity(), {{u"publish"_s, publish}});
  };
  const auto isOff = [&] {
    return !ben->state().isMicrophoneEnabled() && !ben->state().isCameraEnabled();
  };
  struct Trouble {
    const char* name;
    std::function<void()> happens;
  };
  const Trouble troubles[] = {
      {"a ban",
       [&] {
         allow(u"false"_s);
         EXPECT_TRUE(waitUntil(isOff));
         allow(u"true"_s);
       }},
      {"a ban of a moment",
       [&] {
         allow(u"false"_s);
         allow(u"true"_s);
         EXPECT_TRUE(waitUntil(isOff));
       }},
      {"a ban while everything was off",
       [&] {
         turn(false);
         allow(u"false"_s);
         EXPECT_TRUE(
             waitUntil([&] { return ben->state().localParticipant()->publications.empty(); }));
         allow(u"true"_s);
       }},
      {"a new connection", [&] { service->inRoom(u"reconnect"_s, meeting, ben->identity()); }},
  };
  for (const auto& [name, happens] : troubles) {
    SCOPED_TRACE(name);
    happens();
    EXPECT_TRUE(waitUntil([&] {
      return ben->state().isConnected() &&
             ben->state().localParticipant()->permissions.allows(Source::microphone);
    }));
    turn(true);
    EXPECT_TRUE(ben->state().isMicrophoneEnabled() && ben->state().isCameraEnabled());
    EXPECT_TRUE(ada->receives(*ben, Source::microphone));
    EXPECT_TRUE(ada->receives(*ben, Source::camera));
  }
}

// The media server lets everybody back in who still has his token.
TEST_F(Together, ComeBackOnlyAsTheServiceSaysNow) {
  meet();
  const auto comeBack = [&] { service->inRoom(u"reconnect"_s, meeting, ben->identity()); };
  service->post(u"/meetings/"_s + meeting, {{"participantAudioOn", false}});
  comeBack();
  EXPECT_TRUE(waitUntil([&] {
    const auto* const me = ben->state().localParticipant();
    return ben->state().isConnected() && me && !me->permissions.allows(Source::microphone);
  }));
  EXPECT_FALSE(ben->state().isMicrophoneEnabled());
  EXPECT_TRUE(ada->receives(*ben, Source::camera));
  service->post(u"/faults"_s, {{"path", "/meetings/" + meeting.toStdString() + "/livekit/token"},
                               {"status", 403},
                               {"body", {{"message", "removed_from_meeting_by_host"}}}});
  comeBack();
  EXPECT_TRUE(waitUntil([&] { return ben->state().isError(); }));
  EXPECT_EQ(endOf(ben->state()), u"removed_from_meeting_by_host"_s);
}

TEST_F(Together, AreInTheMeetingFromOneDeviceEach) {
  ada->join(meeting, u"Ada"_s);
  ben->signIn(u"demo@example.com"_s);
  await(ben->session->connect(meeting, u"Ada"_s, std::nullopt));
  ASSERT_EQ(endOf(ben->state()), u"already_joined"_s) << ben->state().toText().toStdString();
  EXPECT_EQ(ben->state().end()->device, u"windows"_s);
  EXPECT_TRUE(ben->state().end()->time);
  await(ben->session->retryJoinWithTakeover());
  EXPECT_TRUE(ben->state().isConnected());
  EXPECT_TRUE(waitUntil([&] { return ada->state().isError(); }));
  EXPECT_EQ(endOf(ada->state()), u"duplicate_meeting_session"_s);
}

TEST_F(Together, LearnWhyTheyMayNotEnter) {
  const auto inAWeek = QDateTime::currentDateTimeUtc().addDays(7).toString(Qt::ISODate);
  const auto scheduled = kit::Json("SCHEDULED");
  const std::pair<kit::Json, QString> cases[] = {
      {{{"waitingRoomEnabled", true}}, u"waiting_room_required"_s},
      {{{"meetingPassword", "482913"}}, u"passcode_required"_s},
      {{{"meetingStatus", scheduled}}, u"meeting_not_started"_s},
      {{{"meetingStatus", "CANCELLED"}}, u"meeting_link_expired"_s},
      {{{"running", false}}, u"meeting_ended_by_host"_s},
      {{{"maxParticipants", 0}}, u"meeting_full"_s},
      {{{"meetingStatus", scheduled},
        {"isRecurringRoom", true},
        {"recurrenceUnit", "WEEK"},
        {"scheduledStartTime", inAWeek.toStdString()},
        {"scheduledEndTime", inAWeek.toStdString()}},
       u"not_in_schedule"_s},
  };
  for (const auto& [change, code] : cases) {
    SCOPED_TRACE(change.dump());
    service->reset();
    service->post(u"/meetings/"_s + meeting, change);
    await(ben->session->connect(meeting, u"Ben"_s, std::nullopt));
    EXPECT_EQ(endOf(ben->state()), code) << ben->state().toText().toStdString();
  }
  EXPECT_TRUE(ben->state().end()->time) << "when the series opens";

  service->reset();
  service->post(u"/meetings/"_s + meeting, {{"meetingPassword", "482913"}});
  for (int i = 0; i < 6; ++i) await(ben->session->retryJoinWithPasscode(u"0"_s));
  EXPECT_EQ(endOf(ben->state()), u"passcode_locked_out"_s);

  service->reset();
  const kit::Json useless{
      {"accessToken", "a.b.c"}, {"wsUrl", service->address("media")}, {"roomName", "room"}};
  service->post(u"/faults"_s, {{"path", "/meetings/*"}, {"body", {{"data", useless}}}});
  await(ben->session->connect(meeting, u"Ben"_s, std::nullopt));
  EXPECT_EQ(endOf(ben->state()), u"meeting_connect_failed"_s);
  ben->join(meeting, u"Ben"_s);
}

}  // namespace
