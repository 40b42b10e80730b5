#include "ui/pickers/choices.h"
#include "ui/pickers/clock_choices.h"
#include "ui/pickers/duration_choice.h"
#include "ui/widgets/heard.h"
#include "ui/widgets/widgets_window.h"

using namespace Qt::StringLiterals;

namespace {

class Pickers : public Widgets {
 protected:
  Pickers() { imports = "import Palvora.Pickers\n"; }
  void type(const QByteArray& text) {
    for (const char c : text) QTest::keyClick(window, c);
  }
};

}  // namespace

TEST(TypedTimes, MeanWhatPeopleWrite) {
  struct Case {
    QString typed;
    QList<int> english, french;
  };
  const auto at = [](int hour, int minute = 0) { return hour * 60 + minute; };
  const Case cases[] = {
      {u"9"_s, {at(9), at(21)}, {at(9)}},
      {u"2"_s, {at(14), at(2)}, {at(2)}},
      {u"12"_s, {at(12), at(0)}, {at(12)}},
      {u"930"_s, {at(9, 30), at(21, 30)}, {at(9, 30)}},
      {u"93"_s, {at(9, 30), at(21, 30)}, {at(9, 30)}},
      {u"1430"_s, {at(14, 30)}, {at(14, 30)}},
      {u"0215"_s, {at(2, 15)}, {at(2, 15)}},
      {u"9.07 pm"_s, {at(21, 7)}, {at(21, 7)}},
      {u"12 a"_s, {at(0)}, {at(0)}},
      {u"12:30p"_s, {at(12, 30)}, {at(12, 30)}},
      {u"21h05"_s, {at(21, 5)}, {at(21, 5)}},
      {u"٩:٣٠"_s, {at(9, 30), at(21, 30)}, {at(9, 30)}},
      {u"24"_s, {at(0)}, {at(0)}},
      {u"9:75"_s, {}, {}},
      {u"25:00"_s, {}, {}},
      {u"1:2:3"_s, {}, {}},
      {u"99999999999"_s, {}, {}},
      {u"noon"_s, {}, {}},
  };
  auto& localization = l10n::Localization::instance();
  for (const auto& [typed, english, french] : cases) {
    localization.setChosenLanguage(u"en"_s);
    EXPECT_EQ(ui::timesMeantBy(typed), english) << typed.toStdString();
    localization.setChosenLanguage(u"fr"_s);
    EXPECT_EQ(ui::timesMeantBy(typed), french) << typed.toStdString();
  }
  localization.setChosenLanguage(u"ar"_s);
  EXPECT_EQ(ui::timesMeantBy(u"٩ م"_s), QList{at(21)});
  localization.setChosenLanguage({});
}

TEST(SearchedChoices, AreFoundByPartsOfTheirWords) {
  ui::SearchedChoices choices;
  choices.setOptions(
      {QVariantMap{{u"text"_s, u"GMT(-3), São Paulo/Buenos Aires"_s}, {u"value"_s, -180}},
       QVariantMap{{u"text"_s, u"GMT(+5:30), New Delhi/Mumbai"_s}, {u"value"_s, 330}},
       QVariantMap{{u"text"_s, u"GMT(+9), Tokyo/Seoul"_s}, {u"value"_s, 540}}});
  choices.setValue(330.0);  // as a script has it
  EXPECT_EQ(choices.row(), 1);
  const std::pair<QString, QList<int>> cases[] = {{u""_s, {-180, 330, 540}},
                                                  {u" sao  PAULO"_s, {-180}},
                                                  {u"delhi 5:30"_s, {330}},
                                                  {u"o"_s, {-180, 540}},
                                                  {u"moon"_s, {}}};
  for (const auto& [query, values] : cases) {
    choices.setQuery(query);
    QList<int> found;
    for (int row = 0; row < choices.rowCount(); ++row) found += choices.valueAt(row).toInt();
    EXPECT_EQ(found, values) << query.toStdString();
  }
  EXPECT_EQ(choices.row(), -1);
  EXPECT_EQ(choices.text(), u"GMT(+5:30), New Delhi/Mumbai"_s);
  EXPECT_FALSE(choices.valueAt(0).isValid());
}

