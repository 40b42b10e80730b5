#include "providers/meetings/meeting_list.h"

#include "fake_service/fake_sender.h"
#include "providers/meetings/meetings_changed.h"
#include "providers/meetings/recent_meetings.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace std::chrono_literals;
using namespace Qt::StringLiterals;
using fake_service::FakeSender;

namespace {

class MeetingList : public testing::Test {
 protected:
  kit::AsyncValue<QList<data::MeetingModel>> list() const {
    return container.read(meetingListNotifierProvider);
  }
  bool settles() {
    return waitUntil([&] { return !list().isLoading(); });
  }
  void answerWith(int status) {
    service->answer = [status](const core::HttpRequest&) {
      return FakeSender::json(status, kit::Json::object());
    };
  }

  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  std::shared_ptr<FakeSender> service = std::make_shared<FakeSender>();
  kit::Container container{[this] {
    auto overrides = FakeSender::overrides(service);
    overrides.push_back(kit::overrideWith(
        kit::clockProvider, [this](kit::Ref) -> std::shared_ptr<kit::Clock> { return clock; }));
    return overrides;
  }()};
  kit::Subscription screen;
};

TEST_F(MeetingList, AListOnScreenOutlivesAFailure) {
  answerWith(503);
  screen = container.keep(meetingListNotifierProvider);
  ASSERT_TRUE(settles());
  EXPECT_TRUE(list().hasError());

  answerWith(200);
  const auto holder = container.holder(meetingListNotifierProvider);
  await(holder->sync());
  EXPECT_TRUE(list().hasError()) << "it was asked a moment ago";
  await(holder->sync(true));
  EXPECT_TRUE(list().hasData());

  answerWith(503);
  clock->advance(30s);
  EXPECT_THROW(await(holder->sync()), std::exception);
  EXPECT_TRUE(list().hasData() && !list().isLoading());
}

TEST_F(MeetingList, AChangeDuringAFetchIsFetchedToo) {
  answerWith(200);
  screen = container.keep(meetingListNotifierProvider);
  ASSERT_TRUE(settles());
  const auto once = service->calls.size();
  // Also when the line was still dead for the first.
  for (const int status : {200, 503}) {
    service->calls.clear();
    answerWith(status);
    service->gate.emplace();
    container.holder(meetingListNotifierProvider)->sync(true).detach();
    answerWith(200);
    tellMeetingsChanged(container);
    std::exchange(service->gate, std::nullopt)->complete();
    EXPECT_TRUE(waitUntil([&] { return service->calls.size() == 2 * once; })) << status;
    EXPECT_TRUE(settles());
  }
}

TEST_F(MeetingList, TheNewestMeetingStandsFirstAndOnlyOnce) {
  const auto recent = container.holder(recentMeetingsNotifierProvider);
  for (const auto* id : {"a", "b", "a"}) recent->add({.meetingUuid = QString::fromUtf8(id)});
  const auto known = container.read(recentMeetingsNotifierProvider).data();
  ASSERT_TRUE(known && known->size() == 2);
  EXPECT_EQ(known->first().meetingUuid, u"a"_s);
}

}  // namespace
