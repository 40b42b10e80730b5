// What a screen reader finds. These tests run once more on a desktop that says that there is one,
// as Qt Quick behaves differently then.
#include <QAccessible>

#include "heard.h"
#include "widgets_window.h"

namespace {

class ScreenReader : public Widgets {
 protected:
  void SetUp() override {
    Widgets::SetUp();
    if (qEnvironmentVariableIntValue("SCREEN_READER") == 0)
      QAccessible::setActive(true);
    else
      ASSERT_TRUE(testing_kit::waitUntil(QAccessible::isActive));
  }

  QAccessibleInterface* find(const QString& name) const { return findHeard(*window, name); }
};

TEST_F(ScreenReader, HearsTheNamesOfControls) {
  show(
      "AppIconButton { objectName: 'icon'; iconName: 'x'; text: Texts.commonClose }"
      "AppTextField { objectName: 'field'; label: 'Email' }");
  auto* icon = QAccessible::queryAccessibleInterface(window->findChild<QObject*>("icon"));
  ASSERT_NE(icon, nullptr);
  EXPECT_EQ(icon->text(QAccessible::Name), "Close");
  press({Qt::Key_Tab, Qt::Key_Tab});
  window->findChild<QObject*>("field")->setProperty("errorText", "Wrong");
  auto* field = QAccessible::queryAccessibleInterface(window->activeFocusItem());
  ASSERT_NE(field, nullptr);
  EXPECT_EQ(field->text(QAccessible::Name), "Email");
  EXPECT_EQ(field->text(QAccessible::Description), "Wrong");
}

TEST_F(ScreenReader, HearsWhatControlsAreAndHowTheyStand) {
  using Role = QAccessible::Role;
  const struct {
    const char* control;
    Role role;
    // Of these: c heckable, C hecked, s electable, S elected, p assword, o pens a menu, d isabled.
    const char* states;
  } cases[] = {
      {"AppButton { text: 'a' }", QAccessible::Button, ""},
      {"AppButton { text: 'a'; Accessible.checkable: true; Accessible.checked: true }",
       QAccessible::CheckBox, "cC"},
      {"AppButton { text: 'a'; busy: true }", QAccessible::Button, "d"},
      {"AppIconButton { iconName: 'x'; text: 'a' }", QAccessible::Button, ""},
      {"AppLink { text: 'a' }", QAccessible::Link, ""},
      {"AnchoredMenuButton { text: 'a'; entries: [] }", QAccessible::ButtonMenu, "o"},
      {"FilterButton { text: 'a'; entries: [] }", QAccessible::ButtonMenu, "o"},
      {"AppTextField { label: 'a'; password: true }", QAccessible::EditableText, "p"},
      {"AppListRow { text: 'a' }", QAccessible::Button, ""},
      {"AppListRow { text: 'a'; chosen: true }", QAccessible::Button, "sS"},
      {"AppListRow { text: 'a'; interactive: false }", QAccessible::ListItem, ""},
      {"AppSwitchListTile { text: 'a' }", QAccessible::CheckBox, "c"},
      {"AppSwitchListTile { text: 'a'; value: true }", QAccessible::CheckBox, "cC"},
      {"AppSwitch { text: 'a'; value: true }", QAccessible::CheckBox, "cC"},
      {"AppCheckBox { text: 'a'; checked: true }", QAccessible::CheckBox, "cC"},
      {"AppRadioButton { text: 'a' }", QAccessible::RadioButton, "c"},
      {"AppChip { text: 'a'; chosen: true }", QAccessible::RadioButton, "cC"},
      {"AppChip { text: 'a'; several: true }", QAccessible::CheckBox, "c"},
      {"AppTabs { labels: ['a', 'b'] }", QAccessible::PageTab, "sS"},
      {"AppTabs { labels: ['b', 'a'] }", QAccessible::PageTab, "s"},
      {"AppTable { model: []; columns: [TableColumn { title: 'a'; sortable: true }] }",
       QAccessible::ColumnHeader, ""},
      {"AppSelect { model: ['a', 'b'] }", QAccessible::ComboBox, ""},
      {"NumberStepper { value: 1; maximum: 9; Accessible.name: 'a' }", QAccessible::SpinBox, ""},
      {"MenuRow { text: 'a' }", QAccessible::MenuItem, ""},
      {"MenuRow { text: 'a'; tickable: true; ticked: true }", QAccessible::MenuItem, "cC"},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.control);
    ASSERT_NO_FATAL_FAILURE(show(c.control));
    auto* heard = find(QStringLiteral("a"));
    ASSERT_NE(heard, nullptr);
    const auto state = heard->state();
    QByteArray states;
    if (state.checkable) states += "c";
    if (state.checked) states += "C";
    if (state.selectable) states += "s";
    if (state.selected) states += "S";
    if (state.passwordEdit) states += "p";
    if (state.hasPopup) states += "o";
    if (state.disabled) states += "d";
    EXPECT_EQ(heard->role(), c.role);
    EXPECT_EQ(states, c.states);
  }
}

