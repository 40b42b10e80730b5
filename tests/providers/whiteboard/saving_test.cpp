#include "person.h"

namespace whiteboard_test {
namespace {

// A board may be too large for the service, or its plan without boards.
TEST(SavingTheBoard, IsNotTriedAgainAndAgainWhenTheServiceRefusesItForGood) {
  using fake_service::FakeSender;
  for (const int status : {403, 413}) {
    SCOPED_TRACE(status);
    Person ann(u"ann"_s, true, std::make_shared<SavedBoards>());
    ann.service->answer = [status, other = ann.service->answer](const core::HttpRequest& call) {
      return call.path.endsWith(u"/snapshot"_s) ? FakeSender::json(status, Json::object())
                                                : other(call);
    };
    const auto tries = [&] {
      return ann.service->count(u"/meetings/m1/whiteboards/b1/snapshot"_s);
    };
    ann.board->onSession({.boardUuid = u"b1"_s, .state = u"open"_s});
    ann.finish();
    for (const auto x : {0.2, 0.4}) {
      const auto before = tries();
      ann.draw({x, 0.2});
      for (int i = 0; i < 20; ++i) ann.passTime(15s);
      EXPECT_GT(tries(), before) << "what is new may fit";
      EXPECT_LE(tries(), before + 2);
    }
  }
}

}  // namespace
}  // namespace whiteboard_test
