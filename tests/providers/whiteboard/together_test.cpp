// People who draw together over a bad network end with the same board.
#include <random>

#include "person.h"

namespace whiteboard_test {
namespace {

class Company {
 public:
  Company(unsigned seed, int people) : random_(seed) {
    for (int i = 0; i < people; ++i)
      people_.push_back({std::make_unique<Person>(u"p%1"_s.arg(i), i < leaders, boards_)});
    for (auto& one : people_) meetOthers(one);
    session_ = {.boardUuid = u"b1"_s, .state = u"open"_s};
    tellSession();
  }

  void act() {
    auto& one = people_[pick(people_.size())];
    Person& person = *one.person;
    const int what = pick(100);
    if (what < 2 && person.state().isModerator) {
      // Who is cut off does not know it yet: the line seems to take it. The service tells of it a
      // moment later, and somebody else may clear meanwhile.
      person.board->clear();
      if (!one.isAway) session_.epoch = std::max(session_.epoch, person.line->told->epoch);
      isTold_ = false;
    } else if (what < 10) {
      one.isAway ? comeBack(one) : leave(one);
    } else if (what < 20) {
      person.board->undo();
    } else if (what < 30) {
      person.board->setTool(WbTool::eraser);
      person.board->beginStroke({pick(100) / 100.0, 0.5});
      person.board->setTool(WbTool::pen);
    } else if (what < 33) {
      pass(kit::Duration(pick(12'000'000)));
    } else {
      person.draw({pick(100) / 100.0, 0.5}, what < 40 ? 450 : 3);
    }
    pass(100ms);
    carry();
  }

  // Everybody draws for a while, one of them without a connection. What the service has of it only
  // grows.
  void drawWithout(std::size_t who) {
    qsizetype kept = 0;
    for (int i = 0; i < 45; ++i) {
      if (i == 5) leave(people_[who]);
      if (i == 30) comeBack(people_[who]);
      for (auto& one : people_)
        if (i < (one.isAway ? 10 : 30)) one.person->draw({i / 30.0, 0.3});
      pass(1s);
      carry();
      const auto now = saved().size();
      EXPECT_GE(now, std::exchange(kept, now)) << i;
    }
  }

  void end() {
    for (auto& one : people_)
      if (one.isAway) comeBack(one);
    for (int i = 0; i < 160; ++i) {
      pass(500ms);
      carry();
    }
  }

  // The board is closed while some are cut off, who come back one by one. Whatever somebody had in
  // front of him is there.
  void close() {
    whiteboard::WbBoard all(session_.epoch);
    for (auto& one : people_) all.merge(*one.person->state().board);
    const QString board = std::exchange(session_, {}).boardUuid;
    tellSession();
    for (auto& one : people_) {
      pass(kit::Duration(pick(4'000'000)));
      if (one.isAway) comeBack(one);
    }
    for (int i = 0; i < 240; ++i) pass(500ms);
    const auto saved = boards_->marks(board);
    for (const auto& mark : all.ops()) EXPECT_TRUE(saved.contains(mark)) << mark.id.toStdString();
  }

  void expectEqualBoards() {
    const auto expected = people_.front().person->drawing();
    for (auto& one : people_)
      EXPECT_TRUE(one.person->drawing() == expected)
          << one.person->name.toStdString() << " has " << one.person->drawing().size()
          << " marks and not " << expected.size();
    EXPECT_EQ(saved(), expected) << "at the service";
  }
  qsizetype marks() { return people_.front().person->drawing().size(); }

 private:
  static constexpr int leaders = 2;
  struct Member {
    std::unique_ptr<Person> person;
    bool isAway = false;
  };
  struct Flying {
    QString from;
    Person::Packet packet;
  };

  QList<whiteboard::WbOp> saved() const { return boards_->marks(session_.boardUuid); }
  int pick(std::size_t below) { return static_cast<int>(random_() % below); }

  void tellSession() {
    isTold_ = true;
    for (auto& one : people_)
      if (!one.isAway) one.person->tell(session_);
  }
  void pass(kit::Duration time) {
    for (auto& one : people_) one.person->pass(time);
    for (auto& one : people_) one.person->finish();
  }

  void meetOthers(Member& one) {
    for (auto& other : people_)
      if (&one != &other) one.person->meet(other.person->name, &other - people_.data() < leaders);
  }

  // What somebody who is cut off asks of the service arrives there when he is back.
  void leave(Member& one) {
    one.isAway = true;
    one.person->service->gate.emplace();
    one.person->client->room->loseConnection();
  }
  // Whoever comes back asks for the session, and everybody hears the answer. After a long absence
  // the program has given up the room, and joins again.
  void comeBack(Member& one) {
    one.isAway = false;
    std::exchange(one.person->service->gate, std::nullopt)->complete();
    const auto& values = one.person->container;
    if (values.read(roomNotifierProvider).isLive()) {
      one.person->client->room->regainConnection();
    } else {
      values.holder(roomNotifierProvider)->reconnectToLastMeeting().detach();
      one.person->finish();
      meetOthers(one);
    }
    tellSession();
  }

