#include "testing/testing.h"
#include "ui/pickers/date_range_model.h"

using ui::DateRange;
using ui::DateRangeModel;
namespace Preset = ui::AppDatePreset;

namespace {

QDate day(const char* text) { return QDate::fromString(QString::fromLatin1(text), Qt::ISODate); }

}  // namespace

TEST(Dates, PresetsAreWholeCalendarDays) {
  const struct {
    Preset::Value preset;
    const char *today, *start, *end;
  } cases[] = {{Preset::Yesterday, "2025-01-01", "2024-12-31", "2024-12-31"},
               {Preset::Last7, "2025-06-30", "2025-06-24", "2025-06-30"},
               {Preset::Last30, "2025-06-30", "2025-06-01", "2025-06-30"},
               // Both contain a day of 23 or 25 hours in much of the world.
               {Preset::Last7, "2025-04-02", "2025-03-27", "2025-04-02"},
               {Preset::Next30, "2025-10-20", "2025-10-20", "2025-11-18"},
               {Preset::ThisMonth, "2025-06-30", "2025-06-01", "2025-06-30"},
               {Preset::LastMonth, "2025-01-01", "2024-12-01", "2024-12-31"},
               {Preset::Next7, "2025-06-30", "2025-06-30", "2025-07-06"}};
  for (const auto& c : cases) {
    EXPECT_EQ(ui::resolveRange(c.preset, day(c.today)), (DateRange{day(c.start), day(c.end)}))
        << c.preset << " on " << c.today;
  }
  EXPECT_FALSE(ui::resolveRange(Preset::AllTime, day("2025-01-01")));
}

TEST(Dates, TwoTapsMakeARange) {
  DateRangeModel model;
  model.begin({}, {}, {}, day("2025-06-15"));
  model.tapDay(10);
  model.tapDay(5);  // an earlier day starts anew
  EXPECT_FALSE(model.canApply());
  model.tapDay(12);
  EXPECT_EQ(model.range(), (DateRange{day("2025-06-05"), day("2025-06-12")}));
  model.tapDay(20);
  model.tapDay(20);
  EXPECT_EQ(model.range(), (DateRange{day("2025-06-20"), day("2025-06-20")}));
  EXPECT_TRUE(model.canApply());
}

TEST(Dates, AllTimeHasNoDays) {
  DateRangeModel model;
  model.begin({day("2025-03-01"), day("2025-03-02")}, {}, {}, day("2025-06-15"));
  model.applyPreset(Preset::AllTime);
  EXPECT_EQ(model.startText(), "—");
  EXPECT_TRUE(model.canApply());
  EXPECT_EQ(model.range(), DateRange{});
  EXPECT_EQ(model.monthText(), "March 2025");
}

TEST(Dates, StaysWithinWhatMayBeChosen) {
  DateRangeModel model;
  model.begin({}, day("2025-05-10"), day("2025-06-15"), day("2025-06-15"));
  EXPECT_FALSE(model.canGoForward());
  model.tapDay(16);
  EXPECT_EQ(model.startText(), "—");
  model.moveMonth(-1);
  EXPECT_FALSE(model.canGoBack());
  model.moveCursor(0, -3);
  model.tapCursor();
  EXPECT_EQ(model.startText(), "10 May 2025");
}

TEST(Dates, LaysTheMonthOutFromSunday) {
  const struct {
    const char* today;
    int blanks, cells;
  } cases[] = {{"2025-06-15", 0, 35}, {"2025-03-15", 6, 42}, {"2026-02-15", 0, 28}};
  for (const auto& c : cases) {
    DateRangeModel model;
    model.begin({}, {}, {}, day(c.today));
    const auto cells = model.cells();
    ASSERT_EQ(cells.size(), c.cells) << c.today;
    EXPECT_EQ(cells[c.blanks].day, 1) << c.today;
  }
}