TEST_F(ScreenReader, ReadsEachTextOnce) {
  const struct {
    const char* content;
    QStringList heard;
  } cases[] = {
      {"AppText { text: 'a' } AppText {} AppText { text: 'b'; visible: false }", {"a"}},
      {"AppText { text: 'a'; Accessible.role: Accessible.Heading; Accessible.name: text }", {"a"}},
      {"AppButton { text: 'a' }", {"a"}},
      {"AppSelect { label: 'a'; model: ['b'] }", {"a, b"}},
      {"AppListRow { text: 'a'; subtitle: 'b'; trailing: AppBadge { text: 'c' } }", {"a/b, c"}},
      {"StatCard { width: 200; label: 'a'; value: 'b' }", {"a: b"}},
      {"UserAvatar { radius: 20; initials: 'a' } AppText { text: 'b' }", {"b"}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.content);
    ASSERT_NO_FATAL_FAILURE(show(c.content));
    EXPECT_EQ(heardIn(*window), c.heard);
  }
}

TEST_F(ScreenReader, PressesWhatItHears) {
  const struct {
    QByteArray control;
    QString action;
    const char* outcome;
  } cases[] = {{"AppButton { text: 'a'; onClicked: note('clicked') }", "Press", "clicked"},
               {"AppSwitch { text: 'a'; onToggleRequested: v => note(v) }", "Toggle", "true"},
               {"AppListRow { text: 'a'; onClicked: note('chosen') }", "Press", "chosen"},
               {"AppCheckBox { text: 'a'; onToggled: note(checked) }", "Toggle", "true"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.control.constData());
    ASSERT_NO_FATAL_FAILURE(show(c.control));
    auto* actions = find(QStringLiteral("a"))->actionInterface();
    ASSERT_TRUE(actions && actions->actionNames().contains(c.action));
    actions->doAction(c.action);
    EXPECT_EQ(log(), QStringList(c.outcome));
  }
}

std::vector<QString> said;
QPointer<QObject> current;

void note(QAccessibleEvent* event) {
  if (event->type() == QAccessible::Focus) current = event->object();
  switch (event->type()) {
    case QAccessible::TextInserted:
      said.push_back(static_cast<QAccessibleTextInsertEvent*>(event)->textInserted());
      break;
    case QAccessible::TextUpdated:
      said.push_back(static_cast<QAccessibleTextUpdateEvent*>(event)->textInserted());
      break;
    case QAccessible::ValueChanged:
      said.push_back(static_cast<QAccessibleValueChangeEvent*>(event)->value().toString());
      break;
    default:
      break;
  }
}

TEST_F(ScreenReader, ReadsNoPassword) {
  show("AppTextField { label: 'Password'; password: true }");
  press({Qt::Key_Tab});
  const auto before = QAccessible::installUpdateHandler(note);
  said.clear();
  press({Qt::Key_O, Qt::Key_W, Qt::Key_L});
  QAccessible::installUpdateHandler(before);
  EXPECT_THAT(said, testing::Each(testing::Not(testing::AnyOf("o", "w", "l", "ow", "owl"))));

  auto* field = find(QStringLiteral("Password"));
  ASSERT_TRUE(field && field->textInterface());
  int from = 0;
  int to = 0;
  EXPECT_EQ(field->textInterface()->text(0, 3), QStringLiteral("•••"));
  for (const auto boundary : {QAccessible::CharBoundary, QAccessible::WordBoundary,
                              QAccessible::LineBoundary, QAccessible::NoBoundary})
    for (const auto& text : {field->textInterface()->textAtOffset(1, boundary, &from, &to),
                             field->textInterface()->textBeforeOffset(2, boundary, &from, &to),
                             field->textInterface()->textAfterOffset(0, boundary, &from, &to)})
      EXPECT_TRUE(QString(text).remove(u'•').isEmpty()) << text.toStdString();
}

TEST_F(ScreenReader, FollowsTheArrowsThroughAList) {
  if (!QAccessible::isActive()) GTEST_SKIP() << "nobody is told of changes here";
  show("AppSelect { name: 'Size'; model: ['small', 'large'] }");
  ASSERT_TRUE(find(QStringLiteral("Size, small")));
  press({Qt::Key_Tab, Qt::Key_Space});
  const auto before = QAccessible::installUpdateHandler(note);
  press({Qt::Key_Down});
  QAccessible::installUpdateHandler(before);
  auto* row = QAccessible::queryAccessibleInterface(current);
  ASSERT_NE(row, nullptr);
  EXPECT_EQ(row->text(QAccessible::Name), "large");
  EXPECT_EQ(row->role(), QAccessible::ListItem);
  press({Qt::Key_Return});
  EXPECT_TRUE(find(QStringLiteral("Size, large")));
}

