#include "person.h"
#include "providers/whiteboard/kept_drawings.h"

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

// Two people have three marks of hers in front of them. Something happens while he draws one more,
// the board is closed, and he goes on with the next run of his program.
TEST(TheSavedBoard, IsNeverPoorerThanWhatPeopleHadInFrontOfThem) {
  using fake_service::FakeSender;
  const WhiteboardSession opened{.boardUuid = u"b1"_s, .state = u"open"_s};
  enum class Lost { never, always, withoutLiveCopy };
  struct Case {
    const char* what;
    std::function<void(Person& ann, Person& ben)> happens;
    qsizetype others;
    Lost lost = Lost::never;
  };
  const auto cutOff = [](Person& ann, Person& ben) {
    ben.serviceAnswers = false;
    for (int i = 0; i < 2; ++i) ann.draw({0.1 * i, 0.5});
    ann.passTime(11s);
  };
  const std::initializer_list<Case> cases{
      {"nothing", [](Person&, Person&) {}, 3},
      {"he is cut off", cutOff, 5},
      {"he has cleared the board, which nobody heard",
       [](Person&, Person& ben) {
         ben.board->clear();
         ben.passTime(1min);
       },
       3},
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
       3, Lost::always},
      {"he is cut off, and may not read what is saved",
       [&](Person& ann, Person& ben) {
         cutOff(ann, ben);
         ben.mayReadSaved = false;
       },
       5, Lost::withoutLiveCopy}};
  // The live copy of a closed board is still there, or empty, or gone.
  for (const int live : {0, 200, 404})
    for (const auto& one : cases) {
      SCOPED_TRACE(testing::Message() << one.what << ", live copy " << live);
      const auto saved = std::make_shared<SavedBoards>();
      const auto storage = services::StorageService::inMemory();
      int lost = 0;
      const auto goOn = [&](Person& ben) {
        for (int i = 0; i < 60; ++i) ben.passTime(2s);
        lost += ben.container.read(drawingLostProvider).number;
        EXPECT_LE(ben.service->count(u"/meetings/m1/whiteboards/b1/snapshot"_s), 1);
      };
      {
        Person ann(u"ann"_s, true, saved), ben(u"ben"_s, true, saved, storage);
        for (auto* const person : {&ann, &ben}) person->board->onSession(opened);
        for (int i = 0; i < 3; ++i) ann.draw({0.1 * i, 0.2});
        ann.passTime(11s);
        ben.passTime(20s);
        one.happens(ann, ben);
        ben.draw({0.2, 0.9});
        ben.liveAnswer = live;
        for (auto* const person : {&ann, &ben}) person->board->onSession({});
        ben.passTime(1s);
        ben.serviceAnswers = true;
        goOn(ben);
      }
      Person ben(u"ben"_s, true, saved, storage);
      ben.liveAnswer = live;
      goOn(ben);
      const bool isLost = one.lost == Lost::always || (live && one.lost == Lost::withoutLiveCopy);
      const auto content = kit::parseJson((*saved)[u"b1"_s]);
      EXPECT_EQ(whiteboard::WbBoard::fromJson(*content).ops().size(), one.others + !isLost);
      EXPECT_EQ(lost, isLost) << "he hears of it";
    }
}

// The channel to the service and the media room were away; both come back.
TEST(AClearThatNobodyHeard, TakesNothingThatOthersDrewMeanwhile) {
  const WhiteboardSession opened{.boardUuid = u"b1"_s, .state = u"open"_s};
  const auto saved = std::make_shared<SavedBoards>();
  Person ann(u"ann"_s, true, saved), ben(u"ben"_s, true, saved);
  ann.meet(u"ben"_s, true);
  for (auto* const person : {&ann, &ben}) person->board->onSession(opened);
  for (int i = 0; i < 3; ++i) ann.draw({0.1 * i, 0.2});
  ann.passTime(11s);
  ben.passTime(20s);
  ASSERT_EQ(ben.drawing().size(), 3);

  ben.client->room->loseConnection();
  ben.board->clear();
  ben.sent();
  for (int i = 0; i < 2; ++i) ann.draw({0.1 * i, 0.5});
  ann.passTime(11s);
  ben.client->room->regainConnection();
  ben.finish();
  for (const auto& packet : ben.sent()) ann.hear(u"ben"_s, packet);
  ben.board->onSession(opened);
  for (auto* const person : {&ann, &ben}) person->passTime(1min);
  EXPECT_EQ(ann.drawing().size(), 5);
  EXPECT_EQ(ben.drawing(), ann.drawing());
}

}  // namespace
}  // namespace whiteboard_test
