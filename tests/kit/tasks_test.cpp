#include "kit/tasks.h"
#include "kit/redact.h"
#include "testing/testing.h"

using namespace kit;
using namespace std::chrono_literals;
using namespace testing_kit;

namespace {

TEST(Tasks, AFailureReachesItsCallerOrTheLog) {
  const auto fails = []() -> Task<int> {
    co_await nextTurn();
    throw std::runtime_error("out of paper");
  };
  EXPECT_THROW(await(fails()), std::runtime_error);
  LogLines log;
  fails().detach();
  spawn([](auto start) -> Task<> { co_await start(); }(fails), QStringLiteral("[print] page"));
  deliverEvents();
  EXPECT_TRUE(log.contain(QStringLiteral("out of paper")));
  EXPECT_TRUE(log.contain(QStringLiteral("[print] page failed: out of paper")));
}

TEST(Tasks, SingleFlightRunsOnceForAllWhoAskMeanwhile) {
  SingleFlight<int> flight;
  int started = 0;
  Completer<int> answer;
  const auto start = [&]() {
    return [](int* started, Completer<int> answer) -> Task<int> {
      ++*started;
      co_return co_await answer;
    }(&started, answer);
  };
  auto first = flight.run(start);
  auto second = flight.run(start);
  answer.complete(7);
  EXPECT_EQ(await(std::move(first)) + await(std::move(second)), 14);
  EXPECT_EQ(started, 1);
  EXPECT_EQ(await(flight.run(start)), 7);
  EXPECT_EQ(started, 2);
}

TEST(Tasks, ASerialQueueGoesOnAfterAFailure) {
  SerialQueue queue;
  std::vector<int> order;
  Completer<> gate;
  auto first = queue.run([&] {
    return [](auto* order, Completer<> gate) -> Task<> {
      co_await gate;
      order->push_back(1);
      throw std::runtime_error("first");
    }(&order, gate);
  });
  auto second = queue.run([&] {
    return [](auto* order) -> Task<int> {
      order->push_back(2);
      co_return 5;
    }(&order);
  });
  EXPECT_TRUE(order.empty());
  gate.complete();
  EXPECT_THROW(await(std::move(first)), std::runtime_error);
  EXPECT_EQ(await(std::move(second)), 5);
  EXPECT_EQ(order, (std::vector{1, 2}));
}

TEST(Tasks, ATimeLimitStopsTheWaitingNotTheWork) {
  ManualClock clock;
  bool finished = false;
  auto limited = withTimeout(clock, 5s, [](Clock* clock, bool* finished) -> Task<> {
    co_await sleep(*clock, 8s);
    *finished = true;
  }(&clock, &finished));
  clock.advance(5s);
  EXPECT_THROW(await(std::move(limited)), TimedOut);
  clock.advance(3s);
  EXPECT_TRUE(finished);
}

// Compilers have destroyed parts of such expressions twice, or run a side that was not to run.
TEST(Tasks, WhatACoAwaitExpressionMakesIsDestroyedOnce) {
  static int alive = 0;
  struct Part {
    Part() { ++alive; }
    Part(const Part&) { ++alive; }
    ~Part() { --alive; }
  };
  struct Options {
    Part first, second;
  };
  const auto take = [](Options, std::function<void()> call) -> Task<bool> {
    co_await nextTurn();
    call();
    co_return true;
  };
  const auto all = [](auto take, bool yes) -> Task<int> {
    int calls = 0;
    const Part part;
    co_await take({.first = {}, .second = {}}, [&calls, part] { ++calls; });
    co_await take(yes ? Options{} : Options{part, part}, [&] { ++calls; });
    if (!yes && co_await take({}, [&] { ++calls; })) ++calls;
    co_return calls;
  };
  for (const auto& [yes, calls] : {std::pair(true, 2), std::pair(false, 4)}) {
    EXPECT_EQ(await(all(take, yes)), calls);
    EXPECT_EQ(alive, 0);
  }
}

TEST(Timers, MayBeCancelledFromInsideTheirOwnCall) {
  SystemClock clock;
  int calls = 0;
  Timer timer;
  timer = clock.every(1ms, [&] {
    if (++calls == 2) timer.cancel();
  });
  EXPECT_TRUE(waitUntil([&] { return calls == 2; }));
  deliverEvents();
  EXPECT_EQ(calls, 2);
}

TEST(Redaction, TakesSecretsOutOfTextsAndJson) {
  const std::pair<QString, QString> cases[] = {
      {QStringLiteral("login failed: password=hunter2, try again"),
       QStringLiteral("login failed: password: ***, try again")},
      {QStringLiteral("bad accessToken: abc.def"), QStringLiteral("bad accessToken: ***")},
      {QStringLiteral("nothing to hide"), QStringLiteral("nothing to hide")},
  };
  for (const auto& [text, redacted] : cases) EXPECT_EQ(redactSecrets(text), redacted);
  EXPECT_EQ(toJsonText(
                redactSecrets(*parseJson(QStringLiteral(R"({"a":[{"refreshToken":"x","n":1}]})")))),
            QStringLiteral(R"({"a":[{"refreshToken":"<redacted>","n":1}]})"));
}

}  // namespace
