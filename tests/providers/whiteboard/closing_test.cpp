#include "person.h"

namespace whiteboard_test {
namespace {

TEST(ClosingTheBoard, ShowsUntilTheServiceAnswersAndFailsWhenItIsSilent) {
  Person host(u"ann"_s, true, std::make_shared<SavedBoards>());
  const WhiteboardSession open{.boardUuid = u"b1"_s, .state = u"open"_s};
  const auto closing = [&] { return host.state().closing; };
  host.board->onSession(open);
  host.board->close().detach();
  host.board->close().detach();
  host.finish();
  EXPECT_EQ(closing(), WbClosing::running);
  host.passTime(10s);
  EXPECT_EQ(closing(), WbClosing::failed);

  host.board->close().detach();
  host.finish();
  EXPECT_EQ(closing(), WbClosing::running);
  host.board->onSession({.state = u"closed"_s});
  EXPECT_EQ(closing(), WbClosing::no);
  host.passTime(20s);
  EXPECT_EQ(closing(), WbClosing::no);
}

// Whatever the service does to one call, the drawing is there when the board has closed.
TEST(ClosingTheBoard, KeepsTheDrawing) {
  using fake_service::FakeSender;
  struct Case {
    const char* what;
    int reading, firstSaving;
    bool readsInSilence;
  };
  for (const Case& one : {Case{"the copy cannot be read", 503, 200, false},
                          Case{"the copy is nonsense", 0, 200, false},
                          Case{"no answer to the reading", 200, 200, true},
                          Case{"the first saving is refused", 200, 503, false}}) {
    SCOPED_TRACE(one.what);
    const auto saved = std::make_shared<SavedBoards>();
    Person host(u"ann"_s, true, saved);
    host.board->onSession({.boardUuid = u"b1"_s, .state = u"open"_s});
    host.finish();
    host.draw({0.2, 0.2});
    int savings = 0;
    host.service->answer = [&, other = host.service->answer](const core::HttpRequest& call) {
      if (call.path.endsWith(u"/live"_s) && one.reading != 200)
        return FakeSender::json(one.reading ? one.reading : 200, "no board");
      if (call.path.endsWith(u"/snapshot"_s) && savings++ == 0 && one.firstSaving != 200)
        return FakeSender::json(one.firstSaving, Json::object());
      return other(call);
    };
    if (one.readsInSilence) host.service->gate.emplace();
    host.board->close().detach();
    host.finish();
    host.service->gate.reset();
    for (int i = 0; i < 9; ++i) host.passTime(1s);
    const auto kept = kit::parseJson((*saved)[u"b1"_s]);
    ASSERT_TRUE(kept);
    EXPECT_EQ(whiteboard::WbBoard::fromJson(*kept).ops(), host.drawing());
    EXPECT_EQ(host.drawing().size(), 1);
    host.board->onSession({.state = u"closed"_s});
    host.finish();
    EXPECT_FALSE(host.state().isOpen());
  }
}

// Saving takes several steps, and the program waits for all of them, also for what was drawn while
// the service was still being told of the rest.
TEST(ClosingTheProgram, KeepsTheDrawing) {
  const auto saved = std::make_shared<SavedBoards>();
  Person host(u"ann"_s, true, saved);
  host.board->onSession({.boardUuid = u"b1"_s, .state = u"open"_s});
  host.finish();
  for (int i = 0; i < 30; ++i) host.draw({0.2, 0.2});
  host.service->gate.emplace();
  host.finish();
  host.draw({0.4, 0.2});
  host.board.reset();
  host.open.cancel();
  host.leave().detach();
  kit::postNextTurn([&] { std::exchange(host.service->gate, std::nullopt)->complete(); });
  host.container.read(core::apiClientProvider)->finishChanges(1min);
  const auto kept = kit::parseJson((*saved)[u"b1"_s]);
  ASSERT_TRUE(kept);
  EXPECT_EQ(whiteboard::WbBoard::fromJson(*kept).ops().size(), 31);
}

}  // namespace
}  // namespace whiteboard_test
