// Two people draw on one board, over the network; one of them loses the connection meanwhile.
#include "data/repositories/whiteboard_repository.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/person.h"
#include "providers/whiteboard/whiteboard_controller.h"

using namespace room_test;

namespace {

// Somebody's way to the service. What is sent while it is cut arrives when it is mended.
class Line final : public core::HttpSender {
 public:
  kit::Task<core::HttpResponse> send(core::HttpRequest request) override {
    const auto network = network_;
    if (const auto end = outage) co_await *end;
    co_return co_await network->send(std::move(request));
  }
  static kit::Override of(std::shared_ptr<Line> line) {
    return kit::overrideWith(core::networkSenderProvider,
                             [line](kit::Ref ref) -> std::shared_ptr<core::HttpSender> {
                               line->network_ = core::newNetworkSender(ref);
                               return line;
                             });
  }
  std::optional<kit::Completer<>> outage;

 private:
  std::shared_ptr<core::HttpSender> network_;
};

class Drawer : public Person {
 public:
  using Person::Person;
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

class WhiteboardJourney : public testing::Test {
 protected:
  void SetUp() override {
    if (const auto reason = whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
    service.emplace();
    host.emplace();
    guest.emplace(std::vector{Line::of(guestsLine)});
    meeting = meet(*service, *host, *guest);
    host->take(meeting);
    guest->take(meeting);
    ASSERT_TRUE(waitUntil([&] { return host->drawing().isModerator && host->see(*guest); }));
    ASSERT_TRUE(waitUntil([&] {
      return host->container.read(webSocketNotifierProvider).isConnected() &&
             guest->container.read(webSocketNotifierProvider).isConnected();
    }));
    host->board->open();
    ASSERT_TRUE(waitUntil([&] { return host->drawing().isOpen() && guest->drawing().canDraw(); }));
  }
  void TearDown() override {
    guest.reset();
    host.reset();
  }
  bool areEqual(qsizetype marks) const {
    return waitUntil([&] {
      const auto ops = host->drawing().board->ops();
      return ops.size() == marks && ops == guest->drawing().board->ops();
    });
  }
  // What the service has of the board.
  qsizetype saved() const {
    const auto repository = host->container.read(data::whiteboardRepositoryProvider);
    const auto board = host->drawing().session->boardUuid;
    const auto copy = await(repository->fetchLiveBoard(meeting, board, {}));
    return whiteboard::WbBoard::fromJson(copy).marks().size();
  }

  std::optional<Standin> service;
  std::shared_ptr<Line> guestsLine = std::make_shared<Line>();
  std::optional<Drawer> host, guest;
  QString meeting;
};

TEST_F(WhiteboardJourney, BothHaveTheSameBoardAlsoAfterADrop) {
  guest->draw(0.2, 450);
  EXPECT_TRUE(areEqual(1));
  host->board->beginStroke({0.5, 0.5});
  host->board->extendStroke({0.6, 0.6});
  EXPECT_TRUE(waitUntil([&] { return guest->drawing().previews.size() == 1; }));
  host->board->endStroke();
  EXPECT_TRUE(areEqual(2));

  service->inRoom(u"drop"_s, meeting, guest->identity());
  host->draw(0.7, 20);
  guest->draw(0.8, 20);
  host->board->undo();
  host->draw(0.9, 20);
  EXPECT_TRUE(areEqual(4));
}

// Thirty marks are saved at once. Hers travel while she does not know yet that she is cut off.
TEST_F(WhiteboardJourney, WhoWasCutOffTakesNothingFromTheOthers) {
  service->inRoom(u"cut"_s, meeting, guest->identity());
  guestsLine->outage.emplace();
  for (int i = 0; i < 30; ++i) guest->draw(0.01 * i, 3);
  for (int i = 0; i < 30; ++i) host->draw(0.5 + 0.01 * i, 3);
  ASSERT_TRUE(waitUntil([&] { return saved() == 30; }));
  // Longer than anybody waits for an answer before he saves.
  waitUntil([&] { return false; }, 4s);
  service->inRoom(u"mend"_s, meeting, guest->identity());
  std::exchange(guestsLine->outage, std::nullopt)->complete();
  EXPECT_TRUE(areEqual(60));
  EXPECT_TRUE(waitUntil([&] { return saved() == 60; }));
}

}  // namespace
