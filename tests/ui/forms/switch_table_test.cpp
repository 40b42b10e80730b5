#include "ui/forms/switch_table.h"

#include <QAbstractItemModel>

#include "testing/testing.h"
#include "ui/widgets/toasts.h"

using namespace ui;
using namespace Qt::StringLiterals;
using Texts = l10n::AppLocalizations;

namespace {

struct Habits {
  bool reminders = true;
  bool ring = false;
  friend bool operator==(const Habits&, const Habits&) = default;
};

// Keeps what the service has taken.
class HabitsNotifier : public kit::Notifier<kit::AsyncValue<Habits>> {
 public:
  kit::Task<> set(bool Habits::*flag, bool on) {
    const auto kept = self();
    const auto answer = answers.emplaceBack();
    co_await answer;
    auto next = *state().data();
    next.*flag = on;
    setState(Value::ofData(next));
  }
  void arrive() { setState(Value::ofData({})); }
  QList<kit::Completer<>> answers;

 protected:
  Value build() override { return {}; }
};

const kit::NotifierProvider<HabitsNotifier> habits{"habits"};
const kit::Cell<bool> plan{"plan", false};

// "on", "off"; "…" while it changes, "-" when it cannot be turned.
QString places(SwitchTable& table) {
  const auto& rows = *table.rows();
  const auto roles = rows.roleNames();
  const auto value = [&](int row, const char* role) {
    return rows.data(rows.index(row, 0), roles.key(role));
  };
  QStringList places;
  for (int row = 0; row < rows.rowCount(); ++row)
    places += QString(value(row, "value").toBool() ? u"on"_s : u"off"_s) +
              (value(row, "busy").toBool() ? u"…"_s : QString()) +
              (value(row, "enabled").toBool() ? QString() : u"-"_s) +
              value(row, "barred").toString();
  return places.join(u' ');
}

TEST(SwitchTable, ASwitchGoesAtOnceAndBackWhenItIsRefused) {
  kit::Container container;
  SwitchTable table({keptSwitch(habits, &Habits::reminders, &Texts::settings_meetingReminders),
                     keptSwitch(habits, &Habits::ring, &Texts::ringSettingsIncomingTitle)},
                    &Texts::settings_saveFailed);
  table.startWith(container);
  const auto holder = container.holder(habits);
  EXPECT_EQ(places(table), u"off- off-") << "nothing is known yet";
  table.turn(0, true);
  holder->arrive();
  EXPECT_EQ(places(table), u"on off");

  table.turn(0, true);
  EXPECT_EQ(holder->answers.size(), 0) << "it is on already";
  table.turn(0, false);
  table.turn(0, true);
  table.turn(1, true);
  EXPECT_EQ(holder->answers.size(), 2) << "one change of a switch at a time";
  EXPECT_EQ(places(table), u"off… on…");
  hideAppToast();
  holder->answers[0].fail(std::runtime_error("no"));
  EXPECT_EQ(places(table), u"on on…");
  EXPECT_EQ(Toasts::instance().message(), l10n::texts().settings_saveFailed());
  holder->answers[1].complete();
  EXPECT_EQ(places(table), u"on on");
}

TEST(SwitchTable, OffersWhatThereIsAndSaysWhyNot) {
  kit::Container container;
  bool on = false;
  const auto isOn = [&](const kit::Ref&) { return on; };
  const auto change = [&](kit::Container&, bool next) { on = next; };
  SwitchTable table({{.text = &Texts::settings_recordingLocal,
                      .isOn = isOn,
                      .change = change,
                      .offered = [](const kit::Ref& ref) { return ref.watch(plan); }},
                     {.text = &Texts::settings_recordingCloud,
                      .isOn = isOn,
                      .change = change,
                      .barred = [](const kit::Ref& ref) {
                        return ref.watch(plan) ? std::nullopt : std::optional(u"no plan"_s);
                      }}});
  table.startWith(container);
  EXPECT_EQ(places(table), u"off-no plan");
  table.turn(0, true);
  EXPECT_FALSE(on);
  container.set(plan, true);
  EXPECT_EQ(places(table), u"off off");
  table.turn(1, true);
  EXPECT_TRUE(on);
}

}  // namespace
