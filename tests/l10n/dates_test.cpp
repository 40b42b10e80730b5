#include "l10n/dates.h"

#include <gtest/gtest.h>

#include "l10n/localization.h"
#include "l10n/sizes.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace l10n {
namespace {

class Dates : public testing::Test {
 protected:
  ~Dates() override { speak({}); }
  static void speak(const QString& language) {
    Localization::instance().setChosenLanguage(language);
  }
  const kit::Instant evening = kit::Instant::local(2026, 1, 9, 20, 5);
};

TEST_F(Dates, AreWrittenAsEachLanguageDoes) {
  const struct {
    QString language, day, time, writtenOut, clock, half, weekday;
  } cases[] = {
      {u"en"_s, u"Fri, Jan 9, 2026"_s, u"8:05 PM"_s, u"9 Jan 2026, 08:05 PM"_s, u"8:05"_s, u"PM"_s,
       u"F"_s},
      {u"es"_s, u"vie, 9 ene 2026"_s, u"20:05"_s, u"9 ene 2026, 20:05"_s, u"20:05"_s, u""_s,
       u"V"_s},
      {u"fr"_s, u"ven. 9 janv. 2026"_s, u"20:05"_s, u"9 janv. 2026, 20:05"_s, u"20:05"_s, u""_s,
       u"V"_s},
      {u"ru"_s, u"пт, 9 янв. 2026 г."_s, u"20:05"_s, u"9 янв. 2026 г., 20:05"_s, u"20:05"_s, u""_s,
       u"П"_s},
      {u"hi"_s, u"शुक्र, 9 जन॰ 2026"_s, u"8:05 pm"_s, u"9 जन॰ 2026, 8:05 pm"_s, u"8:05"_s, u"pm"_s,
       u"शु"_s},
      {u"bn"_s, u"শুক্র, 9 জানু, 2026"_s, u"8:05 PM"_s, u"9 জানু, 2026, 8:05 PM"_s, u"8:05"_s, u"PM"_s,
       u"শু"_s},
      {u"ar"_s, u"الجمعة، 9 يناير 2026"_s, u"8:05 م"_s, u"9 يناير 2026، 8:05 م"_s, u"8:05"_s,
       u"م"_s, u"ج"_s},
  };
  for (const auto& expected : cases) {
    SCOPED_TRACE(expected.language.toStdString());
    speak(expected.language);
    EXPECT_EQ(dateText(evening, u"yMMMEd"_s), expected.day);
    EXPECT_EQ(dateText(evening, u"jm"_s), expected.time);
    EXPECT_EQ(dayAndTimeText(evening, u"yMMMEd"_s), expected.day + u' ' + expected.time);
    EXPECT_EQ(dateText(evening, u"d MMM y, hh:mm a"_s), expected.writtenOut);
    EXPECT_EQ(dateText(evening, u"h:mm"_s), expected.clock);
    EXPECT_EQ(halfOfDayText(QTime(20, 5)), expected.half);
    EXPECT_EQ(dateText(QDate(2026, 1, 9), u"EEEEE"_s), expected.weekday);
  }
}

// Languages with 24 hours and a clock that has just left summer time show what it read.
TEST_F(Dates, AWeekBeginsAsTheLanguageHasIt) {
  const std::pair<QString, Qt::DayOfWeek> cases[] = {
      {u"en"_s, Qt::Sunday}, {u"ru"_s, Qt::Monday}, {u"ar"_s, Qt::Saturday}};
  for (const auto& [language, first] : cases) {
    speak(language);
    EXPECT_EQ(firstDayOfWeek(), first) << language.toStdString();
  }
}

TEST_F(Dates, SizesHaveTheUnitsOfTheLanguage) {
  const std::pair<QString, QString> cases[] = {
      {u"en"_s, u"1.5 KB"_s}, {u"ru"_s, u"1.5 КБ"_s}, {u"fr"_s, u"1.5 Ko"_s}};
  for (const auto& [language, text] : cases) {
    speak(language);
    EXPECT_EQ(sizeText(u"1.5 KB"_s), text);
  }
}

TEST_F(Dates, ShowWhatTheClockReads) {
  speak(u"en"_s);
  EXPECT_EQ(dateText(QDateTime(QDate(2026, 3, 29), QTime(2, 30), Qt::UTC), u"MMMdjm"_s),
            u"Mar 29, 2:30 AM"_s);
  EXPECT_EQ(dateText(QDate(1960, 2, 29), u"yMMMMd"_s), u"February 29, 1960"_s);
  EXPECT_EQ(dateText(QDate(), u"yMMMMd"_s), QString());
}

TEST_F(Dates, DurationsLeaveOutWhatIsZero) {
  speak(u"en"_s);
  const struct {
    std::chrono::minutes duration;
    QString words, brief;
  } cases[] = {{0min, u"0 minutes"_s, u"0 min"_s},    {1min, u"1 minute"_s, u"1 min"_s},
               {45min, u"45 minutes"_s, u"45 min"_s}, {60min, u"1 hour"_s, u"1h"_s},
               {90min, u"1h 30m"_s, u"1h 30m"_s},     {120min, u"2 hours"_s, u"2h"_s},
               {1501min, u"25h 1m"_s, u"25h 1m"_s},   {-5min, u"0 minutes"_s, u"0 min"_s}};
  for (const auto& expected : cases) {
    EXPECT_EQ(durationInWords(expected.duration), expected.words);
    EXPECT_EQ(durationInShort(expected.duration), expected.brief);
  }
  const struct {
    QString language;
    std::chrono::minutes duration;
    QString words;
  } others[] = {{u"fr"_s, 120min, u"2 heures"_s},
                {u"ar"_s, 2min, u"دقيقتان"_s},
                {u"ar"_s, 7min, u"7 دقائق"_s},
                {u"ar"_s, 20min, u"20 دقيقة"_s},
                {u"ar"_s, 660min, u"11 ساعة"_s}};
  for (const auto& [language, duration, words] : others) {
    speak(language);
    EXPECT_EQ(durationInWords(duration), words);
  }
  EXPECT_EQ(listed({u"اليوم"_s, u"20"_s}), u"اليوم، 20"_s);
}

}  // namespace
}  // namespace l10n
