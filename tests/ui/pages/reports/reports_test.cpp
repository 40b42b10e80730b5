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
      for (int i = 0; i < people; ++i)
        rows.push_back(
            {{"serial", i}, {"name", "Person " + std::to_string(i)}, {"durationMinutes", i}});
      return FakeSender::json(200, {{"rows", rows}});
    }
    return Account::answerTo(call);
  }
  static Json row(int i) {
    return {
        {"sessionId", i + 7}, {"meetingUuid", "m1"}, {"topic", "Planning " + std::to_string(i)}};
  }
  void open() {
    start();
    signIn(u"ana"_s);
    container.read(providers::appRouterProvider)->go(u"/reports"_s);
  }

  int meetings = 1, perPage = 10;
  int people = 10'000;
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

}  // namespace
