#include "person.h"
#include "providers/whiteboard/kept_drawings.h"

namespace whiteboard_test {
namespace {

// A board may be too large for the service, or its plan without boards; or it takes the board and
// does not show it to others before it is closed.
TEST(SavingTheBoard, IsNotTriedAgainAndAgainWithoutSuccess) {
  using fake_service::FakeSender;
  for (const int status : {403, 413, 200}) {
    SCOPED_TRACE(status);
    Person ann(u"ann"_s, true, std::make_shared<SavedBoards>());
    ann.service->answer = [status, other = ann.service->answer](const core::HttpRequest& call) {
      return call.path.endsWith(u"/snapshot"_s) ? FakeSender::json(status, Json::object())
                                                : other(call);
    };
    const auto tries = [&] {
      return ann.service->count(u"/meetings/m1/whiteboards/b1/snapshot"_s);
    };
    ann.tell({.boardUuid = u"b1"_s, .state = u"open"_s});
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

using fake_service::FakeSender;
using Happening = std::function<void(Person& ann, Person& ben)>;
const WhiteboardSession opened{.boardUuid = u"b1"_s, .state = u"open"_s};

// Two people have three marks of hers in front of them. Something happens while he draws one more,
// and the board goes from his screen. He goes on with the next run of his program.
TEST(TheSavedBoard, IsNeverPoorerThanWhatPeopleHadInFrontOfThem) {
  const auto cutOff = [](Person& ann, Person& ben) {
    ben.client->room->loseConnection();
    ben.serviceAnswers = false;
    for (int i = 0; i < 2; ++i) ann.draw({0.1 * i, 0.5});
    ann.passTime(11s);
  };
  enum class Lost { never, always, whenClosed };
  struct Case {
    const char* what;
    Happening happens;
    qsizetype others = 3;
    Lost lost = Lost::never;
    int uploads = 1;
    int outage = 1;  // five seconds each
  };
  const std::initializer_list<Case> cases{
      {"nothing", [](Person&, Person&) {}},
      {"he is cut off", cutOff, 5},
      {"something in between has forgotten the service",
       [&](Person& ann, Person& ben) {
         cutOff(ann, ben);
         ben.outage = 404;
       },
       5, Lost::never, 1, 9},
      {"he is cut off, and the list of boards is late",
       [&](Person& ann, Person& ben) {
         cutOff(ann, ben);
         ben.service->answer =
             [&ben, late = 3, other = ben.service->answer](const core::HttpRequest& call) mutable {
               const bool isList = ben.serviceAnswers && call.path.endsWith(u"/whiteboards"_s);
               return isList && late-- > 0 ? FakeSender::json(200, {{"whiteboards", Json::array()}})
                                           : other(call);
             };
       },
       5},
      {"the service refuses everything for a moment",
       [](Person&, Person& ben) {
         ben.serviceAnswers = false;
         ben.outage = 401;
       }},
      {"he has cleared the board, which nobody heard",
       [](Person&, Person& ben) {
         ben.board->clear();
         ben.passTime(1min);
       },
       3, Lost::never, 3},
      {"he clears the board, which nobody hears, and is cut off",
       [&](Person& ann, Person& ben) {
         ben.board->clear();
         cutOff(ann, ben);
       },
       5},
      {"the service takes nothing from him",
       [](Person&, Person& ben) {
         ben.service->answer = [other = ben.service->answer](const core::HttpRequest& call) {
           return call.path.endsWith(u"/snapshot"_s) ? FakeSender::json(413, Json::object())
                                                     : other(call);
         };
       },
       3, Lost::always, 5},
      {"he is cut off, and may not read what is saved", cutOff, 5, Lost::whenClosed}};

  const auto close = [](Person& ann, Person& ben) {
    for (auto* const person : {&ann, &ben}) person->tell({});
  };
  const std::initializer_list<std::pair<const char*, Happening>> waysOut{
      {"it is closed", close},
      {"another one is opened",
       [](Person& ann, Person& ben) {
         for (auto* const person : {&ann, &ben})
           person->tell({.boardUuid = u"b2"_s, .state = u"open"_s});
       }},
      {"he leaves", [](Person&, Person& ben) { ben.leave(); }}};

  const auto* const usual = waysOut.begin();
  for (const auto& [wayOut, goes] : waysOut)
    for (const int live : {404, 200, 0}) {
      if (live != 404 && wayOut != usual->first) continue;
      for (const auto& one : cases) {
        SCOPED_TRACE(testing::Message() << one.what << ", " << wayOut << ", live copy " << live);
        const auto saved = std::make_shared<SavedBoards>();
        saved->gone.reset();
        if (live) saved->gone = FakeSender::json(live, Json::object());
        const auto storage = services::StorageService::inMemory();
        int lost = 0;
        const auto goOn = [&](Person& ben) {
          ben.service->calls.clear();
          for (int i = 0; i < 24; ++i) ben.passTime(5s);
          lost += ben.container.read(drawingLostProvider).number;
          EXPECT_LE(ben.service->count(u"/meetings/m1/whiteboards/b1/snapshot"_s), one.uploads);
        };
        {
          Person ann(u"ann"_s, true, saved), ben(u"ben"_s, true, saved, storage);
          for (auto* const person : {&ann, &ben}) person->tell(opened);
          for (int i = 0; i < 3; ++i) ann.draw({0.1 * i, 0.2});
          ann.passTime(11s);
          ben.passTime(20s);
          saved->areShown = one.lost != Lost::whenClosed;
          one.happens(ann, ben);
          ben.draw({0.2, 0.9});
          goes(ann, ben);
          for (int i = 0; i < one.outage; ++i) ben.passTime(5s);
          ben.serviceAnswers = true;
          goOn(ben);
        }
        Person ben(u"ben"_s, true, saved, storage);
        goOn(ben);
        const bool isLost = one.lost == Lost::always ||
                            (one.lost == Lost::whenClosed && live && saved->open != u"b1"_s);
        EXPECT_EQ(saved->marks().size(), one.others + !isLost);
        EXPECT_EQ(lost, isLost) << "he hears of it";
      }
    }
}

// Others went on while he was cut off, and the service lists their board late; much later than
// usual, when he has seen something of it.
TEST(TheSavedBoard, IsNotTakenForEmptyByWhoDrewFirst) {
  for (const bool hasSeenIt : {false, true}) {
    SCOPED_TRACE(hasSeenIt);
    const auto saved = std::make_shared<SavedBoards>();
    Person ann(u"ann"_s, true, saved), ben(u"ben"_s, true, saved);
    for (auto* const person : {&ann, &ben}) person->tell(opened);
    for (auto* const person : {&ann, &ben}) person->finish();
    if (hasSeenIt) {
      ann.draw({0.5, 0.9});
      ann.passTime(11s);
      ben.passTime(20s);
    }
    ben.client->room->loseConnection();
    ben.draw({0.2, 0.2});
    for (int i = 0; i < 3; ++i) ann.draw({0.1 * i, 0.5});
    ann.passTime(11s);
    saved->areListed = false;
    for (auto* const person : {&ann, &ben}) person->tell({});
    for (int i = 0; i < 20; ++i) ben.passTime(hasSeenIt ? 1h : 30s);
    EXPECT_EQ(saved->marks().size(), 3 + hasSeenIt);
    saved->areListed = true;
    for (int i = 0; i < 3; ++i) ben.passTime(1min);
    EXPECT_EQ(saved->marks().size(), 4 + hasSeenIt);
  }
}

// He may have been cut off from the others as well, and they have drawn on.
TEST(TheSavedBoard, IsNotReplacedByAHostWhomTheServiceDidNotAnswer) {
  const auto saved = std::make_shared<SavedBoards>();
  Person ann(u"ann"_s, true, saved), ben(u"ben"_s, true, saved);
  for (auto* const person : {&ann, &ben}) person->tell(opened);
  for (auto* const person : {&ann, &ben}) person->finish();
  ann.draw({0.5, 0.9});
  ann.passTime(11s);
  ben.passTime(20s);
  ben.draw({0.2, 0.2});
  ben.service->gate.emplace();
  ben.board->saveLast().detach();
  for (int i = 0; i < 6; ++i) ben.passTime(1s);
  for (int i = 0; i < 3; ++i) ann.draw({0.1 * i, 0.5});
  ann.passTime(11s);
  saved->areListed = false;
  for (auto* const person : {&ann, &ben}) {
    person->tell({});
    person->finish();
  }
  std::exchange(ben.service->gate, std::nullopt)->complete();
  for (int i = 0; i < 20; ++i) ben.passTime(30s);
  EXPECT_EQ(saved->marks().size(), 4);
  saved->areListed = true;
  for (int i = 0; i < 3; ++i) ben.passTime(1min);
  EXPECT_EQ(saved->marks().size(), 5);
}

// What each of them drew last has not reached the other, and the service lists the board late.
TEST(TheSavedBoard, HasAllThatTwoPeopleBeginItWith) {
  for (const bool areHosts : {false, true}) {
    SCOPED_TRACE(areHosts);
    const auto saved = std::make_shared<SavedBoards>();
    Person ann(u"ann"_s, areHosts, saved), ben(u"ben"_s, areHosts, saved);
    for (auto* const person : {&ann, &ben}) person->tell(opened);
    for (auto* const person : {&ann, &ben}) person->finish();
    for (auto* const person : {&ann, &ben}) person->draw({0.2, 0.2});
    saved->areListed = false;
    for (auto* const person : {&ann, &ben}) person->tell({});
    for (const bool isListed : {false, true}) {
      saved->areListed = isListed;
      for (int i = 0; i < 40; ++i)
        for (auto* const person : {&ann, &ben}) person->passTime(30s);
    }
    EXPECT_EQ(saved->marks().size(), 2);
  }
}

// Two people draw, and each has the other's marks in front of him. Before anybody has saved, or
// could, her laptop's battery is empty, and he leaves. He may close the program as well.
TEST(TheSavedBoard, IsBegunByThoseWhoDrewWhenNobodyElseDoes) {
  for (const bool isServiceAway : {false, true})
    for (const bool isClosed : {false, true}) {
      SCOPED_TRACE(testing::Message() << isServiceAway << isClosed);
      const auto saved = std::make_shared<SavedBoards>();
      const auto storage = services::StorageService::inMemory();
      std::optional<Person> ben;
      ben.emplace(u"ben"_s, false, saved, storage);
      {
        Person ann(u"ann"_s, true, saved);
        ann.serviceAnswers = ben->serviceAnswers = !isServiceAway;
        ben->meet(u"ann"_s, true);
        for (auto* const person : {&ann, &*ben}) person->tell(opened);
        for (auto* const person : {&ann, &*ben}) person->draw({0.2, 0.2});
        for (const auto& packet : ann.sent()) ben->hear(u"ann"_s, packet);
        ASSERT_EQ(ben->drawing().size(), 2);
      }
      ben->leave();
      saved->open.clear();
      ben->passTime(10s);
      if (isClosed) ben.emplace(u"ben"_s, false, saved, storage);
      ben->serviceAnswers = true;
      for (int i = 0; i < 20; ++i) ben->passTime(1min);
      EXPECT_EQ(saved->marks().size(), 2);
    }
}

// Earlier versions did not write whether they had seen a copy. Others may have saved one, which is
// listed late.
TEST(TheSavedBoard, GetsWhatAnEarlierVersionKept) {
  for (const int others : {0, 3}) {
    SCOPED_TRACE(others);
    const auto saved = std::make_shared<SavedBoards>();
    const auto storage = services::StorageService::inMemory();
    const auto toText = [](const Json& json) { return kit::toJsonText(json); };
    const auto boardOf = [](const QString& author, int marks) {
      QList<whiteboard::WbOp> ops;
      for (int i = 0; i < marks; ++i)
        ops += {.id = author + QString::number(i), .by = author, .what = whiteboard::WbText()};
      return whiteboard::WbBoard(0, ops).toJson();
    };
    auto kept = boardOf(u"ben"_s, 1);
    kept.update({{"meeting", "m1"},
                 {"board", "b1"},
                 {"title", ""},
                 {"whole", false},
                 {"safe", true},
                 {"since", kit::ManualClock().now().millis()}});
    storage->setString(u"unsaved_whiteboards"_s, toText(Json{{"one", kept}}));
    if (others > 0) (*saved)[u"b1"_s] = toText(boardOf(u"ann"_s, others)).toUtf8();
    saved->areListed = false;
    Person ben(u"ben"_s, false, saved, storage);
    for (int i = 0; i < 20; ++i) {
      saved->areListed = i > 10;
      ben.passTime(1min);
    }
    EXPECT_EQ(saved->marks().size(), others + 1);
  }
}

// The meeting may have been deleted, or only be out of sight when somebody comes home.
TEST(TheSavedBoard, IsWaitedForDuringAWeek) {
  for (const bool isDeleted : {true, false}) {
    SCOPED_TRACE(isDeleted);
    const auto saved = std::make_shared<SavedBoards>();
    Person ben(u"ben"_s, true, saved);
    ben.tell(opened);
    ben.finish();
    ben.client->room->loseConnection();
    ben.serviceAnswers = false;
    ben.outage = 404;
    ben.draw({0.2, 0.2});
    ben.tell({});
    const auto lost = [&] { return ben.container.read(drawingLostProvider).number; };
    for (int day = 1; isDeleted && day < 9; ++day) {
      ben.clock->sleep(24h);
      for (int i = 0; i < 9; ++i) ben.passTime(2min);
      EXPECT_EQ(lost(), day >= 7) << day;
    }
    if (isDeleted) continue;
    for (int i = 0; i < 5; ++i) ben.passTime(1min);
    ben.clock->sleep(24h * 30);
    ben.passTime(2min);
    ben.serviceAnswers = true;
    for (int i = 0; i < 12; ++i) ben.passTime(1min);
    EXPECT_EQ(saved->marks().size(), 1);
    EXPECT_EQ(lost(), 0);
  }
}

// What she sends is slow, and arrives when somebody else, or her own program, has saved more.
TEST(TheSavedBoard, LosesNothingWhenTwoWriteAtATime) {
  for (const bool isHers : {false, true}) {
    SCOPED_TRACE(isHers);
    const auto saved = std::make_shared<SavedBoards>();
    Person ann(u"ann"_s, true, saved), ben(u"ben"_s, true, saved);
    for (auto* const person : {&ann, &ben}) person->tell(opened);
    ann.draw({0.2, 0.2});
    ann.service->gate.emplace();
    ann.service->gated = u"/snapshot"_s;
    ann.passTime(11s);
    const auto late = *std::exchange(ann.service->gate, std::nullopt);
    (isHers ? ann : ben).draw({0.2, 0.5});
    for (auto* const person : {&ann, &ben}) person->tell({});
    const auto pass = [&](int seconds) {
      for (int i = 0; i < seconds; ++i)
        for (auto* const person : {&ann, &ben}) person->passTime(1s);
    };
    pass(5);
    EXPECT_EQ(saved->marks().size(), 2);
    late.complete();
    pass(60);
    EXPECT_EQ(saved->marks().size(), 2);
  }
}

// Until the service tells of it, the old drawing is still there.
TEST(AClear, TakesNothingThatIsDrawnAfterIt) {
  const auto saved = std::make_shared<SavedBoards>();
  Person ann(u"ann"_s, true, saved), ben(u"ben"_s, false, saved);
  ben.meet(u"ann"_s, true);
  for (auto* const person : {&ann, &ben}) person->tell(opened);
  for (auto* const person : {&ann, &ben}) person->draw({0.1, 0.2});
  ann.board->clear();
  for (const auto& packet : ann.sent()) ben.hear(u"ann"_s, packet);
  for (auto* const person : {&ann, &ben}) {
    person->draw({0.1, 0.5});
    person->board->beginStroke({0.5, 0.5});
    person->tell(*ann.line->told);
    person->board->endStroke();
    EXPECT_EQ(person->drawing().size(), 2) << person->name.toStdString();
  }
}

// His channel to the service is dead, which he has not noticed: only the media room tells him.
TEST(AClear, HoldsForWhoeverOnlyHeardThatItComes) {
  const auto saved = std::make_shared<SavedBoards>();
  Person ann(u"ann"_s, true, saved), ben(u"ben"_s, false, saved);
  ben.meet(u"ann"_s, true);
  for (auto* const person : {&ann, &ben}) person->tell(opened);
  ann.draw({0.1, 0.2});
  ann.passTime(11s);
  ann.board->clear();
  for (const auto& packet : ann.sent()) ben.hear(u"ann"_s, packet);
  ann.tell(*ann.line->told);
  ann.board->close().detach();
  ann.finish();
  ben.draw({0.1, 0.5});
  EXPECT_EQ(ben.drawing().size(), 2);
  ben.passTime(11s);
  EXPECT_EQ(ben.drawing().size(), 1);
  EXPECT_EQ(saved->marks().size(), 1);
}

// He leaves before anybody has saved, and keeps what he saw. Nothing is drawn after the clear.
TEST(AClear, HoldsForWhoeverLeftBeforeIt) {
  const auto saved = std::make_shared<SavedBoards>();
  Person ann(u"ann"_s, true, saved), ben(u"ben"_s, false, saved);
  for (auto* const person : {&ann, &ben}) person->tell(opened);
  for (auto* const person : {&ann, &ben}) person->draw({0.1, 0.2});
  ben.leave();
  ben.finish();
  ann.board->clear();
  ann.tell(*ann.line->told);
  ann.passTime(1min);
  ann.leave();
  saved->open.clear();
  for (int i = 0; i < 20; ++i)
    for (auto* const person : {&ann, &ben}) person->passTime(1min);
  EXPECT_EQ(saved->marks().size(), 0);
}

// The channel to the service was away, which he had not noticed, and so was the media room. Both
// come back; what he sent in the room arrives late, or not at all.
TEST(AClearThatNobodyHeard, TakesNothingThatOthersDrewMeanwhile) {
  for (const bool isLate : {false, true}) {
    SCOPED_TRACE(isLate);
    const auto saved = std::make_shared<SavedBoards>();
    Person ann(u"ann"_s, true, saved), ben(u"ben"_s, true, saved);
    ann.meet(u"ben"_s, true);
    for (auto* const person : {&ann, &ben}) person->tell(opened);
    for (int i = 0; i < 3; ++i) ann.draw({0.1 * i, 0.2});
    ann.passTime(11s);
    ben.passTime(20s);
    ASSERT_EQ(ben.drawing().size(), 3);

    EXPECT_TRUE(ben.board->clear());
    if (!isLate) ben.sent();
    ben.client->room->loseConnection();
    for (int i = 0; i < 2; ++i) ann.draw({0.1 * i, 0.5});
    ann.passTime(11s);
    ben.client->room->regainConnection();
    ben.finish();
    for (const auto& packet : ben.sent()) ann.hear(u"ben"_s, packet);
    ben.tell(opened);
    for (auto* const person : {&ann, &ben}) person->passTime(1min);
    EXPECT_EQ(ann.drawing().size(), 5);
    EXPECT_EQ(ben.drawing(), ann.drawing());

    ben.line->isUp = false;
    EXPECT_FALSE(ben.board->clear()) << "he is told";
  }
}

}  // namespace
}  // namespace whiteboard_test
