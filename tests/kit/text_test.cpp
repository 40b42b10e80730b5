#include "kit/text.h"

#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace kit {
namespace {

TEST(Text, IsCutBetweenCharacters) {
  EXPECT_EQ(shortened(u"fifteen letters"_s, 15), u"fifteen letters"_s);
  EXPECT_EQ(shortened(u"fourteen letter s"_s, 16), u"fourteen letter…"_s);
  EXPECT_EQ(shortened(u"👨‍👩‍👧👨‍👩‍👧"_s, 1), u"👨‍👩‍👧…"_s);
}

TEST(Text, DigitsOfOtherLanguagesAreNumbers) {
  EXPECT_EQ(usualDigits(u"٤٨٢ ۴۸۲ ४८২ ৪৮২ 482 m² 𝟒"_s), u"482 482 482 482 482 m² 𝟒"_s);
}

TEST(Text, WhatOthersWriteStaysInItsLine) {
  const std::pair<QString, QString> cases[] = {
      {u" Ada \n King\t"_s, u"Ada King"_s},
      {u"annual\u202Efdp.exe"_s, u"annualfdp.exe"_s},
      {u"\u2067\u200Fa\u2069\x07"_s, u"a"_s},
      // Composed texts keep their parts apart, and nothing reaches beyond the end.
      {u"\u2068محمد\u2069 (2)"_s, u"\u2068محمد\u2069 (2)"_s},
      {u"\u2068a\u2068b"_s, u"\u2068a\u2068b\u2069\u2069"_s},
      {u"👨‍👩‍👧"_s, u"👨‍👩‍👧"_s}};
  for (const auto& [written, shown] : cases) EXPECT_EQ(plainLine(written), shown);
  EXPECT_EQ(plainLine(QString(1000000, u'x'), 5), u"xxxxx…"_s);
}

TEST(Text, DurationsAreAsLongAsTheyMustBe) {
  struct Case {
    std::chrono::seconds duration;
    QString brief, even, full;
  };
  const Case cases[] = {{0s, u"0:00"_s, u"00:00"_s, u"00:00:00"_s},
                        {65s, u"1:05"_s, u"01:05"_s, u"00:01:05"_s},
                        {10min, u"10:00"_s, u"10:00"_s, u"00:10:00"_s},
                        {3725s, u"1:02:05"_s, u"1:02:05"_s, u"01:02:05"_s},
                        {100h + 1s, u"100:00:01"_s, u"100:00:01"_s, u"100:00:01"_s}};
  for (const auto& [duration, brief, even, full] : cases) {
    EXPECT_EQ(durationText(duration), brief);
    EXPECT_EQ(durationText(duration, u"00:00"), even);
    EXPECT_EQ(durationText(duration, u"00:00:00"), full);
  }
}

}  // namespace
}  // namespace kit
