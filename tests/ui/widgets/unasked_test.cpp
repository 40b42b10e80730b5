// Whoever presses at the moment of a change means what was there before.

#include "widgets_window.h"

using namespace std::chrono_literals;

namespace {

class Unasked : public Widgets {
 protected:
  void happen(const char* change) {
    evaluate(change);
    testing_kit::rest();
  }
  QQuickItem* find(const std::function<bool(const QQuickItem&)>& isIt) const {
    QList<QQuickItem*> items{window->contentItem()};
    for (qsizetype i = 0; i < items.size(); ++i) {
      if (isIt(*items[i])) return items[i];
      items += items[i]->childItems();
    }
    throw std::runtime_error("it is not there");
  }
  // The button called "it".
  QQuickItem* find() const {
    return find([](const QQuickItem& item) { return item.objectName() == u"it"; });
  }
  void click() {
    testing_kit::clickAt(*window, find()->mapToScene({9, 9}).toPoint());
    testing_kit::rest();
  }
};

TEST_F(Unasked, TakesNoPressAtFirst) {
  const struct {
    const char* name;
    QByteArray body;
    const char* change;
    const char* outcome;
  } roads[] = {
      {"a button that means something else",
       "AppButton { id: b; objectName: 'it'; property bool on: true; text: on ? 'Mute' : 'Unmute';"
       "  Unasked.matter: on; onClicked: note(text) }",
       "b.on = false", "Unmute"},
      {"a row in the place of another",
       "ListView { width: 300; height: 200; Unasked.rows: people; model: ListModel { id: people;"
       "  ListElement { name: 'Ann' } ListElement { name: 'Bob' } }"
       "  delegate: AppButton { required property string name; required property int index;"
       "    objectName: index === 1 ? 'it' : ''; text: name; onClicked: note(name) } }",
       "people.insert(1, { name: 'Cid' })", "Cid"},
      {"a row that comes down",
       "ListView { width: 300; height: 100; Unasked.rows: people; model: ListModel { id: people;"
       "  ListElement { name: 'Ann' } ListElement { name: 'Bob' } ListElement { name: 'Cid' }"
       "  ListElement { name: 'Dan' } } Component.onCompleted: positionViewAtEnd();"
       "  delegate: AppButton { required property string name; required property int index;"
       "    objectName: index === 1 ? 'it' : ''; text: name; onClicked: note(name) } }",
       "people.remove(3)", "Bob"},
      {"a list that grows, as others leave room for it",
       "ListView { id: list; width: 300; height: 100; Unasked.rows: people;"
       "  model: ListModel { id: people;"
       "  ListElement { name: 'Ann' } ListElement { name: 'Bob' } ListElement { name: 'Cid' }"
       "  ListElement { name: 'Dan' } } Component.onCompleted: positionViewAtEnd();"
       "  delegate: AppButton { required property string name; required property int index;"
       "    objectName: index === 1 ? 'it' : ''; text: name; onClicked: note(name) } }",
       "list.height = 150", "Bob"},
      {"a panel that opens",
       "AppPopup { id: p; unasked: true; contentItem: FocusScope { implicitWidth: 90;"
       "  implicitHeight: 60; AppButton { objectName: 'it'; text: 'Accept'; focus: true;"
       "  onClicked: note(text) } } }",
       "p.open()", "Accept"},
      {"a notice after another",
       "TopNotice { id: n; visible: true; width: 90; height: 60; property int number: 1;"
       "  messages: QtObject { signal changed() } contentItem: Item {"
       "  AppButton { objectName: 'it'; text: 'Admit ' + n.number; onClicked: note(text) } } }",
       "n.number = 2; n.messages.changed()", "Admit 2"}};
  for (const auto& road : roads) {
    SCOPED_TRACE(road.name);
    show(road.body);
    settle();
    happen(road.change);
    EXPECT_NE(window->activeFocusItem(), find()) << "it takes the keyboard";
    click();
    find()->forceActiveFocus();
    press({Qt::Key_Return, Qt::Key_Space});
    clock->advance(499ms);
    click();
    press({Qt::Key_Space});  // who is typing goes on typing
    clock->advance(499ms);
    press({Qt::Key_Return});
    EXPECT_EQ(log(), QStringList());
    click();
    EXPECT_EQ(log(), QStringList(road.outcome));
    clock->advance(500ms);
    press({Qt::Key_Return});
    EXPECT_EQ(log(), QStringList({road.outcome, road.outcome}));
  }
}

// Somebody above leaves just as he presses "Pin": "Make co-host" is there now.
TEST_F(Unasked, AMenuThatMovesWithItsRowTakesNoClickAtFirst) {
  show(
      "Item { id: above; width: 9; height: 48 }"
      "AnchoredMenuButton { text: 'b'; onSelected: v => note(v);"
      "  entries: [{value: 'Pin', text: 'Pin'}, {value: 'Make co-host', text: 'Make co-host'}] }");
  const auto placeOfPin = [&] {
    const auto* const row = find(
        [](const QQuickItem& item) { return item.property("value") == "Pin" && item.isVisible(); });
    return row->mapToScene({9, 9});
  };
  press({Qt::Key_Tab, Qt::Key_Return});
  settle();
  const auto place = placeOfPin();
  happen("above.height = 48 - 36");
  ASSERT_TRUE(testing_kit::waitUntil([&] { return placeOfPin() != place; }));
  testing_kit::clickAt(*window, place.toPoint());
  testing_kit::rest();
  EXPECT_EQ(log(), QStringList());
  press({Qt::Key_Return});
  EXPECT_EQ(log(), QStringList("Pin")) << "keys mean the row that shows their ring";
}

// A hand takes a while from down to up: he wanted to be muted, and his host has done it meanwhile.
TEST_F(Unasked, APressMeansWhatWasThereWhenItWentDown) {
  show(
      "AppButton { id: b; objectName: 'it'; property bool on: true; text: on ? 'Mute' : 'Unmute';"
      "  Unasked.matter: on; Unasked.once: true; onClicked: note(text) }");
  settle();
  const QPoint place = find()->mapToScene({9, 9}).toPoint();
  QTest::mousePress(window, Qt::LeftButton, {}, place);
  happen("b.on = false");
  QTest::mouseRelease(window, Qt::LeftButton, {}, place);
  settle();
  find()->forceActiveFocus();
  QTest::keyPress(window, Qt::Key_Space);
  happen("b.on = true");
  QTest::keyRelease(window, Qt::Key_Space);
  EXPECT_EQ(log(), QStringList());
  EXPECT_FALSE(find()->property("down").toBool());
  settle();
  click();
  EXPECT_EQ(log(), QStringList("Mute"));
}

// It may have been meant for another program's window, above which this one came.
TEST_F(Unasked, APressBesideItDoesNotCloseADialog) {
  show(
      "AppPopup { id: p; x: 300; y: 300; width: 90; height: 60; unasked: true;"
      "  contentItem: FocusScope {} }");
  happen("p.open()");
  ASSERT_TRUE(testing_kit::waitUntil([&] { return evaluate("p.settled").toBool(); }));
  settle();
  testing_kit::clickAt(*window, {3, 3});
  settle();
  EXPECT_TRUE(evaluate("p.visible").toBool());
  press({Qt::Key_Escape});
  EXPECT_TRUE(testing_kit::waitUntil([&] { return !evaluate("p.visible").toBool(); }));
}

// It does not pass to the next notice.
TEST_F(Unasked, ANoticeGivesTheKeyboardBackWithItsMessage) {
  show(
      "AppButton { objectName: 'it'; text: 'a'; focus: true }"
      "TopNotice { id: n; visible: true; width: 90; height: 60; messages: QtObject {"
      "  signal changed() } contentItem: Item { AppButton { id: b; text: 'Admit' } } }");
  settle();
  find()->forceActiveFocus();
  testing_kit::deliverEvents();
  happen("b.forceActiveFocus()");
  EXPECT_NE(window->activeFocusItem(), find());
  happen("n.messages.changed()");
  EXPECT_EQ(window->activeFocusItem(), find());
}

TEST_F(Unasked, SeenIsWhatIsInSight) {
  show(
      "Item { id: page; width: 400; height: 300; Sight { objectName: 'it'; anchors.fill: parent } }"
      "AppPopup { id: menu; width: 100; height: 100; modal: false }"
      "AppPopup { id: film; width: 900; height: 700 }");
  const auto clear = [&] { return find()->property("clear").toBool(); };
  EXPECT_TRUE(testing_kit::waitUntil(clear));
  happen("menu.open()");
  EXPECT_TRUE(clear());
  const std::pair<const char*, const char*> covers[] = {
      {"film.open()", "film.close()"}, {"page.visible = false", "page.visible = true"}};
  for (const auto& [cover, uncover] : covers) {
    happen(cover);
    EXPECT_TRUE(testing_kit::waitUntil([&] { return !clear(); })) << cover;
    happen(uncover);
    EXPECT_TRUE(testing_kit::waitUntil(clear)) << uncover;
  }
  QWindow other;
  other.show();
  other.requestActivate();
  EXPECT_TRUE(testing_kit::waitUntil([&] { return !clear(); })) << "behind another window";
}

TEST_F(Unasked, WhatTheUserDoesHimselfIsNotHeldUp) {
  show(
      "ListView { width: 300; height: 200; Unasked.rows: people; model: ListModel { id: people;"
      "  ListElement { name: 'Ann' } ListElement { name: 'Bob' } }"
      "  delegate: AppButton { required property string name; required property int index;"
      "    objectName: index === 0 ? 'it' : ''; text: name;"
      "    onClicked: { note(name); people.remove(index) } } }");
  settle();
  click();
  click();
  EXPECT_EQ(log(), QStringList({"Ann", "Bob"}));
}

// Where people come one after the other, nobody could be let in.
TEST_F(Unasked, WhoComesBelowDoesNotHoldUpTheRowsAbove) {
  show(
      "ListView { id: list; property string wanted: 'Bob'; width: 300; height: 200;"
      "  Unasked.rows: people; model: ListModel { id: people;"
      "  ListElement { name: 'Ann' } ListElement { name: 'Bob' } }"
      "  delegate: AppButton { required property string name;"
      "    objectName: name === list.wanted ? 'it' : ''; text: name; onClicked: note(name) } }");
  settle();
  happen("people.remove(0)");
  clock->advance(499ms);
  happen("people.append({ name: 'Cid' })");
  click();
  EXPECT_EQ(log(), QStringList());
  clock->advance(1ms);
  happen("list.wanted = 'Cid'");
  click();
  happen("list.wanted = 'Bob'");
  click();
  EXPECT_EQ(log(), QStringList("Bob"));
}

TEST_F(Unasked, KeysStayWithTheirRowOfAList) {
  show(
      "RowsView { width: 300; height: 200; model: ListModel { id: people;"
      "  ListElement { name: 'Ann' } ListElement { name: 'Bob' } }"
      "  delegate: AppListRow { required property string name; required property int index;"
      "    width: 300; objectName: index === 1 ? 'it' : ''; text: name; onClicked: note(name) } }");
  settle();
  press({Qt::Key_Tab, Qt::Key_Down});
  settle();
  happen("people.insert(0, { name: 'Cid' })");
  click();
  press({Qt::Key_Return});
  EXPECT_EQ(log(), QStringList("Bob"));
  settle();
  click();
  EXPECT_EQ(log(), QStringList({"Bob", "Ann"}));
}

TEST_F(Unasked, APressAnswersForOneChangeOnly) {
  show(
      "AppButton { id: b; objectName: 'it'; property bool on: false; text: on ? 'Mute' : 'Unmute';"
      "  Unasked.matter: on; onClicked: { note(text); on = !on } }");
  settle();
  for (int i = 0; i < 3; ++i) click();
  happen("b.on = false");
  click();
  EXPECT_EQ(log(), QStringList({"Unmute", "Mute", "Unmute"}));
}

TEST_F(Unasked, ASecondPressDoesNotUndoTheFirst) {
  show(
      "AppButton { id: b; objectName: 'it'; property bool on: false; text: on ? 'Resume' : 'Pause';"
      "  Unasked.matter: on; Unasked.once: true; onClicked: { note(text); on = !on } }");
  settle();
  click();
  click();
  press({Qt::Key_Space});
  EXPECT_EQ(log(), QStringList("Pause"));
  settle();
  click();
  EXPECT_EQ(log(), QStringList({"Pause", "Resume"}));
}

TEST_F(Unasked, WhatIsOnCanBeStoppedAtOnce) {
  show(
      "AppButton { id: b; objectName: 'it'; property bool on: false; text: on ? 'Mute' : 'Unmute';"
      "  Unasked.matter: on; Unasked.stops: on; onClicked: note(text) }");
  settle();
  happen("b.on = true");
  click();
  EXPECT_EQ(log(), QStringList("Mute"));
}

}  // namespace
