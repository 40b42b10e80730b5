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
    if (call.path == u"/reports/meetings")
      return FakeSender::json(200, {{"rows", Json::array({row()})}, {"totalElements", 1}});
    if (call.path.endsWith(u"/participants")) {
      Json rows = Json::array();
      for (int i = 0; i < people; ++i)
        rows.push_back({{"serial", i}, {"name", "Person " + std::to_string(i)}, {"durationMinutes", i}});
      return FakeSender::json(200, {{"rows", rows}});
    }
    return Account::answerTo(call);
  }
  static Json row() {
    return {{"serial", 1}, {"sessionId", 7}, {"meetingUuid", "m1"}, {"topic", "Planning"}};
  }

  int people = 10'000;
};

TEST_F(ReportPages, TenThousandParticipantsAreShownAndSorted) {
  start();
  signIn(u"ana"_s);
  container.read(providers::appRouterProvider)->go(u"/reports"_s);
  PageDriver page(container, {1280, 800});
  page.click(u"Planning"_s);
  ASSERT_TRUE(waitUntil([&] { return page.find(u"Person 0"_s); }));
  page.click(u"Name (Original Name)"_s);
  page.click(u"Name (Original Name)"_s);
  EXPECT_TRUE(waitUntil([&] { return page.find(u"Person 9999"_s); }));
}

}  // namespace
