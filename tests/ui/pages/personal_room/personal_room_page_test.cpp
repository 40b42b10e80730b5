#include "providers/meetings/meetings_service.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;
using kit::Json;

namespace {

const QString room = u"/meetings/1234567890123456"_s;

class PersonalRoomPages : public meetings_test::Meetings {
 protected:
  void SetUp() override {
    auto own = meeting("1234567890123456", 0);
    own.update({{"isPersonal", true}, {"isPasswordProtected", true}, {"meetingPassword", "s3cret"}});
    meetings += own;
  }
};

TEST_F(PersonalRoomPages, KeepThePasscodeToThemselvesUntilAsked) {
  open(u"/personal-room"_s);
  PageDriver page(container, {420, 1400});
  ASSERT_TRUE(page.shows(u"\u20661234 5678 9012 3456\u2069"_s));
  EXPECT_FALSE(page.find(u"\u2066s3cret\u2069"_s));
  page.click(u"Show"_s);
  EXPECT_TRUE(page.shows(u"\u2066s3cret\u2069"_s));
}

TEST_F(PersonalRoomPages, ARoomThatDoesNotComeCanBeAskedForAgain) {
  broken += room;
  open(u"/personal-room"_s);
  PageDriver page(container, {420, 900});
  ASSERT_TRUE(page.shows(u"Your personal meeting room isn't ready yet."_s));
  broken.clear();
  page.click(u"Retry"_s);
  EXPECT_TRUE(page.shows(u"Meeting 1234567890123456"_s));
}

TEST_F(PersonalRoomPages, SettingsThatAreRefusedStayAsTheyWereTyped) {
  open(u"/personal-room/settings"_s);
  PageDriver page(container, {1280, 1600});
  ASSERT_TRUE(page.shows(u"Save"_s));
  broken += room;
  page.click(u"Save"_s);
  EXPECT_TRUE(page.shows(u"Server error. Please try again later."_s));
  EXPECT_TRUE(page.find(u"s3cret"_s));
  broken.clear();
  page.click(u"Save"_s);
  EXPECT_TRUE(page.shows(u"Personal room updated"_s));
}

}  // namespace
