// Two people draw on one board, over the network; one of them loses the connection meanwhile.
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/person.h"
#include "providers/whiteboard/whiteboard_controller.h"

using namespace room_test;

namespace {

class Drawer : public Person {
 public:
  void take(const QString& meeting) {
    await(container.holder(webSocketNotifierProvider)->connect());
    provider.emplace(whiteboardNotifierProvider(meeting));
    watched = container.keep(*provider);
    board = container.holder(*provider);
  }
  WhiteboardState drawing() const { return container.read(*provider); }
  void draw(double y, int points) const {
    board->beginStroke({0.1, y});
    for (int i = 1; i < points; ++i) board->extendStroke({0.1 + i * 0.0016, y});
    board->endStroke();
  }

  std::optional<kit::NotifierProvider<WhiteboardController>> provider;
  kit::Subscription watched;
  std::shared_ptr<WhiteboardController> board;
};

TEST(WhiteboardJourney, BothHaveTheSameBoardAlsoAfterADrop) {
  if (const auto reason = whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
  Standin service;
  Drawer host, guest;
  const QString meeting = meet(service, host, guest);
  host.take(meeting);
  guest.take(meeting);
  ASSERT_TRUE(waitUntil([&] { return host.drawing().isModerator && host.see(guest); }));
  ASSERT_TRUE(waitUntil([&] {
    return host.container.read(webSocketNotifierProvider).isConnected() &&
           guest.container.read(webSocketNotifierProvider).isConnected();
  }));
  host.board->open();
  ASSERT_TRUE(waitUntil([&] { return host.drawing().isOpen() && guest.drawing().canDraw(); }));

  const auto areEqual = [&](qsizetype marks) {
    return waitUntil([&] {
      const auto ops = host.drawing().board->ops();
      return ops.size() == marks && ops == guest.drawing().board->ops();
    });
  };
  guest.draw(0.2, 450);
  EXPECT_TRUE(areEqual(1));
  host.board->beginStroke({0.5, 0.5});
  host.board->extendStroke({0.6, 0.6});
  EXPECT_TRUE(waitUntil([&] { return guest.drawing().previews.size() == 1; }));
  host.board->endStroke();
  EXPECT_TRUE(areEqual(2));

  service.inRoom(u"drop"_s, meeting, guest.identity());
  host.draw(0.7, 20);
  guest.draw(0.8, 20);
  host.board->undo();
  host.draw(0.9, 20);
  EXPECT_TRUE(areEqual(4));
}

}  // namespace
