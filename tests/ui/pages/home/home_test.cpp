#include "providers/meetings/meetings_service.h"
#include "ui/home_actions/home_actions.h"
#include "ui/home_actions/room_invitation.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using kit::Json;
using namespace Qt::StringLiterals;

namespace {

const QString list = u"/meetings/host/my-meetings"_s;
const QString ownRoom = u"/meetings/personal/start"_s;

class HomePages : public meetings_test::Meetings {
 protected:
  void SetUp() override { answers[ownRoom] = meeting("new", 0, "STARTED"); }
};

TEST_F(HomePages, AFailedFirstLoadCanBeTriedAgain) {
  broken += list;
  open(u"/home"_s);
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"Retry"_s));
  broken.clear();
  meetings = Json::array({meeting("soon", 120)});
  page.click(u"Retry"_s);
  EXPECT_TRUE(page.shows(u"Meeting soon"_s));
  EXPECT_FALSE(page.find(u"Retry"_s));
}

TEST_F(HomePages, TwoQuickPressesStartOneMeeting) {
  open(u"/home"_s);
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"No upcoming meetings"_s));
  service->gate.emplace();
  page.click(u"Start Meeting"_s);
  page.press(Qt::Key_Return);
  std::exchange(service->gate, std::nullopt)->complete();
  ASSERT_TRUE(waitUntil([&] { return router->location() == u"/room/new/preview?starting=1"_s; }));
  EXPECT_EQ(service->count(ownRoom), 1);
}

TEST_F(HomePages, AStartThatFailsSaysSoAndLeavesHomeUsable) {
  broken += ownRoom;
  open(u"/home"_s);
  PageDriver page(container, {420, 800});
  page.click(u"Start Meeting"_s);
  EXPECT_TRUE(waitUntil([&] { return service->count(ownRoom) == 1; }));
  broken.clear();
  // The dialog of the first one has gone.
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Loading..."_s) && !page.find(u"Loading…"_s); }));
  page.click(u"Start Meeting"_s);
  EXPECT_TRUE(waitUntil([&] { return router->location().startsWith(u"/room/new"); }));
}

// The service has made the meeting, and what it said of it was lost on the way.
TEST_F(HomePages, AnInstantMeetingIsMadeOnceHoweverOftenOnePresses) {
  open(u"/home"_s);
  PageDriver page(container, {420, 800});
  ASSERT_TRUE(page.shows(u"No upcoming meetings"_s));
  ui::HomeActions actions;
  actions.startWith(container);
  const QString all = u"/meetings"_s;
  broken += all;
  actions.startInstantMeeting();
  ASSERT_TRUE(waitUntil([&] { return service->count(all) == 1 && !page.find(u"Loading…"_s); }));

  const auto made = [&](const char* id, int minutes, const char* status) {
    Json one = meeting(id, minutes, status);
    one.update({{"title", l10n::texts().home_instantMeetingName().toStdString()},
                {"createdAt", at(minutes)}});
    return one;
  };
  // Neither an older one of that name nor one that is over is it.
  meetings = Json::array({made("old", -5, "SCHEDULED"), made("over", 0, "ENDED")});
  actions.startInstantMeeting();
  ASSERT_TRUE(waitUntil([&] { return service->count(all) == 2 && !page.find(u"Loading…"_s); }));
  meetings += made("made", 0, "SCHEDULED");
  actions.startInstantMeeting();
  ASSERT_TRUE(waitUntil([&] { return router->location().startsWith(u"/room/made"); }));
  EXPECT_EQ(service->count(all), 2);

  // The next one is another.
  broken.clear();
  answers[all] = meeting("next", 0);
  answers[u"/meetings/next/start"_s] = meeting("next", 0, "STARTED");
  actions.startInstantMeeting();
  EXPECT_TRUE(waitUntil([&] { return router->location().startsWith(u"/room/next"); }));
}

TEST_F(HomePages, AServiceThatTakesItsTimeIsWaitedForInSight) {
  meetings = Json::array({meeting("soon", 20)});
  open(u"/home"_s);
  PageDriver page(container, {420, 800});
  ASSERT_TRUE(page.shows(u"Meeting soon"_s));
  service->gate.emplace();
  page.click(u"Start meeting"_s);
  deliverEvents();
  EXPECT_FALSE(page.find(u"Loading…"_s));
  clock->advance(std::chrono::seconds(1));
  EXPECT_TRUE(page.shows(u"Loading…"_s));
  std::exchange(service->gate, std::nullopt)->complete();
  EXPECT_TRUE(waitUntil([&] { return router->location().startsWith(u"/room/soon"); }));
}

// This device's clock is three hours fast.
TEST_F(HomePages, WhatIsToComeIsSoByTheClockOfTheService) {
  meetings = Json::array({meeting("soon", 30)});
  clock->setForward(std::chrono::hours(3));
  open(u"/home"_s);
  PageDriver page(container, {1280, 800});
  EXPECT_TRUE(page.shows(u"Meeting soon"_s));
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
  const auto bare = ui::roomInvitationText(l10n::texts(), user, std::nullopt, {u"+1 555"_s}, full);
  EXPECT_TRUE(bare.contains(u"1234 5678 9012 3456"));
  EXPECT_FALSE(bare.contains(u"secret") || bare.contains(u"555"));
}

}  // namespace
