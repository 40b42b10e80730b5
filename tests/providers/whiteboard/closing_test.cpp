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
    EXPECT_TRUE(host.line->told && !host.line->told->isOpen());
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

// The line is too slow for the last saving. The next visitors must not see the board, and nothing
// of it is lost.
TEST(ClosingTheBoard, WaitsForNoSlowLineWhenTheMeetingEnds) {
  const auto saved = std::make_shared<SavedBoards>();
  Person host(u"ann"_s, true, saved), guest(u"gus"_s, false, saved);
  guest.seesClosedBoards = false;
  for (auto* const person : {&host, &guest}) {
    person->tell({.boardUuid = u"b1"_s, .state = u"open"_s});
    person->finish();
  }
  const auto draw = [&](double y) {
    guest.draw({0.2, y});
    for (const auto& packet : guest.sent()) host.hear(u"gus"_s, packet);
  };
  draw(0.2);
  guest.passTime(11s);
  host.passTime(11s);
  ASSERT_EQ(saved->marks().size(), 1);
  draw(0.4);
  host.draw({0.4, 0.4});
  host.service->gate.emplace();
  host.service->gated = u"/snapshot"_s;
  host.board->saveLast().detach();
  host.passTime(1s);
  draw(0.6);
  for (int i = 0; i < 5; ++i) host.passTime(1s);
  EXPECT_TRUE(host.line->told && !host.line->told->isOpen());
  for (auto* const person : {&host, &guest}) person->tell({});
  host.passTime(3s);
  std::exchange(host.service->gate, std::nullopt)->complete();
  for (int i = 0; i < 10; ++i)
    for (auto* const person : {&host, &guest}) person->passTime(2s);
  EXPECT_EQ(saved->marks().size(), 4);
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

// Some services say nothing when no board is open. But people on the board show that it is.
TEST(ABoardThatGoes, IsGoneWhenNobodyTellsOfItAnyMore) {
  const auto saved = std::make_shared<SavedBoards>();
  Person ann(u"ann"_s, false, saved), ben(u"ben"_s, false, saved);
  for (auto* const person : {&ann, &ben}) person->tell({.boardUuid = u"b1"_s, .state = u"open"_s});
  ann.finish();
  ann.line->comeUp();
  ann.draw({0.2, 0.2});
  for (int i = 0; i < 9; ++i) {
    ben.passTime(5s);
    ben.board->sendCursor(QPointF(0.1 * i, 0.2));
    for (const auto& packet : ben.sent()) ann.hear(u"ben"_s, packet);
    ann.board->onSession({.state = u"closed"_s, .breakoutRoomId = 7});  // not hers
    ann.passTime(5s);
  }
  EXPECT_TRUE(ann.state().isOpen());
  ann.passTime(20s);
  EXPECT_FALSE(ann.state().isOpen());
  EXPECT_EQ(saved->marks().size(), 1);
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

// He leaves while he is cut off from the service, and comes back before that has ended: at once, or
// with the next run of the program.
TEST(ABoardThatOpensAgain, HasWhatWasDrawnOnItDuringAnOutage) {
  const WhiteboardSession open{.boardUuid = u"b1"_s, .state = u"open"_s};
  struct Case {
    const char* what;
    bool isClosed = false, isSomebodyElse = false, isCleared = false;
  };
  for (const auto& one :
       {Case{"he comes back"}, Case{"with the next run", true},
        Case{"somebody else comes", true, true}, Case{"it was cleared", false, false, true}}) {
    SCOPED_TRACE(one.what);
    const auto saved = std::make_shared<SavedBoards>();
    const auto storage = services::StorageService::inMemory();
    storage->becomeAccount(u"7"_s);
    Person ann(u"ann"_s, true, saved);
    std::optional<Person> ben;
    ben.emplace(u"ben"_s, false, saved, storage);
    for (auto* const person : {&ann, &*ben}) person->tell(open);
    ann.meet(u"ben"_s, false);
    const auto carry = [&] {
      for (const auto& packet : ben->sent()) ann.hear(u"ben"_s, packet);
    };
    ben->draw({0.1, 0.1});
    carry();
    ben->passTime(11s);
    ASSERT_EQ(saved->marks().size(), 1);

    ben->client->room->loseConnection();
    ben->serviceAnswers = false;
    ben->board->undo();
    for (int i = 0; i < 40; ++i) ben->draw({0.02 * i, 0.5});
    ben->leave();
    ben->finish();
    if (one.isSomebodyElse) storage->becomeAccount(u"8"_s);
    if (one.isClosed) ben.emplace(u"ben"_s, false, saved, storage);
    if (!one.isClosed) ben->enter();
    ben->serviceAnswers = false;
    auto now = open;
    now.epoch = one.isCleared;
    for (auto* const person : {&*ben, &ann}) person->tell(now);
    ben->finish();
    carry();
    const int marks = one.isSomebodyElse || one.isCleared ? 0 : 40;
    EXPECT_EQ(ben->drawing().size(), marks);
    EXPECT_EQ(ann.drawing().size(), one.isSomebodyElse ? 1 : marks);

    // What he takes back now does not return.
    ben->board->undo();
    ben->serviceAnswers = true;
    for (int i = 0; i < 8; ++i) ben->passTime(15s);
    if (!one.isSomebodyElse) EXPECT_EQ(saved->marks().size(), std::max(marks - 1, 0));
    EXPECT_LE(ben->service->count(u"/meetings/m1/whiteboards/b1/snapshot"_s), 4);
  }
}

// He comes back while the service is away, and the program is killed: at once, or after he has
// taken something back and that is saved.
TEST(ABoardThatOpensAgain, LosesNothingWithTheProgram) {
  const QString kept = u"unsaved_whiteboards"_s;
  for (const int undone : {0, 1}) {
    SCOPED_TRACE(undone);
    const auto saved = std::make_shared<SavedBoards>();
    const auto storage = services::StorageService::inMemory();
    const auto left = services::StorageService::inMemory();
    {
      Person ben(u"ben"_s, false, saved, storage);
      ben.serviceAnswers = false;
      ben.tell({.boardUuid = u"b1"_s, .state = u"open"_s});
      for (int i = 0; i < 4; ++i) ben.draw({0.1 * i, 0.2});
      ben.leave();
      ben.finish();
      ben.enter();
      ben.tell({.boardUuid = u"b1"_s, .state = u"open"_s});
      ASSERT_EQ(ben.drawing().size(), 4);
      if (undone) {
        ben.serviceAnswers = true;
        ben.board->undo();
        ben.passTime(11s);
      }
      left->setString(kept, storage->getString(kept).value_or(QString()));
      ben.serviceAnswers = false;
    }
    Person ben(u"ben"_s, false, saved, left);
    for (int i = 0; i < 20; ++i) ben.passTime(1min);
    EXPECT_EQ(saved->marks().size(), 4 - undone);
  }
}

// The line is lost once more before anything is saved.
TEST(ABoardThatOpensAgain, IsGivenBackOnce) {
  const WhiteboardSession open{.boardUuid = u"b1"_s, .state = u"open"_s};
  Person ben(u"ben"_s, false, std::make_shared<SavedBoards>());
  ben.serviceAnswers = false;
  ben.tell(open);
  for (int i = 0; i < 4; ++i) ben.draw({0.1 * i, 0.2});
  ben.leave();
  ben.finish();
  for (int i = 0; i < 2; ++i) {
    ben.sent();
    ben.enter();
    ben.tell(open);
    ben.finish();
    EXPECT_EQ(ben.sent().size(), 4);
  }
}

// Nobody else has what he drew: his battery is empty, and the service was away. She hears of the
// board before the service has told that she leads.
TEST(ABoardThatOpensAgain, HasWhatAHostSawOfOthers) {
  WhiteboardSession open{.boardUuid = u"b1"_s, .state = u"open"_s};
  const auto saved = std::make_shared<SavedBoards>();
  Person ann(u"ann"_s, true, saved);
  ann.meet(u"ben"_s, false);
  ann.tell(open);
  ann.draw({0.5, 0.5});
  ann.passTime(1min);
  ASSERT_EQ(saved->marks().size(), 1);
  ann.serviceAnswers = false;
  {
    Person ben(u"ben"_s, false, std::make_shared<SavedBoards>());
    ben.tell(open);
    ben.draw({0.2, 0.2});
    for (const auto& packet : ben.sent()) ann.hear(u"ben"_s, packet);
  }
  ASSERT_EQ(ann.drawing().size(), 2);
  ann.leave();
  ann.passTime(3s);
  open.allowAllDraw = false;
  ann.openPage();
  ann.tell(open);
  ann.enter();
  ann.tell(open);
  EXPECT_EQ(ann.drawing().size(), 2);
  ann.serviceAnswers = true;
  for (int i = 0; i < 10; ++i) ann.passTime(30s);
  EXPECT_EQ(saved->marks().size(), 2);
}

// Her program was killed before anybody had saved. He has kept what both drew, and hears of the
// board before he is inside.
TEST(ABoardThatOpensAgain, LeavesEverybodyWhatIsHis) {
  const WhiteboardSession open{.boardUuid = u"b1"_s, .state = u"open"_s};
  const auto saved = std::make_shared<SavedBoards>();
  Person ben(u"ben"_s, false, saved);
  ben.meet(u"ann"_s, true);
  ben.tell(open);
  ben.finish();
  {
    Person ann(u"ann"_s, true, std::make_shared<SavedBoards>());
    ann.tell(open);
    ann.draw({0.5, 0.5});
    for (const auto& packet : ann.sent()) ben.hear(u"ann"_s, packet);
  }
  ben.draw({0.2, 0.2});
  ben.leave();
  ben.finish();
  Person ann(u"ann"_s, true, saved);
  ann.meet(u"ben"_s, false);
  ann.tell(open);
  ben.sent();
  ben.openPage();
  ben.tell(open);
  ben.enter();
  ben.tell(open);
  ben.finish();
  for (const auto& packet : ben.sent()) ann.hear(u"ben"_s, packet);
  EXPECT_EQ(ann.drawing().size(), 1);
  for (int i = 0; i < 10; ++i)
    for (auto* const person : {&ann, &ben}) person->passTime(10s);
  EXPECT_EQ(ann.drawing().size(), 2);
  ann.board->clearParticipantInk();
  ASSERT_EQ(ann.drawing().size(), 1);
  EXPECT_EQ(ann.drawing().first().by, u"ann"_s);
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