  // Some packets are doubled, all are mixed up, and those from or to somebody away are lost.
  void carry() {
    if (!isTold_ && pick(3) == 0) tellSession();
    std::vector<Flying> flying;
    for (auto& one : people_)
      for (const auto& packet : one.person->sent())
        for (int copies = one.isAway ? 0 : 1 + (pick(10) == 0); copies > 0; --copies)
          flying.push_back({one.person->name, packet});
    for (auto& one : people_) {
      std::ranges::shuffle(flying, random_);
      for (const auto& [from, packet] : flying)
        if (!one.isAway && from != one.person->name) one.person->hear(from, packet);
    }
  }

  std::mt19937 random_;
  std::shared_ptr<SavedBoards> boards_ = std::make_shared<SavedBoards>();
  std::vector<Member> people_;
  WhiteboardSession session_;
  bool isTold_ = false;  // as it is now
};

TEST(WhiteboardOutage, TakesNothingFromTheOthersBoards) {
  Company company(1, 2);
  company.drawWithout(1);
  EXPECT_EQ(company.marks(), 40);
  company.expectEqualBoards();
}

TEST(WhiteboardDoor, NobodyDrawsWhoWaitsToBeLetIn) {
  const auto boards = std::make_shared<SavedBoards>();
  const WhiteboardSession open{.boardUuid = u"b1"_s, .state = u"open"_s};
  Person ann(u"ann"_s, true, boards), bob(u"bob"_s, false, boards);
  for (auto* one : {&ann, &bob}) one->board->onSession(open);
  bob.draw({0.2, 0.2});
  bob.finish();
  const auto sent = bob.sent();
  ann.client->room->join({.identity = u"eve"_s, .metadata = uR"({"waitingRoom": true})"_s});
  ann.meet(u"bob"_s, false);
  for (const QString& from : {u"eve"_s, u"bob"_s}) {
    for (const auto& packet : sent) ann.hear(from, packet);
    EXPECT_EQ(ann.drawing().isEmpty(), from == u"eve") << from.toStdString();
  }
}

// She erases two strokes too many, one of them his, and draws on before she sees it. Each step is
// undone by itself, for both, and none takes his away.
TEST(WhiteboardEraser, UndoBringsBackWhatItTook) {
  const auto boards = std::make_shared<SavedBoards>();
  Person ann(u"ann"_s, true, boards), ben(u"ben"_s, false, boards);
  ann.meet(u"ben"_s, false), ben.meet(u"ann"_s, true);
  ben.passTime(1min);  // his clock is ahead
  for (auto* one : {&ann, &ben}) one->tell({.boardUuid = u"b1"_s, .state = u"open"_s});
  const auto carry = [&] {
    for (const auto& packet : ann.sent()) ben.hear(u"ann"_s, packet);
    for (const auto& packet : ben.sent()) ann.hear(u"ben"_s, packet);
    for (auto* one : {&ann, &ben}) one->passTime(10ms);
  };
  for (const double at : {0.1, 0.3, 0.5}) (at == 0.3 ? ben : ann).draw({at, 0.5}), carry();
  ann.board->setTool(WbTool::eraser);
  for (const double at : {0.3, 0.1}) ann.board->beginStroke({at, 0.5}), carry();
  ann.board->setTool(WbTool::pen);
  ann.draw({0.7, 0.5});

  const std::vector<std::vector<double>> steps{{0.5, 0.7},      {0.5},      {0.1, 0.5},
                                               {0.1, 0.3, 0.5}, {0.1, 0.3}, {0.3}};
  for (const auto& expected : steps) {
    carry();
    std::vector<double> places;
    for (const auto& op : ben.drawing())
      places.push_back(op.as<whiteboard::WbStroke>()->points.first().x());
    EXPECT_EQ(places, expected);
    EXPECT_EQ(ann.drawing(), ben.drawing());
    EXPECT_EQ(ann.state().canUndo, expected != steps.back());
    ann.board->undo();
  }

  ben.draw({0.1, 0.5}), carry();
  ann.board->setTool(WbTool::eraser);
  ann.board->beginStroke({0.3, 0.5});
  EXPECT_TRUE(ann.state().canUndo);
  ann.tell({.boardUuid = u"b1"_s, .state = u"open"_s, .epoch = 1});
  EXPECT_FALSE(ann.state().canUndo) << "the board was cleared";
}

struct Crowd {
  int people;
  int acts;
};
class WhiteboardTogether : public testing::TestWithParam<Crowd> {
 protected:
  static unsigned seed() {
    const auto given = qEnvironmentVariableIntValue("PALVORA_SEED");
    const unsigned seed = given ? static_cast<unsigned>(given) : std::random_device()() >> 1;
    std::cout << "PALVORA_SEED=" << seed << std::endl;
    return seed;
  }
};

TEST_P(WhiteboardTogether, AllBoardsAreEqualAtTheEnd) {
  Company company(seed(), GetParam().people);
  // A board that was cleared last says little.
  for (int i = 0; i < GetParam().acts || company.marks() == 0; ++i) company.act();
  company.end();
  company.expectEqualBoards();
}

TEST_P(WhiteboardTogether, NothingIsMissingFromAClosedBoard) {
  Company company(seed(), GetParam().people);
  for (int i = 0; i < GetParam().acts; ++i) company.act();
  company.close();
}

INSTANTIATE_TEST_SUITE_P(Crowds, WhiteboardTogether,
                         testing::Values(Crowd{4, 250}, Crowd{20, 100}));

}  // namespace
}  // namespace whiteboard_test
