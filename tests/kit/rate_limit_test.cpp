#include "kit/rate_limit.h"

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

}  // namespace
}  // namespace kit