TEST(Durations, StayWithinWhatIsAllowed) {
  const struct {
    int asked, longest, given;
  } cases[] = {{0, 720, 5}, {779, 720, 720}, {45, 720, 45}, {59, 40, 40}, {0, 3, 3}, {90, 1, 1}};
  for (const auto& [asked, longest, given] : cases)
    EXPECT_EQ(ui::DurationChoice::allowed(asked, longest), given);
}

TEST_F(Pickers, WorkWithTheKeyboard) {
  const struct {
    const char* name;
    QByteArray control;
    std::initializer_list<Qt::Key> keys;
    const char* outcome;
  } cases[] = {{"day",
                "AppDateField { day: new Date(Date.UTC(2026, 0, 30)); "
                "onPicked: day => note(day.toISOString().slice(0, 10)) }",
                {Qt::Key_Tab, Qt::Key_Return, Qt::Key_Down, Qt::Key_Right, Qt::Key_Return},
                "2026-02-07"},
               {"day of another year",
                "AppDateField { day: new Date(Date.UTC(2026, 0, 31)); "
                "onPicked: day => note(day.toISOString().slice(0, 10)) }",
                {Qt::Key_Tab, Qt::Key_Space, Qt::Key_PageDown, Qt::Key_Return},
                "2026-02-28"},
               {"time from the list",
                "AppTimeField { minutes: 545; onPicked: m => note(m) }",
                {Qt::Key_Tab, Qt::Key_Return, Qt::Key_Down, Qt::Key_Return},
                "555"},
               {"time after a key that means nothing",
                "AppTimeField { minutes: 545; onPicked: m => note(m) }",
                {Qt::Key_Tab, Qt::Key_Escape, Qt::Key_Return, Qt::Key_Down, Qt::Key_Return},
                "555"},
               {"typed time",
                "AppTimeField { onPicked: m => note(m) }",
                {Qt::Key_Tab, Qt::Key_1, Qt::Key_4, Qt::Key_0, Qt::Key_7, Qt::Key_Return},
                "847"},
               {"search",
                "AppSearchSelect { options: ['Lisbon', 'London', 'Oslo']; onPicked: v => note(v) }",
                {Qt::Key_Tab, Qt::Key_L, Qt::Key_Down, Qt::Key_Return},
                "London"},
               {"duration",
                "AppDurationField { minutes: 90; onPicked: m => note(m) }",
                {Qt::Key_Tab, Qt::Key_Return, Qt::Key_2, Qt::Key_Tab, Qt::Key_Up, Qt::Key_Return},
                "151"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    show(c.control);
    for (const auto key : c.keys) {
      press({key});
      if (key == Qt::Key_Return || key == Qt::Key_Space) settle();
    }
    EXPECT_EQ(log(), QStringList(c.outcome));
  }
}

// As the program does it, whose window is turned round when its language is.
TEST_F(Pickers, FromRightToLeftTheyBeginAtTheSamePlace) {
  const QByteArray turned =
      "Binding { target: window; property: 'LayoutMirroring.enabled'; value: Texts.rightToLeft }"
      "Binding { target: window; property: 'LayoutMirroring.childrenInherit'; value: true }";
  const auto view = [&](const char* kind) -> QQuickItem* {
    for (auto* item : window->findChildren<QQuickItem*>())
      if (item->inherits(kind) && item->isVisible() &&
          (item->property("contentWidth").toDouble() > item->width() ||
           item->property("contentHeight").toDouble() > item->height()))
        return item;
    return nullptr;
  };
  for (const auto& language : {u"en"_s, u"ar"_s}) {
    SCOPED_TRACE(language.toStdString());
    l10n::Localization::instance().setChosenLanguage(language);
    show(turned + "AppTimeField { minutes: 1200 }");
    press({Qt::Key_Tab, Qt::Key_Return});
    settle();
    const auto* const times = view("QQuickListView");
    ASSERT_TRUE(times);
    const auto* const chosen = times->property("currentItem").value<QQuickItem*>();
    ASSERT_TRUE(chosen);
    const QRectF seen(0, times->property("contentY").toDouble(), times->width(), times->height());
    EXPECT_TRUE(seen.contains(QRectF(chosen->position(), chosen->size())));

    show(turned +
             "AppDateRangePicker { id: dates } AppButton { id: opener; text: 'a';"
             "  onClicked: dates.openAt(opener, undefined) }",
         420);
    press({Qt::Key_Tab, Qt::Key_Return});
    settle();
    const auto* const presets = view("QQuickFlickable");
    ASSERT_TRUE(presets);
    const double hidden = presets->property("contentWidth").toDouble() - presets->width();
    ASSERT_GT(hidden, 0);
    EXPECT_NEAR(presets->property("contentX").toDouble(), language == u"ar" ? hidden : 0, 1);
  }
}

TEST_F(Pickers, TheCalendarWorksWithTheKeyboard) {
  show(
      "AppDateRangePicker { id: dates; onApplied: r => note(r.start.getTime() === r.end.getTime()) "
      "}"
      "AppButton { id: opener; text: 'a'; onClicked: dates.openAt(opener, undefined) }");
  press({Qt::Key_Tab, Qt::Key_Return});
  settle();
  // The cross, seven presets, two month buttons, then the days.
  for (int i = 0; i < 11; ++i) press({Qt::Key_Tab});
  press({Qt::Key_Space, Qt::Key_Space, Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Return});
  EXPECT_EQ(log(), QStringList("true"));
}

TEST_F(Pickers, ScreenReadersFindEachDayWithItsState) {
  QAccessible::setActive(true);
  show(
      "AppDateField { day: new Date(Date.UTC(2026, 0, 30)); firstDate: new Date(Date.UTC(2026, 0, "
      "9)); "
      "onPicked: day => note(day.toISOString().slice(0, 10)) }");
  press({Qt::Key_Tab, Qt::Key_Return});
  settle();
  const struct {
    QString name;
    bool selected, disabled;
  } days[] = {{u"Friday, 30 January 2026"_s, true, false},
              {u"Friday, 9 January 2026"_s, false, false},
              {u"Thursday, 8 January 2026"_s, false, true}};
  for (const auto& day : days) {
    SCOPED_TRACE(day.name.toStdString());
    const auto* heard = findHeard(*window, day.name);
    ASSERT_NE(heard, nullptr);
    EXPECT_EQ(heard->state().selected, day.selected);
    EXPECT_EQ(heard->state().disabled, day.disabled);
  }
  EXPECT_FALSE(heardIn(*window).contains(u"9"_s)) << "the numbers are parts of the days";
  findHeard(*window, u"Friday, 9 January 2026"_s)->actionInterface()->doAction(u"Press"_s);
  EXPECT_EQ(log(), QStringList("2026-01-09"));
}

TEST_F(Pickers, ADatePickerForgetsWhatWasNotApplied) {
  show(
      "AppDateRangePicker { id: dates; onOpened: note(model.canApply); "
      "onClosed: note(model.canApply) }"
      "AppButton { id: opener; text: 'a'; onClicked: dates.openAt(opener, undefined) }");
  press({Qt::Key_Tab, Qt::Key_Return});
  settle();
  press({Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Space, Qt::Key_Escape});  // a preset, then dismissed
  settle();
  press({Qt::Key_Tab, Qt::Key_Return});
  settle();
  EXPECT_EQ(log(), (QStringList{"false", "true", "false"}));
}
