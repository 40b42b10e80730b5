#include "kit/latest.h"

#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace kit {
namespace {

TEST(SenderLimit, EachHasHisOwnAndAllTogetherHaveOne) {
  SenderLimit limit({.burst = 3, .perSecond = 1}, {.burst = 5, .perSecond = 10});
  const auto taken = [&](const QString& sender, Duration now) {
    int count = 0;
    while (limit.take(sender, now)) ++count;
    return count;
  };
  EXPECT_EQ(taken(u"ann"_s, 1h), 3);
  EXPECT_EQ(taken(u"bob"_s, 1h), 2) << "what was refused to ann took nothing from him";
  EXPECT_EQ(taken(u"ann"_s, 1h + 2s), 2);
  EXPECT_EQ(taken(u"ann"_s, 2h), 3) << "patience does not add up";
}

TEST(Latest, OfAFloodTheLastOneAlwaysArrives) {
  const auto clock = std::make_shared<ManualClock>();
  QList<int> passed;
  Latest<int> latest(clock, {.burst = 2, .perSecond = 1}, {.burst = 9, .perSecond = 9},
                     [&](int message) { passed += message; });
  for (int i = 1; i <= 1500; ++i) latest.take(u"ann"_s, i);
  latest.take(u"bob"_s, 7);
  EXPECT_EQ(passed, QList<int>({1, 2, 7}));
  clock->advance(1s);
  EXPECT_EQ(passed, QList<int>({1, 2, 7, 1500}));
  latest.take(u"ann"_s, 0);
  EXPECT_EQ(passed.last(), 0);
}

}  // namespace
}  // namespace kit
