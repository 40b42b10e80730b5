#include <QClipboard>

#include "providers/account/account_service.h"
#include "providers/app/app_router.h"
#include "ui/home_actions/room_invitation.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using account_test::Json;
using fake_service::FakeSender;
using namespace Qt::StringLiterals;

namespace {

class HomePages : public account_test::Account {
 protected:
  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (call.path == u"/auth/login") {
      auto session = account_test::sessionJson(u"ana"_s);
      session["data"]["user"]["personalMeetingId"] = "1234567890123456";
      return FakeSender::json(200, session);
    }
    if (call.path.endsWith(u"/my-meetings"))
      return listed ? FakeSender::json(200, {{"meetings", meetings}})
                    : FakeSender::json(500, Json::object());
    if (call.path.endsWith(u"/start") || (call.path == u"/meetings" && call.method == "POST"))
      return startable ? FakeSender::json(200, meeting("new", "STARTED", 0))
                       : FakeSender::json(500, Json::object());
    return Account::answerTo(call);
  }
  // That many hours from now.
  Json meeting(const char* id, const char* status, int hours) const {
    const auto at = [&](int hour) {
      return clock->now().toDateTime().toUTC().addSecs(3600 * hour).toString(Qt::ISODate);
    };
    return {{"id", 1},
            {"meetingUuid", id},
            {"title", QString(u"Meeting "_s + QString::fromLatin1(id))},
            {"hostUserId", 1},
            {"hostUsername", "ana"},
            {"meetingStatus", status},
            {"scheduledStartTime", at(hours)},
            {"scheduledEndTime", at(hours + 1)}};
  }
  void open() {
    start();
    signIn(u"ana"_s);
    router = container.read(providers::appRouterProvider);
    router->go(u"/home"_s);
  }

  Json meetings = Json::array();
  bool listed = true;
  bool startable = true;
  std::shared_ptr<router::Router> router;
};

TEST_F(HomePages, AFailedFirstLoadCanBeTriedAgain) {
  listed = false;
  open();
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"Retry"_s));
  listed = true;
  meetings = Json::array({meeting("soon", "SCHEDULED", 2)});
  page.click(u"Retry"_s);
  EXPECT_TRUE(page.shows(u"Meeting soon"_s));
  EXPECT_FALSE(page.find(u"Retry"_s));
}

TEST_F(HomePages, TwoQuickPressesStartOneMeeting) {
  open();
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"No upcoming meetings"_s));
  service->gate.emplace();
  page.click(u"Start Meeting"_s);
  page.press(Qt::Key_Return);
  std::exchange(service->gate, std::nullopt)->complete();
  ASSERT_TRUE(waitUntil([&] { return router->location() == u"/room/new/preview?starting=1"_s; }));
  EXPECT_EQ(service->count(u"/meetings/personal/start"_s), 1);
}

TEST_F(HomePages, AStartThatFailsSaysSoAndLeavesHomeUsable) {
  startable = false;
  open();
  PageDriver page(container, {420, 800});
  page.click(u"Start Meeting"_s);
  EXPECT_TRUE(waitUntil([&] { return service->count(u"/meetings/personal/start"_s) == 1; }));
  startable = true;
  // The dialog of the first one has gone.
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Loading..."_s) && !page.find(u"Loading…"_s); }));
  page.click(u"Start Meeting"_s);
  EXPECT_TRUE(waitUntil([&] { return router->location().startsWith(u"/room/new"); }));
}

TEST(RoomInvitation, HoldsWhatOthersNeedAndNothingEmpty) {
  data::UserModel user;
  user.personalMeetingId = u"1234567890123456"_s;
  data::MeetingModel room;
  room.title = u"Ana's room"_s;
  room.isPasswordProtected = true;
  room.dialInEnabled = true;
  room.dialInPin = u"4321"_s;
  const auto text = [&](const QStringList& numbers, ui::InvitationLength length) {
    return ui::roomInvitationText(l10n::texts(), user, room, numbers, length);
  };
  using enum ui::InvitationLength;

  // A protected room whose passcode is not told has no line for it, nor has its link.
  EXPECT_FALSE(text({}, full).contains(u"Password"));
  EXPECT_FALSE(text({}, full).contains(u"4321")) << "a PIN without a number to call";
  room.meetingPassword = u"secret"_s;
  EXPECT_TRUE(text({u"+1 555"_s}, full).contains(u"Password: secret\n"));
  EXPECT_TRUE(text({u"+1 555"_s}, full).contains(u"+1 555\n"));
  EXPECT_TRUE(text({u"+1 555"_s}, full).contains(u"4321#\n"));
  EXPECT_FALSE(text({u"+1 555"_s}, brief).contains(u"4321"));
  const auto bare =
      ui::roomInvitationText(l10n::texts(), user, std::nullopt, {u"+1 555"_s}, full);
  EXPECT_TRUE(bare.contains(u"1234 5678 9012 3456"));
  EXPECT_FALSE(bare.contains(u"secret") || bare.contains(u"555"));
}

}  // namespace
