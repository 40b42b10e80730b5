#include "waiting_room_model.h"

#include "core/utils/server_time.h"
#include "door.h"
#include "providers/choices/switches.h"
#include "providers/joining/join_values.h"
#include "providers/room_page/room_page_test.h"

using namespace testing_kit;
using namespace std::chrono_literals;

namespace {

class WaitingPage : public Door {
 protected:
  WaitingPage() : Door(room_page_test::calmWorld()) { token["accessToken"] = "token"; }

  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (call.path.endsWith(u"/join-readiness")) return FakeSender::json(200, readiness);
    if (call.path.endsWith(u"/livekit/token")) return FakeSender::json(200, token);
    if (call.path == u"/meetings/m1/start" && refusal) return *refusal;
    return Door::answerTo(call);
  }
  void open() {
    router->go(u"/room/m1/waiting"_s);
    model.emplace();
    model->setProperty("meetingId", u"m1"_s);
    model->startWith(container);
    settle();
  }

  // What the desktop tells whoever looks at another program.
  QStringList toldBeside() {
    return std::static_pointer_cast<room_page_test::Notifications>(
               container.read(services::localNotificationsProvider))
        ->shown;
  }
  void look(bool here) {
    std::static_pointer_cast<room_page_test::Attention>(
        container.read(services::chatNotificationServiceProvider))
        ->isHere = here;
  }

  Json readiness{{"readiness", "WAITING"}};
  std::optional<ui::WaitingRoomModel> model;
};

TEST_F(WaitingPage, ShowsWhatIsWaitedFor) {
  struct Case {
    QString readiness;
    QString title;
    QString action;
    bool asksHost = false;
    std::string whyClosed = {};
    QString text = {};
  };
  const Case cases[] = {
      {u"WAITING"_s, u"Waiting to be admitted"_s, u"Leave waiting room"_s},
      {u"NOT_STARTED"_s, u"Meeting hasn't started yet"_s, u"Leave waiting room"_s, true},
      {u"DENIED"_s, u"Access denied"_s, u"Leave"_s},
      {u"ENDED"_s, u"Meeting Ended"_s, u"Leave"_s},
      {u"ENDED"_s, u"Can't join this meeting"_s, u"Leave"_s, false, "LINK_EXPIRED",
       u"This meeting link has expired. Please request a new meeting link from the host."_s},
      {u"ENDED"_s, u"Can't join this meeting"_s, u"Leave"_s, false, "CANCELLED",
       u"This meeting has been cancelled"_s},
      {u"SIGN_IN_REQUIRED"_s, u"Sign in to join"_s, u"Sign in"_s},
  };
  for (const auto& one : cases) {
    readiness["readiness"] = one.readiness;
    joinability = {{"canJoin", one.whyClosed.empty()}, {"reason", one.whyClosed}};
    open();
    EXPECT_EQ(model->title(), one.title);
    if (!one.text.isEmpty()) EXPECT_EQ(model->text(), one.text);
    EXPECT_EQ(model->action(), one.action);
    EXPECT_EQ(model->asksHostToSignIn(), one.asksHost);
  }
}

TEST_F(WaitingPage, SaysWhenASeriesOpens) {
  readiness["readiness"] = "NOT_STARTED";
  const auto now = core::serverNow(*clock);
  container.set(providers::joinValuesProvider(u"m1"_s), {.opensAt = now + 48h});
  open();
  EXPECT_TRUE(model->text().startsWith(u"This recurring room opens at "));
  container.set(providers::joinValuesProvider(u"m1"_s), {.opensAt = now - 1min});
  EXPECT_TRUE(model->text().startsWith(u"Waiting for the host"));
}

TEST_F(WaitingPage, SaysThatTheServiceIsSilent) {
  open();
  service->gate.emplace();
  pass(10s);
  EXPECT_EQ(model->text(), u"The host will let you in soon."_s);
  pass(10s);
  EXPECT_TRUE(model->text().startsWith(u"Couldn't reach the meeting service."));
  std::exchange(service->gate, std::nullopt)->complete();
  settle();
  EXPECT_EQ(model->text(), u"The host will let you in soon."_s);
}

TEST_F(WaitingPage, EntersOnceWhenItMay) {
  open();
  EXPECT_EQ(location(), u"/room/m1/waiting"_s);
  int entered = 0;
  QObject::connect(router.get(), &router::Router::changed, router.get(), [&] { ++entered; });
  readiness["readiness"] = "READY";
  pass(5s);
  pass(5s);
  EXPECT_EQ(location(), u"/room/m1"_s);
  EXPECT_EQ(entered, 1);
}

TEST_F(WaitingPage, WhoLooksElsewhereIsToldThatHeIsInUntilHeReturnsOrTheMeetingEnds) {
  const auto beLetIn = [&] {
    readiness["readiness"] = "WAITING";
    open();
    readiness["readiness"] = "READY";
    pass(5s);
  };
  const auto switches = container.holder(providers::notificationSettingsProvider);
  for (const bool looks : {true, false}) {
    look(looks);
    switches->set(&providers::NotificationSettings::enabled, looks);
    beLetIn();
    EXPECT_EQ(toldBeside(), QStringList()) << (looks ? "he sees it" : "he wants no notifications");
  }
  switches->set(&providers::NotificationSettings::enabled, true);
  for (const bool returns : {true, false}) {
    beLetIn();
    room_page_test::Screen screen;
    providers::RoomPage page(container, screen, u"m1"_s);
    settle();
    ASSERT_TRUE(state().isConnected());
    EXPECT_EQ(toldBeside(), QStringList{u"Connecting you to the meeting now."_s});
    returns ? page.activated() : client->room->end(media::DisconnectReason::roomDeleted);
    settle();
    EXPECT_EQ(toldBeside(), QStringList());
  }
}

TEST_F(WaitingPage, AGuestWhoLeavesCanJoinAnotherMeeting) {
  container.set(providers::joinValuesProvider(u"m1"_s), {.passcode = u"123"_s});
  open();
  model->leave();
  model.reset();
  settle();
  EXPECT_EQ(location(), u"/guest-join"_s);
  EXPECT_EQ(container.read(providers::joinValuesProvider(u"m1"_s)), providers::JoinValues());
  EXPECT_EQ(service->count(u"/meetings/m1/waiting-room/leave"_s), 1);
}

TEST_F(WaitingPage, TheHostCanStartTheMeeting) {
  signIn();
  readiness = {{"readiness", "NOT_STARTED"}, {"canStart", true}};
  open();
  EXPECT_EQ(model->action(), u"Start Meeting"_s);
  EXPECT_TRUE(model->canLeaveBeside());
  refusal = FakeSender::json(500, Json::object());
  model->act();
  settle();
  EXPECT_EQ(location(), u"/room/m1/waiting"_s);
  refusal.reset();
  service->gate.emplace();
  model->act();
  model->act();
  look(false);
  std::exchange(service->gate, std::nullopt)->complete();
  settle();
  EXPECT_EQ(location(), u"/room/m1"_s);
  EXPECT_EQ(service->count(u"/meetings/m1/start"_s), 2);
  EXPECT_EQ(toldBeside(), QStringList()) << "he knows it";
}

}  // namespace
