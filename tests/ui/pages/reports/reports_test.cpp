#include <QTemporaryDir>

#include "providers/account/account_service.h"
#include "providers/app/app_router.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using account_test::Json;
using fake_service::FakeSender;
using namespace Qt::StringLiterals;

namespace {

class ReportPages : public account_test::Account {
 protected:
  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (call.path == u"/reports/meetings") {
      const int page = kit::encodeQuery(call.query).contains("page=1") ? 1 : 0;
      Json rows = Json::array();
      for (int i = page * perPage; i < std::min(meetings, (page + 1) * perPage); ++i)
        rows.push_back(row(i));
      return FakeSender::json(200, {{"rows", rows}, {"totalElements", meetings}});
    }
    if (call.path.endsWith(u"/participants")) {
      Json rows = Json::array();
      asked = call.path + u'?' + kit::encodeQuery(call.query);
      for (int i = 0; i < people; ++i)
        rows.push_back(
            {{"serial", i}, {"name", "Person " + std::to_string(i)}, {"durationMinutes", i}});
      return FakeSender::json(200, {{"rows", rows}});
    }
    return Account::answerTo(call);
  }
  Json row(int i) const {
    const auto number = std::to_string(i);
    Json row{{"meetingUuid", "m" + number}, {"topic", "Planning " + number}};
    if (tellsSessions) row["sessionId"] = i + 7;
    if (i == unreadable) row["topic"] = i;
    return row;
  }
  void open() {
    start();
    signIn(u"ana"_s);
    container.read(providers::appRouterProvider)->go(u"/reports"_s);
  }

  QString asked;  // about participants
  int meetings = 1, perPage = 10, unreadable = -1;
  int people = 10'000;
  bool tellsSessions = true;
};

TEST_F(ReportPages, TenThousandParticipantsAreShownAndSorted) {
  open();
  PageDriver page(container, {1280, 800});
  page.click(u"Planning 0"_s);
  ASSERT_TRUE(waitUntil([&] { return page.find(u"Person 0"_s); }));
  page.click(u"Name (Original Name)"_s);
  page.click(u"Name (Original Name)"_s);
  EXPECT_TRUE(waitUntil([&] { return page.find(u"Person 9999"_s); }));
}

TEST_F(ReportPages, SmallerPagesThanAskedForHideNothing) {
  meetings = 8;
  perPage = 5;
  open();
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"Planning 4"_s));
  page.click(u"Next"_s);
  EXPECT_TRUE(page.shows(u"Planning 7"_s));
}

TEST_F(ReportPages, ARowThatCannotBeReadCountsOnItsPage) {
  meetings = 20;
  unreadable = 3;
  open();
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"Planning 9"_s));
  EXPECT_TRUE(page.shows(u"Showing: 1 to 10 of 20"_s));
}

TEST_F(ReportPages, EachMeetingLeadsToItsOwnParticipants) {
  meetings = 3;
  people = 1;
  for (const bool told : {true, false}) {
    SCOPED_TRACE(told);
    tellsSessions = told;
    open();
    PageDriver page(container, {1280, 800});
    page.click(u"Planning 2"_s);
    ASSERT_TRUE(page.shows(u"Person 0"_s));
    EXPECT_EQ(asked, u"/reports/meetings/m2/participants?"_s +
                         (told ? u"sessionId=9&"_s : QString()) + u"unique=false"_s);
  }
}

}  // namespace
