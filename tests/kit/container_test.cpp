#include "kit/clock.h"
#include "kit/state/async_provider.h"
#include "kit/state/basics.h"
#include "kit/state/notifier.h"
#include "kit/state/today.h"
#include "testing/testing.h"

using namespace kit;
using namespace testing_kit;

namespace {

const Cell<int> price{"price", 2};
const Cell<int> count{"count", 3, Keep::always};
int totalsBuilt = 0;
const Provider<int> total{"total", [](Ref ref) {
                            ++totalsBuilt;
                            return ref.watch(price) * ref.watch(count);
                          }};
const Provider<bool> isDear{"isDear", [](Ref ref) { return ref.watch(total) > 100; }};

TEST(Container, BuildsLazilyAndAgainOnlyWhenSomethingWatchedHasChanged) {
  Container container;
  totalsBuilt = 0;
  EXPECT_EQ(container.read(total), 6);
  container.set(price, 2);
  EXPECT_EQ(container.read(total), 6);
  EXPECT_EQ(totalsBuilt, 1);
  container.set(price, 5);
  container.set(count, 4);
  EXPECT_EQ(totalsBuilt, 1);
  EXPECT_EQ(container.read(total), 20);
  EXPECT_EQ(totalsBuilt, 2);
}

TEST(Container, ListenersHearChangesOfDerivedValuesOnly) {
  Container container;
  std::vector<bool> heard;
  const auto listening =
      container.subscribe(isDear, [&](const bool*, const bool& now) { heard.push_back(now); });
  container.set(price, 10);
  EXPECT_TRUE(heard.empty());
  container.set(price, 50);
  container.set(price, 60);
  EXPECT_EQ(heard, std::vector{true});
}

TEST(Container, AWriteInsideAListenerReachesEveryListenerInOrder) {
  Container container;
  std::vector<std::pair<int, int>> second;
  const auto a = container.subscribe(count, [&](const int*, const int& now) {
    if (now == 10) container.set(count, 11);
  });
  const auto b = container.subscribe(
      count, [&](const int* before, const int& now) { second.emplace_back(*before, now); });
  container.set(count, 10);
  EXPECT_EQ(second, (std::vector<std::pair<int, int>>{{3, 10}, {10, 11}}));
}

TEST(Container, ListeningAtOnceHasNoPreviousValueAndEndsWithItsSubscription) {
  Container container;
  std::vector<std::string> heard;
  {
    const auto listening = container.subscribe(
        count,
        [&](const int* before, const int& now) {
          heard.push_back((before ? std::to_string(*before) : "-") + ">" + std::to_string(now));
        },
        Fire::atOnceToo);
    container.set(count, 4);
  }
  container.set(count, 5);
  EXPECT_EQ(heard, (std::vector<std::string>{"->3", "3>4"}));
}

TEST(Today, BecomesTheNextDayAfterMidnightAndAfterALongSleep) {
  const auto clock = std::make_shared<ManualClock>(Instant::local(2026, 1, 5, 23, 59));
  const Container container(
      {overrideWith(clockProvider, [&](Ref) -> std::shared_ptr<Clock> { return clock; })});
  QList<int> days;
  const auto following = container.subscribe(
      todayProvider, [&](const Today*, const Today& today) { days += today.day.day(); });
  clock->advance(std::chrono::seconds(50));
  EXPECT_EQ(days, QList<int>());
  clock->advance(std::chrono::seconds(20));
  clock->sleep(std::chrono::hours(48));
  clock->advance(std::chrono::seconds(10));
  EXPECT_EQ(days, (QList{6, 8}));
}

TEST(Today, TheProgramsOwnDayBeginsInTheFirstHours) {
  struct Middle : Random {
    QByteArray bytes(qsizetype count) override { return QByteArray(count, '\x80'); }
  };
  const auto clock = std::make_shared<ManualClock>(Instant::local(2026, 1, 5, 23, 59));
  const Container container(
      {overrideWith(clockProvider, [&](Ref) -> std::shared_ptr<Clock> { return clock; }),
       overrideWith(randomProvider,
                    [](Ref) -> std::shared_ptr<Random> { return std::make_shared<Middle>(); })});
  QList<int> days;
  const auto following = container.subscribe(
      ownDayProvider, [&](const QDate*, const QDate& day) { days += day.day(); });
  clock->advance(std::chrono::hours(2));
  EXPECT_EQ(days, QList<int>());
  clock->advance(std::chrono::hours(24));
  EXPECT_EQ(days, QList{6});
}

class Counter : public Notifier<int> {
 public:
  explicit Counter(QString name) : name(std::move(name)) {}
  void add(int by) { setState(state() + by); }
  Task<> addLater(Clock& clock) {
    const auto kept = self();
    co_await sleep(clock, std::chrono::seconds(1));
    if (!alive()) co_return;
    add(100);
  }
  static inline int disposed = 0;

 protected:
  int build() override {
    ref().onDispose([] { ++disposed; });
    return static_cast<int>(name.size());
  }

