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

}  // namespace
}  // namespace whiteboard_test