TEST_F(ScreenReader, AMenuIsAPartOfItsButton) {
  show("AnchoredMenuButton { text: 'a'; entries: [{ text: 'b', value: 1 }] }");
  auto* const button = find(QStringLiteral("a"));
  press({Qt::Key_Tab, Qt::Key_Return});
  auto* const row = findHeard(button, QStringLiteral("b"));
  ASSERT_NE(row, nullptr);
  EXPECT_TRUE(button->state().expanded);
  auto* around = row->parent();
  while (around && around != button) {
    ASSERT_TRUE(around->parent());
    EXPECT_GE(around->parent()->indexOfChild(around), 0) << "readers pass over what stands nowhere";
    around = around->parent();
  }
  EXPECT_EQ(around, button);
  press({Qt::Key_Escape});
  EXPECT_TRUE(button->state().collapsed) << "also while it fades";
}

QAccessible::Id notice = 0;

// Readers are told first, and ask for the words later.
TEST_F(ScreenReader, ReadsANoticeThatIsGone) {
  if (!QAccessible::isActive()) GTEST_SKIP() << "nobody is told of changes here";
  show(
      "AppButton { text: 'a'; onClicked: page.active = !page.active }"
      " Loader { id: page; active: false; sourceComponent: Item { Spoken.news: 'loading' } }");
  const auto before = QAccessible::installUpdateHandler([](QAccessibleEvent* event) {
    if (event->accessibleInterface()->role() == QAccessible::Notification)
      notice = QAccessible::uniqueId(event->accessibleInterface());
  });
  press({Qt::Key_Tab, Qt::Key_Return, Qt::Key_Return});
  QAccessible::installUpdateHandler(before);
  settle();
  const auto* const said = QAccessible::accessibleInterface(notice);
  ASSERT_TRUE(said && said->isValid());
  EXPECT_EQ(said->text(QAccessible::Name), "loading");
}

QStringList heard;

// What it says by itself, and where it is taken.
void hear(QAccessibleEvent* event) {
  const auto* const one = event->accessibleInterface();
  if (event->type() == QAccessible::Focus ||
      (event->type() == QAccessible::ObjectShow && one->role() == QAccessible::Notification))
    heard += one->text(QAccessible::Name);
  // Readers pass over what stands nowhere.
  if (event->type() == QAccessible::Focus) EXPECT_GE(one->parent()->indexOfChild(one), 0);
}

TEST_F(ScreenReader, IsToldWhatAppearsAndWhatKeysChange) {
  if (!QAccessible::isActive()) GTEST_SKIP() << "nobody is told of changes here";
  using Qt::Key_Down, Qt::Key_Return, Qt::Key_Tab, Qt::Key_A;
  const struct {
    const char* name;
    const char* body;
    std::initializer_list<Qt::Key> keys;
    QStringList heard;
  } cases[] = {
      {"a toast",
       "AppButton { text: 'a'; onClicked: Toasts.show('saved') }",
       {Key_Return},
       {"saved"}},
      {"what is shown before it has its words",
       "AppButton { text: 'a'; onClicked: { note.visible = true; note.text = 'failed' } }"
       " AppText { id: note; visible: false; text: 'old'; Spoken.news: text }",
       {Key_Return},
       {"failed"}},
      {"what gets its words just before it is hidden",
       "AppButton { text: 'a'; onClicked: { note.text = 'on air'; note.visible = false } }"
       " AppText { id: note; Spoken.news: text }",
       {Key_Return},
       {}},
      {"what goes on counting",
       "AppButton { text: 'a'; property int rest: 9; onClicked: --rest; id: clock }"
       " AppText { Spoken.news: clock.rest < 9 ? 'ends in ' + clock.rest : ''; Spoken.counts: true "
       "}",
       {Key_Return, Key_Return},
       {"ends in 8"}},
      {"what is wrong with the field one types in",
       "AppTextField { label: 'a'; errorText: text.length > 1 ? 'too long' : '' }",
       {Key_A, Key_A},
       {"too long"}},
      {"what is wrong with others",
       "AppButton { text: 'a'; onClicked: field.errorText = 'empty' }"
       " AppTextField { id: field; label: 'b' }",
       {Key_Return, Key_Tab},
       {"b"}},
      {"a dialog in which nothing takes the keyboard",
       "AppButton { text: 'a'; onClicked: dialog.open() }"
       " AppDialog { id: dialog; AppModal { title: 'Room'; closable: false } }",
       {Key_Return},
       {"Room"}},
      {"a select that is closed",
       "AppSelect { name: 'a'; model: ['small', 'large'] }",
       {Key_Down},
       {"large"}},
  };
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    ASSERT_NO_FATAL_FAILURE(show(c.body));
    press({Key_Tab});
    settle();
    heard.clear();
    const auto before = QAccessible::installUpdateHandler(hear);
    press(c.keys);
    QAccessible::installUpdateHandler(before);
    EXPECT_EQ(heard, c.heard);
  }
}

}  // namespace