 private:
  QString name;
};
const Family<NotifierProvider<Counter>, QString> counter{"counter", Keep::whileUsed};

TEST(Container, AFamilyMemberLivesWhileItIsUsedAndItsMemoryAsLongAsItsCoroutines) {
  ManualClock clock;
  Container container;
  Counter::disposed = 0;
  {
    const auto used = container.keep(counter(QStringLiteral("abc")));
    container.holder(counter(QStringLiteral("abc")))->add(1);
    container.holder(counter(QStringLiteral("other")))->add(1);
    deliverEvents();
    EXPECT_EQ(Counter::disposed, 1);
    EXPECT_EQ(container.read(counter(QStringLiteral("abc"))), 4);
    container.holder(counter(QStringLiteral("abc")))->addLater(clock).detach();
  }
  deliverEvents();
  EXPECT_EQ(Counter::disposed, 2);
  EXPECT_EQ(container.read(counter(QStringLiteral("abc"))), 3);
  clock.advance(std::chrono::seconds(1));
  EXPECT_EQ(container.read(counter(QStringLiteral("abc"))), 3);
}

// A service that may use the container for as long as it lives.
struct Service {
  Service(Ref ref, int& ended) : ref(std::move(ref)), ended(ended) {}
  ~Service() { ++ended; }
  Ref ref;
  int& ended;
};

TEST(Container, WhatKeepsItsOwnRefEndsWithItsLastUserOrTheContainer) {
  int ended = 0;
  const auto make = [&](Ref ref) { return std::make_shared<Service>(std::move(ref), ended); };
  const Provider<std::shared_ptr<Service>> brief{"brief", make, Keep::whileUsed};
  const Provider<std::shared_ptr<Service>> lasting{"lasting", make};
  {
    Container container;
    container.read(lasting);
    container.read(brief);
    deliverEvents();
    EXPECT_EQ(ended, 1);
  }
  EXPECT_EQ(ended, 2);
}

const Cell<QString> plan{"plan", QStringLiteral("basic")};
Completer<int> limitArrives;
const AsyncProvider<int> limit{"limit", [](Ref ref) -> Task<int> {
                                 const auto name = ref.watch(plan);
                                 if (name == u"broken") throw std::runtime_error("no such plan");
                                 if (name == u"slow") co_return co_await limitArrives;
                                 co_return static_cast<int>(name.size());
                               }};

TEST(AsyncProvider, KeepsOldDataWhileLoadingAnewAndAfterAFailure) {
  limitArrives = {};
  Container container;
  const auto listening = container.subscribe(limit, [](auto, const auto&) {});
  EXPECT_EQ(container.read(limit).data(), 5);
  container.set(plan, QStringLiteral("slow"));
  EXPECT_TRUE(container.read(limit).isLoading());
  EXPECT_EQ(container.read(limit).data(), 5);
  auto waiting = future(container, limit);
  container.set(plan, QStringLiteral("broken"));
  EXPECT_EQ(container.read(limit).errorText(), u"no such plan");
  EXPECT_EQ(container.read(limit).data(), 5);
  EXPECT_THROW(await(std::move(waiting)), std::runtime_error);
  limitArrives.complete(77);
  EXPECT_EQ(container.read(limit).data(), 5) << "an overtaken load must not be published";
}

const Cell<int> filter{"filter", 1};
const NotifierProvider<Counter> visits{NotifierProvider<Counter>::define<>(
    "visits", [](Ref) { return std::make_shared<Counter>(QStringLiteral("ab")); },
    NotifierProvider<Counter>::usualKeep)};
Completer<int> balanceArrives;
const AsyncProvider<int> balance{
    "balance", [](Ref) -> Task<int> { co_return co_await balanceArrives; }, Keep::session};

TEST(Container, NothingOfASessionReachesTheNextOne) {
  ManualClock clock;
  Container container;
  balanceArrives = {};
  std::vector<int> heard;
  const auto listening =
      container.subscribe(filter, [&](const int*, const int& now) { heard.push_back(now); });
  container.set(filter, 7);
  container.set(count, 9);
  container.holder(visits)->add(5);
  container.holder(visits)->addLater(clock).detach();
  auto asked = future(container, balance);
  const auto late = std::exchange(balanceArrives, {});

  container.endSession();
  container.set(count, 10);
  EXPECT_EQ(heard, (std::vector{7, 1}));
  EXPECT_EQ(container.read(count), 10) << "what belongs to the run stays";
  EXPECT_EQ(container.read(visits), 2);
  clock.advance(std::chrono::seconds(1));
  EXPECT_EQ(container.read(visits), 2) << "a holder of the old session wrote into the new one";
  late.complete(1000);
  EXPECT_EQ(await(std::move(asked)), 1000) << "who asked in the old session gets its answer";
  EXPECT_TRUE(container.read(balance).isLoading());
  EXPECT_FALSE(container.read(balance).hasData());
  balanceArrives.complete(3);
  EXPECT_EQ(container.read(balance).data(), 3);
}

TEST(Container, OverridesReplaceWhatAProviderMakes) {
  Container container({overrideWith(total, [](Ref) { return 1000; }), overrideWith(count, 9)});
  EXPECT_TRUE(container.read(isDear));
  EXPECT_EQ(container.read(count), 9);
}

}  // namespace
