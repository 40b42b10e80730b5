#include "providers/meetings/meetings_service.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;
using kit::Json;

namespace {

class DetailsPage : public meetings_test::Meetings {
 protected:
  void SetUp() override { meetings = Json::array({meeting("soon", 10)}); }
};

TEST_F(DetailsPage, AHostStartsAndEndsAMeeting) {
  open(u"/meetings/soon"_s);
  PageDriver page(container, {1280, 800});
  page.click(u"Start Meeting"_s);
  ASSERT_TRUE(waitUntil([&] { return router->location() == u"/room/soon/preview?starting=1"_s; }));

  router->go(u"/meetings/soon"_s);
  broken += u"/meetings/soon/end"_s;
  for (const bool works : {false, true}) {
    rest();
    page.click(u"End Meeting"_s);
    ASSERT_TRUE(page.shows(u"Cancel"_s));
    rest();
    page.press(Qt::Key_Tab);  // a key that is still held does not end it
    page.press(Qt::Key_Return);
    if (works) break;
    // What went wrong is said; the meeting stays.
    ASSERT_TRUE(page.shows(u"Server error. Please try again later."_s));
    EXPECT_TRUE(page.shows(u"In Progress"_s));
    broken.clear();
  }
  EXPECT_TRUE(page.shows(u"Ended"_s));
  EXPECT_FALSE(page.find(u"Join Meeting"_s));
}

TEST_F(DetailsPage, AMeetingThatIsNotThereSaysSoAndCanBeTriedAgain) {
  open(u"/meetings/lost"_s);
  PageDriver page(container, {420, 800});
  ASSERT_TRUE(page.shows(u"Meeting not found."_s));
  meetings += meeting("lost", 10);
  page.click(u"Retry"_s);
  EXPECT_TRUE(page.shows(u"Meeting lost"_s));
}

// The words of others stay within their line, whatever they are.
TEST_F(DetailsPage, LongNamesLeaveRoomForTheRest) {
  const std::string endless = "<b>" + std::string(5000, 'W') + "</b>\u202e";
  meetings[0].update({{"title", endless}, {"hostFirstName", endless}, {"hostLastName", "\n\n"}});
  for (const QSize size : {QSize(420, 800), QSize(1280, 800)}) {
    open(u"/meetings/soon"_s);
    PageDriver page(container, size);
    ASSERT_TRUE(page.shows(u"Start Meeting"_s));
    const auto* button = page.find(u"Start Meeting"_s);
    EXPECT_LT(button->mapToScene({}).y(), size.height());
  }
}

// A room's new number is a new address: the page goes there.
TEST_F(DetailsPage, FollowsTheOwnRoomToItsNewNumber) {
  const QString before = u"/meetings/1234567890123456"_s;
  const QString after = u"/meetings/2222333344445555"_s;
  auto room = meeting("1234567890123456", 10);
  room["isPersonal"] = true;
  meetings += room;
  open(before);
  PageDriver page(container, {420, 800});
  const auto settings = [&] { return router->location() == u"/personal-room/settings"_s; };
  page.click(u"Edit Meeting"_s);
  ASSERT_TRUE(waitUntil(settings));
  router->pop(u"2222333344445555"_s);
  EXPECT_TRUE(waitUntil([&] { return router->location() == after; }));
}

}  // namespace
