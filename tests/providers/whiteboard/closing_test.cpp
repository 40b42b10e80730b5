#include "core/session_flags.h"
#include "person.h"

namespace whiteboard_test {
namespace {

TEST(ClosingTheBoard, ShowsUntilTheServiceAnswersAndFailsWhenItIsSilent) {
  Person host(u"ann"_s, true, std::make_shared<SavedBoards>());
  const WhiteboardSession open{.boardUuid = u"b1"_s, .state = u"open"_s};
  const auto closing = [&] { return host.state().closing; };
  host.tell(open);
  host.board->close().detach();
  host.board->close().detach();
  host.finish();
  EXPECT_EQ(closing(), WbClosing::running);
  host.passTime(10s);
  EXPECT_EQ(closing(), WbClosing::failed);

  host.board->close().detach();
  host.finish();
  EXPECT_EQ(closing(), WbClosing::running);
  host.tell({.state = u"closed"_s});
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
    host.tell({.boardUuid = u"b1"_s, .state = u"open"_s});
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
    EXPECT_EQ(saved->marks(), host.drawing());
    EXPECT_EQ(host.drawing().size(), 1);
    host.tell({.state = u"closed"_s});
    host.finish();
    EXPECT_FALSE(host.state().isOpen());
  }
}

// Somebody who has just come has nothing yet of what the others drew.
TEST(ClosingTheBoard, TakesNothingFromTheOthers) {
  using fake_service::FakeSender;
  const auto saved = std::make_shared<SavedBoards>();
  Person ann(u"ann"_s, true, saved);
  const WhiteboardSession open{.boardUuid = u"b1"_s, .state = u"open"_s};
  ann.tell(open);
  for (int i = 0; i < 5; ++i) ann.draw({0.2, 0.1 * i});
  ann.passTime(11s);
  ASSERT_EQ(saved->marks().size(), 5);

  for (const bool isSilent : {false, true}) {
    SCOPED_TRACE(isSilent);
    const auto before = saved->marks().size();
    Person host(isSilent ? u"cleo"_s : u"ben"_s, true, saved);
    const auto good = host.service->answer;
    host.service->answer = [&](const core::HttpRequest& call) {
      return call.path.endsWith(u"/live"_s) ? FakeSender::json(503, Json::object()) : good(call);
    };
    if (isSilent) host.service->gate.emplace();
    host.tell(open);
    host.draw({0.5, 0.5});
    host.board->close().detach();
    host.passTime(10s);
    EXPECT_EQ(host.state().closing, WbClosing::unsaved);
    EXPECT_EQ(saved->marks().size(), before);

    host.service->answer = good;
    if (isSilent) std::exchange(host.service->gate, std::nullopt)->complete();
    host.board->close().detach();
    host.finish();
    EXPECT_EQ(host.state().closing, WbClosing::running);
    EXPECT_EQ(saved->marks().size(), before + 1);
  }
}

// Nobody hears of the end while the line to the service is down, and people draw on.
TEST(ClosingTheBoard, KeepsWhatIsDrawnUntilTheServiceHearsOfIt) {
  const WhiteboardSession open{.boardUuid = u"b1"_s, .state = u"open"_s};
  const auto saved = std::make_shared<SavedBoards>();
  Person host(u"ann"_s, true, saved);
  host.tell(open);
  host.draw({0.2, 0.2});
  host.line->isUp = false;
  host.board->close().detach();
  host.finish();
  EXPECT_EQ(saved->marks().size(), 1);
  host.draw({0.2, 0.4});
  host.line->isUp = true;
  host.tell(open);
  host.finish();
  EXPECT_EQ(host.state().closing, WbClosing::running);
  EXPECT_EQ(saved->marks().size(), 2);
}

// Guests see no closed boards, and cannot add to them: the host does it, and nobody else of those
// who only looked on.
TEST(ClosingTheBoard, KeepsWhatAGuestDrawsWhileItIsSaved) {
  for (const bool isMeetingOver : {false, true}) {
    SCOPED_TRACE(isMeetingOver);
    const auto saved = std::make_shared<SavedBoards>();
    Person host(u"ann"_s, true, saved), guest(u"gus"_s, false, saved), mia(u"mia"_s, false, saved);
    guest.seesClosedBoards = false;
    for (auto* const person : {&host, &guest, &mia}) {
      person->tell({.boardUuid = u"b1"_s, .state = u"open"_s});
      person->finish();
    }
    mia.service->calls.clear();
    host.service->gate.emplace();
    host.service->gated = u"/snapshot"_s;
    (isMeetingOver ? host.board->saveLast() : host.board->close()).detach();
    host.finish();
    EXPECT_EQ(host.state().closing, WbClosing::running);
    guest.draw({0.2, 0.2});
    for (const auto& packet : guest.sent())
      for (auto* const person : {&host, &mia}) person->hear(u"gus"_s, packet);
    std::exchange(host.service->gate, std::nullopt)->complete();
    host.finish();
    EXPECT_EQ(saved->marks().size(), 0);
    for (auto* const person : {&host, &guest, &mia}) {
      if (isMeetingOver)
        person->leave();
      else
        person->tell({});
    }
    saved->open.clear();
    for (int i = 0; i < 10; ++i)
      for (auto* const person : {&host, &guest, &mia}) person->passTime(2s);
    EXPECT_EQ(saved->marks().size(), 1);
    EXPECT_EQ(mia.service->count(u"/meetings/m1/whiteboards/b1/live"_s), 0);
  }
}

// Saving takes several steps, and the program waits for all of them, also for what was drawn while
// the service was still being told of the rest.
TEST(ClosingTheProgram, KeepsTheDrawing) {
  const auto saved = std::make_shared<SavedBoards>();
  Person host(u"ann"_s, true, saved);
  host.tell({.boardUuid = u"b1"_s, .state = u"open"_s});
  host.finish();
  for (int i = 0; i < 30; ++i) host.draw({0.2, 0.2});
  host.service->gate.emplace();
  host.finish();
  host.draw({0.4, 0.2});
  host.leave();
  kit::postNextTurn([&] { std::exchange(host.service->gate, std::nullopt)->complete(); });
  host.container.read(core::apiClientProvider)->finishChanges(1min);
  EXPECT_EQ(saved->marks().size(), 31);
}

// Somebody draws while he is cut off, and then the board is gone from his screen.
TEST(ABoardThatGoes, KeepsWhatWasDrawnDuringAnOutage) {
  const WhiteboardSession open{.boardUuid = u"b1"_s, .state = u"open"_s};
  struct Case {
    const char* what;
    std::function<void(Person& ann, Person& ben)> happens;
    qsizetype kept = 5;  // of two marks of hers and three of his
  };
  const std::initializer_list<Case> cases{
      {"it is closed", [](Person&, Person& ben) { ben.tell({}); }},
      {"another one is opened",
       [](Person&, Person& ben) { ben.tell({.boardUuid = u"b2"_s, .state = u"open"_s}); }},
      {"he goes to another room", [](Person&, Person& ben) { ben.board->onRoomChanged(7); }},
      {"he leaves", [](Person&, Person& ben) { ben.leave(); }},
      {"it was cleared before it is closed",
       [](Person& ann, Person& ben) {
         ann.board->clear();
         ann.tell({.boardUuid = u"b1"_s, .state = u"open"_s, .epoch = 1});
         ann.draw({0.6, 0.6});
         ann.passTime(11s);
         ben.tell({});
       },
       1},
      {"he is still drawing",
       [](Person&, Person& ben) {
         ben.board->beginStroke({0.7, 0.7});
         ben.tell({});
       },
       6}};
  for (const auto& one : cases) {
    SCOPED_TRACE(one.what);
    const auto saved = std::make_shared<SavedBoards>();
    Person ann(u"ann"_s, true, saved), ben(u"ben"_s, false, saved);
    for (auto* const person : {&ann, &ben}) person->tell(open);
    for (auto* const person : {&ann, &ben}) person->finish();
    ben.serviceAnswers = false;
    for (int i = 0; i < 3; ++i) ben.draw({0.1 * i, 0.2});
    for (int i = 0; i < 2; ++i) ann.draw({0.1 * i, 0.8});
    ann.passTime(11s);
    ASSERT_EQ(saved->marks().size(), 2);
    one.happens(ann, ben);
    ben.passTime(40s);
    ben.serviceAnswers = true;
    ben.passTime(2min);
    EXPECT_EQ(saved->marks().size(), one.kept);
  }
}

// Packets name no board, and those of an outage travel when it is over. He goes on drawing until he
// hears of the next one.
TEST(ABoardThatGoes, LeavesNothingOnTheNextOne) {
  const auto saved = std::make_shared<SavedBoards>();
  Person ann(u"ann"_s, true, saved), ben(u"ben"_s, false, saved);
  ann.meet(u"ben"_s, false);
  for (auto* const person : {&ann, &ben}) person->tell({.boardUuid = u"b1"_s, .state = u"open"_s});
  ben.client->room->loseConnection();
  ben.draw({0.2, 0.2});
  const WhiteboardSession next{.boardUuid = u"b2"_s, .state = u"open"_s};
  ann.tell(next);
  ben.client->room->regainConnection();
  ben.passTime(5s);
  ben.board->beginStroke({0.5, 0.5});
  ben.tell(next);
  for (int i = 0; i < 12; ++i) ben.passTime(5s);
  for (const auto& packet : ben.sent()) ann.hear(u"ben"_s, packet);
  EXPECT_TRUE(ann.drawing().isEmpty());
  EXPECT_EQ(saved->marks().size(), 2);
}

// A moment later the settings are the next person's.
TEST(ABoardThatGoes, StaysWithWhoeverDrewOnIt) {
  const auto storage = services::StorageService::inMemory();
  Person ben(u"ben"_s, true, std::make_shared<SavedBoards>(), storage);
  const auto keeps = [&](const QString& account) {
    storage->becomeAccount(account);
    return storage->getString(u"unsaved_whiteboards"_s).value_or(QString()).contains(u"b1"_s);
  };
  EXPECT_FALSE(keeps(u"7"_s));
  ben.tell({.boardUuid = u"b1"_s, .state = u"open"_s});
  ben.serviceAnswers = false;
  ben.draw({0.2, 0.2});
  kit::happened(ben.container, core::signInEndsProvider);
  EXPECT_FALSE(keeps(u"8"_s));
  ben.leave();
  ben.finish();
  EXPECT_FALSE(keeps(u"8"_s));
  EXPECT_TRUE(keeps(u"7"_s));
}

TEST(ClosingTheProgram, LeavesWhatAnOutageHoldsBackToTheNextRun) {
  const auto saved = std::make_shared<SavedBoards>();
  const auto storage = services::StorageService::inMemory();
  {
    Person ben(u"ben"_s, false, saved, storage);
    ben.tell({.boardUuid = u"b1"_s, .state = u"open"_s});
    ben.finish();
    ben.serviceAnswers = false;
    ben.draw({0.2, 0.2});
    ben.leave();
    ben.finish();
  }
  for (const int times : {1, 0}) {
    Person ben(u"ben"_s, false, saved, storage);
    for (int i = 0; i < 12; ++i) ben.passTime(5s);
    EXPECT_EQ(saved->marks().size(), 1);
    EXPECT_EQ(ben.service->count(u"/meetings/m1/whiteboards/b1/snapshot"_s), times)
        << "it is saved once";
  }
}

}  // namespace
}  // namespace whiteboard_test
