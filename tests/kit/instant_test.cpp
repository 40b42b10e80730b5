#include "kit/instant.h"
#include "testing/testing.h"

using kit::Instant;

namespace {

TEST(Instant, ReadsIsoTexts) {
  const struct {
    const char16_t* text;
    std::optional<Instant> expected;
  } cases[] = {
      {u"2025-03-01T09:30:00.000Z", Instant::utc(2025, 3, 1, 9, 30)},
      {u"2025-03-01 09:30+06:00", Instant::utc(2025, 3, 1, 3, 30)},
      {u"2025-03-01T09:30:00-0500", Instant::utc(2025, 3, 1, 14, 30)},
      {u"20250301T093000Z", Instant::utc(2025, 3, 1, 9, 30)},
      {u"2025-03-01T09:30:00", Instant::local(2025, 3, 1, 9, 30)},
      {u"2025-03-01", Instant::local(2025, 3, 1)},
      {u"2025-03-01Z", std::nullopt},
      {u"2025-03-01T09:30:00zZ", std::nullopt},
      {u"2025-03-01T09:30:00.Z", std::nullopt},
      {u"tomorrow", std::nullopt},
      {u"", std::nullopt},
  };
  for (const auto& [text, expected] : cases)
    EXPECT_EQ(Instant::parse(text), expected) << QString::fromUtf16(text).toStdString();
}

TEST(Instant, AnyNumberOfMillisecondsIsATimeToReckonWith) {
  constexpr auto most = std::numeric_limits<std::int64_t>::max();
  EXPECT_EQ(Instant::utcMillis(most).toDateTime().date().year(), 9999);
  EXPECT_LT(Instant::utcMillis(-most) - Instant::utcMillis(most), kit::Duration(0));
}

TEST(Instant, KeepsMicrosecondsAndWritesThem) {
  const auto precise = Instant::parse(u"1969-12-31T23:59:59.999001Z");
  ASSERT_TRUE(precise);
  EXPECT_EQ(precise->micros(), -999);
  EXPECT_EQ(precise->toIso8601(), u"1969-12-31T23:59:59.999001Z");
  EXPECT_EQ(Instant::utc(2025, 3, 1, 9, 30).toIso8601(), u"2025-03-01T09:30:00.000Z");
  EXPECT_EQ(Instant::utc(2025, 14, 31), Instant::utc(2026, 3, 3)) << "fields carry over";
}

}  // namespace
