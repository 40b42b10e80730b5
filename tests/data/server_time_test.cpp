#include "core/utils/server_time.h"
#include "testing/testing.h"

using namespace std::chrono_literals;
using namespace Qt::StringLiterals;
using kit::Instant;

namespace {

TEST(ServerTime, ReadsTimeStampsAsUtcUnlessTheySayOtherwise) {
  const struct {
    const char* text;
    std::optional<Instant> expected;
  } cases[] = {
      {"2024-05-01T10:00:00", Instant::utc(2024, 5, 1, 10)},
      {"2024-05-01 10:00", Instant::utc(2024, 5, 1, 10)},
      {"2024-05-01T10:00:00Z", Instant::utc(2024, 5, 1, 10)},
      {"2024-05-01T10:00:00+02:00", Instant::utc(2024, 5, 1, 8)},
      {"2024-05-01T10:00:00-0500", Instant::utc(2024, 5, 1, 15)},
      {"2024-05-01T10:00:00.123456", Instant::utc(2024, 5, 1, 10) + 123456us},
      {"2024-05-01", std::nullopt},
      {"2024-05-01T10:00:00z", std::nullopt},
      {"soon", std::nullopt},
      {"Z", std::nullopt},
      {"", std::nullopt},
  };
  for (const auto& [text, expected] : cases) {
    const auto read = core::parseServerTime(QString(text));
    EXPECT_EQ(read, expected) << text;
    EXPECT_FALSE(read && read->isUtc()) << text;
  }
  EXPECT_FALSE(core::parseServerTime(kit::Json(1714557600)));
}

TEST(ServerTime, FollowsTheServicesClock) {
  kit::ManualClock clock;
  core::updateServerClockOffset((clock.now() + 60s).millis(), clock);
  clock.advance(5s);
  EXPECT_EQ(core::serverNow(clock), clock.now() + 60s);
  core::updateServerClockOffset(0, clock);
  EXPECT_EQ(core::serverNow(clock), clock.now() + 60s) << "no time, no change";
  core::updateServerClockOffset((clock.now() - 10s).millis(), clock);
  EXPECT_EQ(core::serverNow(clock), clock.now() - 10s);
}

TEST(ServerTime, IsNotChangedByWhoeverSetsThisDevicesClock) {
  kit::ManualClock clock(kit::Instant::utc(2026, 1, 5, 9));
  const auto start = clock.now();
  core::updateServerClockOffset(start.millis(), clock);
  core::hearServerDate(u"Mon, 05 Jan 2026 08:59:58 GMT"_s, clock);
  clock.setForward(2h);
  clock.advance(1s);
  clock.sleep(1h);
  EXPECT_EQ(core::serverNow(clock), start + 1h + 1s);
  // Dates count when they move against each other.
  core::hearServerDate(u"Mon, 05 Jan 2026 09:59:59 GMT"_s, clock);
  core::hearServerDate(u"soon"_s, clock);
  EXPECT_EQ(core::serverNow(clock), start + 1h + 1s);
  core::hearServerDate(u"Mon, 05 Jan 2026 10:29:59 GMT"_s, clock);
  EXPECT_EQ(core::serverNow(clock), start + 1h + 1s + 30min);
  core::updateServerClockOffset(clock.steadyNow().millis(), clock);
}

}  // namespace
