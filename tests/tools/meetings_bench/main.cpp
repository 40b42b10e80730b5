// meetings_bench: how long the page of all meetings takes from the click to its first picture, with
// 20, with 1,000 and with 5,000 meetings, and what the change of one meeting costs there.
//   QT_QPA_PLATFORM=offscreen meetings_bench [rounds]
#include <algorithm>
#include <cstdio>

#include <QElapsedTimer>
#include <QGuiApplication>

#include "fake_service/fake_sender.h"
#include "providers/account/account_service.h"
#include "providers/app/app_router.h"
#include "providers/meetings/meeting_list.h"
#include "ui/pages/auth/page_driver.h"

using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using kit::Json;

namespace {

class Bench : public account_test::Account {
 public:
  explicit Bench(int meetings) {
    for (int i = 0; i < meetings; ++i) all_.push_back(meeting(i));
  }
  void TestBody() override {}

  struct Cost {
    double open = 0;    // milliseconds
    double change = 0;
  };
  Cost measure() {
    start();
    signIn(u"ana"_s);
    const auto kept = container.keep(providers::meetingListNotifierProvider);
    const auto list = container.holder(providers::meetingListNotifierProvider);
    testing_kit::waitUntil(
        [&] { return container.read(providers::meetingListNotifierProvider).hasData(); });
    const auto router = container.read(providers::appRouterProvider);
    router->go(u"/reports"_s);
    PageDriver page(container, {1280, 800});
    page.window().grabWindow();

    Cost cost;
    QElapsedTimer time;
    time.start();
    router->go(u"/meetings"_s);
    while (!page.find(u"Meeting 1"_s)) QCoreApplication::processEvents();
    page.window().grabWindow();
    cost.open = double(time.nsecsElapsed()) / 1e6;

    all_[1]["title"] = "Renamed";
    testing_kit::await(list->sync(true));
    time.restart();
    while (!page.find(u"Renamed"_s)) QCoreApplication::processEvents();
    page.window().grabWindow();
    cost.change = double(time.nsecsElapsed()) / 1e6;
    return cost;
  }

 protected:
  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (call.path == u"/meetings/host/my-meetings")
      return FakeSender::json(200, {{"meetings", all_}});
    return Account::answerTo(call);
  }

 private:
  Json meeting(int number) const {
    const auto at = [&](int minutes) {
      return clock->now().toDateTime().toUTC().addSecs(60 * minutes).toString(Qt::ISODate);
    };
    return {{"id", number + 1},
            {"meetingUuid", "m" + std::to_string(number)},
            {"title", "Meeting " + std::to_string(number)},
            {"hostUserId", 1},
            {"hostUsername", "ana"},
            {"meetingStatus", "SCHEDULED"},
            {"scheduledStartTime", at(60 + 10 * number)},
            {"scheduledEndTime", at(90 + 10 * number)}};
  }

  Json all_ = Json::array();
};

double median(std::vector<double> values) {
  std::ranges::sort(values);
  return values[values.size() / 2];
}

}  // namespace

int main(int argc, char** argv) {
  QGuiApplication app(argc, argv);
  testing::InitGoogleTest(&argc, argv);
  const int rounds = argc > 1 ? std::atoi(argv[1]) : 9;
  for (const int meetings : {20, 1000, 5000}) {
    std::vector<double> opens, changes;
    for (int i = 0; i < rounds; ++i) {
      const auto cost = Bench(meetings).measure();
      opens.push_back(cost.open);
      changes.push_back(cost.change);
    }
    std::printf("%5d meetings: open %6.1f ms, change of one %6.1f ms\n", meetings, median(opens),
                median(changes));
  }
}
