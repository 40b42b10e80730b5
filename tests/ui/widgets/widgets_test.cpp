// The controls, the dialogs and the menus, driven with the keyboard alone.
#include <QQmlExpression>
#include <QStyleHints>

#include "platform/desktop/letter_keys.h"
#include "ui/widgets/layers.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"
#include "widgets_window.h"

TEST_F(Widgets, EveryControlWorksWithTheKeyboard) {
  const struct {
    const char* name;
    QByteArray control;
    std::initializer_list<Qt::Key> keys;
    const char* outcome;
  } cases[] = {{"button",
                "AppButton { text: 'a'; onClicked: note('clicked') }",
                {Qt::Key_Tab, Qt::Key_Return},
                "clicked"},
               {"icon button",
                "AppIconButton { iconName: 'x'; text: 'a'; onClicked: note('clicked') }",
                {Qt::Key_Tab, Qt::Key_Space},
                "clicked"},
               {"link",
                "AppLink { text: 'a'; onClicked: note('clicked') }",
                {Qt::Key_Tab, Qt::Key_Return},
                "clicked"},
               {"text field",
                "AppTextField { label: 'a'; onAccepted: note(text) }",
                {Qt::Key_Tab, Qt::Key_H, Qt::Key_I, Qt::Key_Return},
                "hi"},
               {"password eye",
                "AppTextField { id: f; label: 'a'; password: true; Connections { target: f.input; "
                "function onEchoModeChanged() { note('shown') } } }",
                {Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Space},
                "shown"},
               {"check box",
                "AppCheckBox { text: 'a'; onToggled: note(checked) }",
                {Qt::Key_Tab, Qt::Key_Space},
                "true"},
               {"switch",
                "AppSwitch { value: true; onToggleRequested: v => note(v) }",
                {Qt::Key_Tab, Qt::Key_Space},
                "false"},
               {"switch row",
                "AppSwitchListTile { text: 'a'; onToggleRequested: v => note(v) }",
                {Qt::Key_Tab, Qt::Key_Space},
                "true"},
               {"chip",
                "AppChip { text: 'a'; onClicked: note('clicked') }",
                {Qt::Key_Tab, Qt::Key_Space},
                "clicked"},
               {"tabs",
                "AppTabs { labels: ['a', 'b']; onChosen: i => note(i) }",
                {Qt::Key_Tab, Qt::Key_Right},
                "1"},
               {"select",
                "AppSelect { model: ['a', 'b']; onActivated: i => note(i) }",
                {Qt::Key_Tab, Qt::Key_Space, Qt::Key_Down, Qt::Key_Return},
                "1"},
               {"select opened with Enter",
                "AppSelect { model: ['a', 'b']; onActivated: i => note(i) }",
                {Qt::Key_Tab, Qt::Key_Return, Qt::Key_Down, Qt::Key_Return},
                "1"},
               {"radio group",
                "AppRadioGroup { value: 1; onChosen: v => note(v); options: ["
                "{value: 1, text: 'a'}, {value: 2, text: 'b', enabled: false}, "
                "{value: 3, text: 'c'}] }",
                {Qt::Key_Tab, Qt::Key_Right},
                "3"},
               {"pager",
                "AppPager { page: 1; pageSize: 10; total: 25; onPageChosen: p => note(p) }",
                {Qt::Key_Backtab, Qt::Key_Return},
                "2"},
               {"slider",
                "AppSlider { stepSize: 0.5; onMoved: note(value) }",
                {Qt::Key_Tab, Qt::Key_Right},
                "0.5"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    show(c.control);
    press(c.keys);
    EXPECT_EQ(log(), QStringList(c.outcome));
  }
}

TEST_F(Widgets, WhoLooksUpAFileInAnotherProgramGoesOnChoosing) {
  show("Item { id: page } FileChoice { id: files }");
  evaluate("files.open(page)");
  useAnotherProgram(true);
  window->requestActivate();  // as some task bars do
  ASSERT_TRUE(QTest::qWaitForWindowActive(window));
  useAnotherProgram(false);
  EXPECT_TRUE(testing_kit::waitUntil([&] {
    const auto* const used = QGuiApplication::focusWindow();
    return used && used->transientParent() == window;
  }));
  useAnotherProgram(true);
  testing_kit::clickAt(*window, {500, 500});  // He means the page.
  useAnotherProgram(false);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return QGuiApplication::focusWindow() == window; }));
}

// They would lie below its window, unseen, and hold up everything.
TEST_F(Widgets, TheChoiceOfFilesGivesWayToCallsAndQuestions) {
  show(
      "Item { id: page } FileChoice { id: files }"
      "AppPopup { id: call; unasked: true; contentItem: FocusScope {} }");
  const auto isOpen = [&] {
    return std::ranges::any_of(QGuiApplication::topLevelWindows(), [&](const QWindow* one) {
      return one->transientParent() == window && one->isVisible();
    });
  };
  for (const auto* news : {"call.open()", "Modals.confirm({ title: 'Leave?' }, undefined)"}) {
    evaluate("files.open(page)");
    EXPECT_TRUE(isOpen());
    evaluate(news);
    EXPECT_FALSE(isOpen()) << news;
    settle();  // until its window has gone
  }
}

TEST_F(Widgets, AFilterOpensItsMenu) {
  show(
      "FilterButton { text: 'a'; value: 1; onSelected: v => note(v);"
      " entries: [{value: 1, text: 'b'}, {value: 2, text: 'c'}] }");
  press({Qt::Key_Tab, Qt::Key_Return});
  settle();
  press({Qt::Key_Down, Qt::Key_Return});
  EXPECT_EQ(log(), QStringList("2"));
}

TEST_F(Widgets, ANumberIsWithinItsLimitsHoweverItIsEntered) {
  const struct {
    int value, maximum;
    std::initializer_list<Qt::Key> keys;
    QStringList asked;
    const char* shown;
  } cases[] = {{30, 59, {Qt::Key_7, Qt::Key_5, Qt::Key_Return}, {"59"}, "59"},
               {30, 59, {Qt::Key_7, Qt::Key_5, Qt::Key_Tab}, {"59"}, "59"},
               {30, 59, {Qt::Key_Backspace, Qt::Key_Return}, {}, "30"},
               {5, 12, {Qt::Key_1, Qt::Key_1, Qt::Key_1, Qt::Key_Return}, {"11"}, "11"},
               {58, 59, {Qt::Key_Up, Qt::Key_Up}, {"59"}, "59"},
               {5, 59, {Qt::Key_3, Qt::Key_0, Qt::Key_Up}, {"31"}, "31"},
               {1, 59, {Qt::Key_Down, Qt::Key_Down, Qt::Key_Minus}, {"0"}, "0"}};
  for (const auto& c : cases) {
    show("NumberStepper { id: s; value: " + QByteArray::number(c.value) +
         "; maximum: " + QByteArray::number(c.maximum) +
         "; onChangeRequested: n => { value = n; note(n) } } AppButton { text: 'a' }");
    press({Qt::Key_Tab});
    press(c.keys);
    EXPECT_EQ(log(), c.asked);
    auto* input = window->findChild<QQuickItem*>("number");
    ASSERT_TRUE(input);
    EXPECT_EQ(input->property("text").toString(), c.shown);
  }
}

TEST_F(Widgets, ANumberMayComeFromAnyKeyboard) {
  show("NumberStepper { value: 30; maximum: 59; onChangeRequested: n => note(n) }");
  press({Qt::Key_Tab});
  testing_kit::WindowDriver::compose({}, "৪৫");
  press({Qt::Key_Return});
  EXPECT_EQ(log(), QStringList("45"));
}

// Capitals stand in the middle of the box, whatever the room that a script needs below them.
TEST_F(Widgets, TextStandsInTheMiddleOfItsField) {
  for (const char* text : {"HHH", "H أ", "H हिं"}) {
    for (const int height : {34, 41, 44}) {
      show("BoxedTextField { width: 200; fieldHeight: " + QByteArray::number(height) + "; text: '" +
           text + "' }");
      const QImage picture = testing_kit::waitUntil([&] { return window->isExposed(); })
                                 ? window->grabWindow()
                                 : QImage();
      // The first letter is the H; its stem is the darkest part of the box.
      int top = height, bottom = 0;
      for (int y = 4; y < height - 4; ++y)
        for (int x = 14; x < 20; ++x)
          if (picture.pixelColor(x, y).lightness() < 128) {
            top = std::min(top, y);
            bottom = std::max(bottom, y);
          }
      ASSERT_LT(top, bottom);
      EXPECT_NEAR(top, height - 1 - bottom, 2) << text << " in " << height;
    }
  }
}

TEST_F(Widgets, ABusyButtonTakesNoPresses) {
  show("AppButton { text: 'a'; busy: true; focus: true; onClicked: note('clicked') }");
  press({Qt::Key_Tab, Qt::Key_Return, Qt::Key_Space});
  EXPECT_EQ(log(), QStringList());
}

// The mouse gives some buttons no keyboard, as they act on others.
TEST_F(Widgets, AKeyboardThatHasComeByItselfToWhatActsOnOthersIsSeenBeforeItPresses) {
  show(R"(AppButton { id: page; text: "a"; onClicked: note("page") }
          AppButton { id: others; text: "b"; focusPolicy: Qt.TabFocus; onClicked: note("others") })");
  const auto enter = [&](const QByteArray& button) {
    testing_kit::clickAt(*window, {900, 600});
    evaluate(button + ".forceActiveFocus()");
    testing_kit::deliverEvents();
    press({Qt::Key_Return});
  };
  enter("page");
  EXPECT_EQ(log(), QStringList("page"));
  enter("others");
  EXPECT_EQ(log(), QStringList("page"));
  EXPECT_TRUE(evaluate("others.visualFocus").toBool());
  press({Qt::Key_Return});
  EXPECT_EQ(log(), QStringList({"page", "others"}));
}

// The X server sends the first press again and again. On Wayland the key comes up and down, and
// both are marked.
TEST_F(Widgets, AHeldKeyDoesOneThing) {
  const QByteArray question = "Modals.confirm({title: 'Sure?'}, a => note(a))";
  const struct {
    const char* name;
    QByteArray body;
    Qt::Key key;
    QStringList outcome;
  } cases[] = {
      {"Enter", "AppButton { text: 'a'; onClicked: note('pressed') }", Qt::Key_Return, {"pressed"}},
      {"Space", "AppButton { text: 'a'; onClicked: note('pressed') }", Qt::Key_Space, {"pressed"}},
      {"Enter in a field",
       "AppTextField { label: 'a'; onAccepted: note('sent') }",
       Qt::Key_Return,
       {"sent"}},
      {"what has just opened is not answered",
       "AppButton { text: 'a'; onClicked: " + question + " }",
       Qt::Key_Return,
       {}},
      {"a menu is not chosen from",
       "AnchoredMenuButton { entries: [{value: 1, text: 'a'}]; onSelected: note('chosen') }",
       Qt::Key_Space,
       {}},
      {"Escape closes what is on top",
       "AppButton { text: 'a'; Component.onCompleted: { " + question + "; " + question + " } }",
       Qt::Key_Escape,
       {"undefined"}},
      {"text is written on",
       "AppTextArea { label: 'a'; onTextChanged: note(text.length) }",
       Qt::Key_Return,
       {"1", "2", "3", "4"}},
      {"a blank in a field, too",
       "AppTextField { label: 'a'; onTextChanged: note(text.length) }",
       Qt::Key_Space,
       {"1", "2", "3", "4"}},
      {"but not where the key went down elsewhere",
       "AppButton { text: 'a'; onClicked: area.forceActiveFocus() }"
       " AppTextArea { id: area; label: 'b'; onTextChanged: note(text.length) }",
       Qt::Key_Return,
       {}},
      {"what is sent with Enter is not sent again",
       "TextBox { sends: true; width: 200; onLineCountChanged: note(lineCount) }",
       Qt::Key_Return,
       {"2"}},
  };
  for (const bool isMarked : {false, true}) {
    for (const auto& c : cases) {
      SCOPED_TRACE(std::string(c.name) + (isMarked ? ", marked" : ""));
      ASSERT_NO_FATAL_FAILURE(show(c.body));
      if (ui::openPopups(*window).isEmpty())
        press({Qt::Key_Tab});
      else
        settle();
      const QString text = c.key == Qt::Key_Space    ? " "
                           : c.key == Qt::Key_Return ? "\r"
                                                     : QString();
      const auto send = [&](QEvent::Type type, bool again) {
        QKeyEvent event(type, c.key, {}, text, again);
        QCoreApplication::sendEvent(window, &event);
      };
      send(QEvent::KeyPress, false);
      settle();
      for (int i = 0; i < 3; ++i) {
        if (isMarked) send(QEvent::KeyRelease, true);
        send(QEvent::KeyPress, isMarked);
      }
      send(QEvent::KeyRelease, false);
      settle();
      EXPECT_EQ(log(), c.outcome);
    }
  }
}

TEST_F(Widgets, WhatWasTakenBackComesAgainOnAnArabicKeyboard) {
  const platform::LetterKeys letters;
  show("AppTextArea { label: 'a'; onTextChanged: note(text) }");
  press({Qt::Key_Tab, Qt::Key_H});
  const auto strike = [&](int key, Qt::KeyboardModifiers held) {
    constexpr int place = 52;
    for (const auto type : {QEvent::KeyPress, QEvent::KeyRelease})
      QWindowSystemInterface::handleExtendedKeyEvent(window, type, key, held, place, 0, 0);
    settle();
  };
  strike(0x626, Qt::ControlModifier);
  strike(Qt::Key_AsciiTilde, Qt::ControlModifier | Qt::ShiftModifier);
  EXPECT_EQ(log(), QStringList({"h", "", "h"}));
}

TEST_F(Widgets, AKeyThatCameUpInAnotherProgramIsNotHeld) {
  show("AppButton { text: 'a'; onClicked: note('pressed') }");
  press({Qt::Key_Tab});
  QTest::keyPress(window, Qt::Key_Return);
  {
    QWindow other;
    other.show();
    other.requestActivate();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&other));
    QShortcutEvent own(QKeySequence(Qt::ALT | Qt::Key_O), 1);
    QCoreApplication::sendEvent(&other, &own);  // as in the window for files
  }
  window->requestActivate();
  ASSERT_TRUE(QTest::qWaitForWindowActive(window));
  press({Qt::Key_Return});
  EXPECT_EQ(log().size(), 2);
}

TEST_F(Widgets, OnlyTheLeftMouseButtonPresses) {
  show(R"(AppButton { text: "one"; width: 100; height: 40; onClicked: note("button") }
          AppCheckBox { text: "two"; width: 100; height: 40; onToggled: note("box") })");
  for (const auto button : {Qt::RightButton, Qt::MiddleButton, Qt::LeftButton})
    for (const int y : {20, 60}) testing_kit::clickAt(*window, {12, y}, button);
  EXPECT_EQ(log(), (QStringList{"button", "box"}));
}

TEST_F(Widgets, ADoubleClickPressesOnceUnlessEachClickCounts) {
  const std::pair<const char*, int> cases[] = {{"false", 1}, {"true", 2}};
  for (const auto& [rapid, presses] : cases) {
    show(QByteArray("AppButton { text: 'a'; onClicked: note('clicked'); rapid: ") + rapid + "}");
    QTest::lastMouseTimestamp += 1000;  // after the one before
    QTest::mouseDClick(window, Qt::LeftButton, {}, {20, 20});
    EXPECT_EQ(log().size(), presses) << rapid;
  }
}

// Slow hands take longer than Qt allows for a double click, and trembling ones move further.
TEST_F(Widgets, TheSecondHalfOfADoubleClickPressesNothingElse) {
  const auto click = [&](int pause, QPoint place) {
    QTest::lastMouseTimestamp += pause - 500;  // which Qt has added
    QTest::mouseClick(window, Qt::LeftButton, {}, place);
  };
  const struct {
    int pause, way;
    const char* answer;
  } cases[] = {{150, 0, "visible = false"},
               {150, 9, "visible = false"},
               {550, 0, "visible = false"},
               {550, 9, "visible = false"},
               {550, 0, "enabled = false"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(std::to_string(c.pause) + " ms, " + std::to_string(c.way) + " px, " + c.answer);
    show(
        "Item { width: 100; height: 40;"
        "  AppButton { anchors.fill: parent; text: 'Cancel'; onClicked: note(text) }"
        "  AppButton { anchors.fill: parent; text: 'Join'; onClicked: { note(text); " +
        QByteArray(c.answer) + " } } }");
    click(2000, {20, 20});
    click(c.pause, {20 + c.way, 20});
    EXPECT_EQ(log(), QStringList("Join"));
    click(2000, {20, 20});
    EXPECT_EQ(log(), QStringList({"Join", "Cancel"}));
  }
  show(
      "AnchoredMenuButton { onSelected: v => note(v);"
      "  entries: [{value: 1, text: 'Edit'}, {value: 2, text: 'Delete'}] }");
  click(2000, {18, 34});
  settle();
  click(150, {18, 49});
  EXPECT_EQ(log(), QStringList());
  click(2000, {18, 49});
  EXPECT_EQ(log(), QStringList("1"));
  // Whoever goes on to the next button means that one.
  show(
      "Row { AppButton { width: 50; height: 40; text: 'Pen'; onClicked: note(text) }"
      "  AppButton { width: 50; height: 40; text: 'Line'; onClicked: note(text) } }");
  click(2000, {45, 20});
  click(150, {54, 20});
  EXPECT_EQ(log(), QStringList({"Pen", "Line"}));
}

// What has the keyboard comes wholly into sight otherwise.
TEST_F(Widgets, AButtonStaysBelowThePointerThatHoldsItDown) {
  show(
      "Flickable { id: view; width: 200; height: 100; contentHeight: 400;"
      "  KeyboardSight { view: view }"
      "  AppButton { y: 90; width: 200; height: 40; text: 'Save'; onClicked: note(text) } }");
  QTest::mousePress(window, Qt::LeftButton, {}, {20, 95});
  testing_kit::rest();
  QTest::mouseMove(window, {21, 95});
  QTest::mouseRelease(window, Qt::LeftButton, {}, {21, 95});
  EXPECT_EQ(log(), QStringList("Save"));
}

TEST_F(Widgets, AMenuIsWalkedWithTheKeyboard) {
  const struct {
    const char* name;
    std::initializer_list<Qt::Key> keys;
    const char* chosen;
  } cases[] = {{"the first row has the keyboard", {}, "1"},
               {"the end", {Qt::Key_End}, "5"},
               {"round the end", {Qt::Key_Up}, "5"},
               {"and back", {Qt::Key_End, Qt::Key_Down}, "1"},
               {"home", {Qt::Key_End, Qt::Key_Home}, "1"},
               {"a letter", {Qt::Key_C}, "3"},
               {"the same letter again", {Qt::Key_C, Qt::Key_C}, "4"},
               {"several letters", {Qt::Key_C, Qt::Key_O}, "4"}};
  for (const auto& c : cases) {
    SCOPED_TRACE(c.name);
    show(
        "AnchoredMenuButton { id: b; onSelected: v => note(v); entries: [{section: 'Head'}, "
        "{value: 1, text: 'Add'}, {value: 2, text: 'Blocked', enabled: false}, {separator: true}, "
        "{value: 3, text: 'Cancel'}, {value: 4, text: 'Copy'}, {value: 5, text: 'Delete'}] }");
    press({Qt::Key_Tab, Qt::Key_Return});
    settle();
    press(c.keys);
    press({Qt::Key_Return});
    EXPECT_EQ(log(), QStringList(c.chosen));
    settle();
    EXPECT_TRUE(window->activeFocusItem()->property("menuOpen").isValid());
  }
}

TEST_F(Widgets, TheSecondHalfOfADoubleClickDoesNotCloseWhatTheFirstOpened) {
  show("AppButton { text: 'a'; onClicked: Modals.confirm({title: 'Sure?'}, a => note(a)) }");
  auto* const style = QGuiApplication::styleHints();
  const int usual = style->mouseDoubleClickInterval();
  style->setMouseDoubleClickInterval(60'000);
  QTest::lastMouseTimestamp += 100'000;  // long after the last test's
  const auto click = [&] { testing_kit::clickAt(*window, {20, 20}); };
  click();
  settle();
  click();
  settle();
  EXPECT_EQ(log(), QStringList());
  style->setMouseDoubleClickInterval(usual);
  settle();
  settle();
  click();
  EXPECT_TRUE(testing_kit::waitUntil([&] { return log() == QStringList("undefined"); }));
}

TEST_F(Widgets, APageCannotTakeTheKeyboardFromUnderADialog) {
  show(
      "AppButton { id: b; objectName: 'behind'; text: 'a'; onClicked: note('behind') }"
      "Timer { interval: 500; running: true; onTriggered: { b.forceActiveFocus(); note('tried') } "
      "}");
  auto future = ui::showAppConfirm("Sure?", "", "Yes");
  EXPECT_TRUE(testing_kit::waitUntil([&] { return log() == QStringList("tried"); }));
  settle();
  press({Qt::Key_Return});
  EXPECT_TRUE(testing_kit::waitUntil([&] { return future.isFinished(); }));
  EXPECT_EQ(log(), QStringList("tried"));
}

TEST_F(Widgets, ADialogHasTheKeyboardAgainAfterAnotherWindow) {
  show("AppButton { text: 'a'; focus: true; onClicked: note('behind') }");
  press({Qt::Key_Tab});
  auto future = ui::showAppConfirm("Sure?", "", "Yes");
  settle();
  {
    QWindow chooser;
    chooser.show();
    chooser.requestActivate();
    ASSERT_TRUE(QTest::qWaitForWindowActive(&chooser));
  }
  window->requestActivate();
  ASSERT_TRUE(QTest::qWaitForWindowActive(window));
  press({Qt::Key_Return});
  EXPECT_TRUE(testing_kit::waitUntil([&] { return future.isFinished(); }));
  EXPECT_EQ(log(), QStringList());
}

// As a form is while it is sent.
TEST_F(Widgets, WhatIsDisabledForAWhileInADialogHasTheKeyboardAgain) {
  show(
      "QtObject { id: form; objectName: 'form'; property bool busy: false }"
      "Component { id: content; AppModal { title: 'Edit'; unsaved: true;"
      "  AppTextField { objectName: 'field'; enabled: !form.busy } } }"
      "AppButton { text: 'a'; focus: true; onClicked: Modals.show(content, {}, () => {}) }");
  press({Qt::Key_Return});
  settle();
  auto* const form = window->findChild<QObject*>("form");
  auto* const field = window->findChild<QQuickItem*>("field");
  ASSERT_TRUE(field);
  for (const bool asksToLeave : {false, true}) {
    field->forceActiveFocus();
    testing_kit::deliverEvents();
    form->setProperty("busy", true);
    settle();
    EXPECT_FALSE(field->hasActiveFocus());
    if (asksToLeave) press({Qt::Key_Escape});
    settle();
    form->setProperty("busy", false);
    settle();
    if (asksToLeave) press({Qt::Key_Escape});
    EXPECT_TRUE(testing_kit::waitUntil([&] { return field->hasActiveFocus(); })) << asksToLeave;
  }
}

TEST_F(Widgets, ADialogThatEndsByItselfTakesTheQuestionWhetherToLeaveItAlong) {
  show(
      "QtObject { id: form; objectName: 'form'; signal sent() }"
      "Component { id: content; AppModal { id: modal; title: 'Edit'; unsaved: true;"
      "  Connections { target: form; function onSent() { modal.finished('sent') } } } }"
      "AppButton { text: 'a'; focus: true;"
      "  onClicked: Modals.show(content, {}, answer => note(answer)) }");
  const std::function<void()> questions[] = {
      [&] { press({Qt::Key_Escape}); },
      // As the window's cross does.
      [] { ui::Modals::instance().askToLeave(ui::ModalCause::User, [](bool) {}); }};
  for (const auto& ask : questions) {
    press({Qt::Key_Return});
    settle();
    ask();
    settle();
    EXPECT_EQ(ui::openPopups(*window).size(), 2);
    QMetaObject::invokeMethod(window->findChild<QObject*>("form"), "sent");
    EXPECT_TRUE(testing_kit::waitUntil([&] { return ui::openPopups(*window).isEmpty(); }));
  }
  EXPECT_EQ(log(), QStringList({"sent", "sent"}));
}

TEST_F(Widgets, TheWheelLeadsToHiddenTabs) {
  show("AppTabs { width: 160; labels: ['first tab', 'second tab', 'third tab', 'fourth tab'] }");
  testing_kit::deliverEvents();
  const auto items = window->findChildren<QQuickItem*>();
  const auto strip = std::ranges::find_if(
      items, [](const QQuickItem* item) { return item->inherits("QQuickFlickable"); });
  ASSERT_NE(strip, items.end());
  EXPECT_EQ((*strip)->property("contentX").toDouble(), 0);
  turnWheel({80, 20});
  EXPECT_GT((*strip)->property("contentX").toDouble(), 0);
}

TEST_F(Widgets, TheWheelTurnsWhatLiesOnTop) {
  const char* const covers[] = {"dim: true", "dim: false", "modal: false"};
  for (const QByteArray cover : covers) {
    SCOPED_TRACE(cover.toStdString());
    show(
        "AppPopup { width: 600; height: 600; visible: true; contentItem: Flickable {"
        "  objectName: 'below'; contentHeight: 3000 } }"
        "AppPopup { id: above; width: 300; height: 300;" +
        cover +
        "; contentItem: Flickable {"
        "  objectName: 'above'; contentHeight: 3000 } }"
        "Timer { running: true; interval: 1; onTriggered: above.open() }");
    settle();
    turnWheel({100, 100});
    EXPECT_TRUE(testing_kit::waitUntil([&] { return scrolled("above") > 0; }));
    EXPECT_EQ(scrolled("below"), 0);
  }
}

TEST_F(Widgets, TheWheelScrollsAFormAlsoOverAFieldWhoseLinesAreAllInSight) {
  show(
      "Flickable { objectName: 'form'; width: 400; height: 300; contentHeight: 3000;"
      "  AppTextArea { width: 300; text: 'a\\nb\\nc\\nd\\ne\\nf\\ng' } }");
  settle();
  turnWheel({100, 60});
  EXPECT_TRUE(testing_kit::waitUntil([&] { return scrolled("form") > 0; }));
}

TEST_F(Widgets, AMessageAboveAnUnsavedDialogIsNoPressBesideIt) {
  show(
      "Component { id: form; Item { property bool unsaved: true; signal finished(var answer);"
      "  height: 200 } }"
      "AppButton { text: 'a'; onClicked: Modals.show(form, {}, () => note('closed')) }");
  press({Qt::Key_Tab, Qt::Key_Return});
  testing_kit::waitUntil([&] { return ui::openPopups(*window).size() == 1; });
  settle();
  bool copied = false;
  ui::Toasts::instance().show("saved", 60'000, {"Copy", [&] { copied = true; }});
  settle();
  const auto* toast = ui::openPopups(*window).first();
  const QPointF button(toast->width() - 30, toast->height() / 2);
  testing_kit::clickAt(*window, toast->mapToScene(button).toPoint());
  EXPECT_TRUE(copied);
  settle();
  EXPECT_EQ(ui::openPopups(*window).size(), 1);
  EXPECT_EQ(log(), QStringList());
}

TEST_F(Widgets, AMessageStandsAboveADialogAlsoWhenAnotherOneHasClosed) {
  show("AppButton { text: 'a' }", 500);
  auto below = ui::showAppConfirm("Leave?", "", "Yes");
  auto above = ui::showAppConfirm("Sure?", "", "Yes");
  settle();
  ui::Toasts::instance().show("saved", 60'000);
  const auto covers = [&] {
    const auto popups = ui::openPopups(*window);
    const auto* const toast = popups.first();
    return popups.size() == 1 || popups[1]->y() < toast->y() + toast->height();
  };
  EXPECT_TRUE(testing_kit::waitUntil([&] { return !covers(); }));
  press({Qt::Key_Escape});
  ASSERT_TRUE(testing_kit::waitUntil(
      [&] { return above.isFinished() && ui::openPopups(*window).size() == 2; }));
  settle();
  EXPECT_FALSE(covers());
  EXPECT_FALSE(below.isFinished());
  ui::Toasts::instance().hide();
}

TEST_F(Widgets, AMessageGivesWayToTheBarOfAPageThatOpens) {
  show("AppButton { text: 'a' }", 500);
  auto& toasts = ui::Toasts::instance();
  toasts.show("saved", 60'000);
  settle();
  const auto* toast = ui::openPopups(*window).first();
  const auto usual = toast->y();
  toasts.setBottomOffset(toasts.bottomOffset() + 60);
  EXPECT_TRUE(testing_kit::waitUntil([&] {
    window->update();
    return toast->y() == usual - 60;
  }));
  toasts.setBottomOffset(toasts.bottomOffset() - 60);
  toasts.hide();
}

TEST_F(Widgets, WhatMustBeReadFollowsWhatMustBeRead) {
  auto& toasts = ui::Toasts::instance();
  QStringList read;
  const auto reader =
      QObject::connect(&toasts, &ui::Toasts::changed, [&] { read += toasts.message(); });
  toasts.showInTurn("removed", 60'000);
  toasts.showInTurn("not sent", 50);
  toasts.showInTurn("not sent", 50);
  toasts.show("saved", 60'000, {"Copy", [] {}});
  ui::showAppToast("passing", 50);
  ASSERT_TRUE(testing_kit::waitUntil([&] { return read.size() == 3; }));
  toasts.act();
  EXPECT_TRUE(testing_kit::waitUntil([&] { return read.size() == 5; }));
  EXPECT_EQ(read, (QStringList{"removed", "passing", "removed", "not sent", "saved"}));
  QObject::disconnect(reader);
  toasts.hide();
}

TEST_F(Widgets, AQuestionIsAnsweredByClosingItAndNotByLeavingItsPage) {
  show("");
  for (const bool isLeft : {false, true}) {
    const auto answer = ui::showAppNotice("Sure?", "Really?");
    settle();
    if (isLeft)
      ui::Modals::instance().leavePage();
    else
      QTest::keyClick(window, Qt::Key_Escape);
    ASSERT_TRUE(testing_kit::waitUntil([&] { return answer.isFinished(); }));
    EXPECT_EQ(answer.isCanceled(), isLeft);
  }
}

TEST_F(Widgets, AMistakeInAnAnswerReachesTheLog) {
  show("");
  static QStringList messages;
  messages.clear();
  auto* const before = qInstallMessageHandler(
      [](QtMsgType, const QMessageLogContext&, const QString& text) { messages += text; });
  QQmlExpression ask(qmlContext(window), window,
                     "Modals.confirm({title: 'Sure?'}, () => { nobody.knows(); })");
  ask.evaluate();
  settle();
  ui::Modals::instance().leavePage();
  EXPECT_TRUE(testing_kit::waitUntil([&] { return !messages.filter("nobody").isEmpty(); }));
  qInstallMessageHandler(before);
}

TEST_F(Widgets, WhatLiesBelowAClosedMenuOrDialogTakesTheNextPress) {
  const struct {
    const char* name;
    const char* popup;
    const char* open;
  } kinds[] = {
      {"a menu", "AnchoredMenu { id: p; entries: [{ value: 1, text: 'One' }] }", "p.openAt(far)"},
      {"a dialog", "AppDialog { id: p; Item { width: 200; height: 100 } }", "p.open()"},
      {"a select", "AppSelect { id: p; model: ['One', 'Two'] }",
       "p.box.forceActiveFocus(), p.box.popup.open()"},
  };
  for (const auto& kind : kinds) {
    for (const bool finger : {false, true}) {
      SCOPED_TRACE(std::string(kind.name) + (finger ? ", a finger" : ", the mouse"));
      show(QByteArray(
               "AppButton { id: b; text: 'Below'; onClicked: note(text) } Item { id: far; x: 500;"
               "  y: 400; width: 9; height: 9 }") +
           kind.popup);
      const auto open = [&] {
        evaluate(kind.open);
        settle();
        // Until a press beside it closes it.
        ASSERT_TRUE(testing_kit::waitUntil([&] { return evaluate("p.settled ?? true").toBool(); }));
      };
      const auto click = [&] { pressAt({20, 15}, finger); };
      open();
      press({Qt::Key_Escape});
      click();
      EXPECT_EQ(log(), QStringList("Below"));
      open();
      click();
      EXPECT_TRUE(testing_kit::waitUntil([&] { return ui::openPopups(*window).isEmpty(); }));
      EXPECT_EQ(log(), QStringList("Below")) << "this one only closes it";
    }
  }
}

// It comes up when the menu has gone, which hears nothing of that.
TEST_F(Widgets, AMenuThatASlowFingerHasClosedCanBeClosedAgain) {
  show(
      "Item { id: far; width: 9; height: 9 }"
      "AnchoredMenu { id: menu; entries: [{value: 1, text: 'a'}] }");
  for (const int finger : {1, 2}) {
    evaluate("menu.openAt(far)");
    ASSERT_TRUE(testing_kit::waitUntil([&] { return evaluate("menu.settled").toBool(); }));
    touch().press(finger, {500, 400});
    touch().move(finger, {501, 400});
    EXPECT_TRUE(testing_kit::waitUntil([&] { return !evaluate("menu.visible").toBool(); }))
        << finger;
    touch().release(finger, {501, 400});
  }
}

// It takes them for gestures of its own, and nobody hears of them again.
TEST_F(Widgets, AMenuCanBeClosedAfterTheDesktopHasTakenAFinger) {
  show(
      "Item { id: far; width: 9; height: 9 }"
      "AnchoredMenu { id: menu; dismissible: false; entries: [{value: 1, text: 'a'}] }");
  evaluate("menu.openAt(far)");
  touch().press(1, {500, 400});
  QWindowSystemInterface::handleTouchCancelEvent(window, screen.get());
  evaluate("menu.dismissible = true");
  ASSERT_TRUE(testing_kit::waitUntil([&] { return evaluate("menu.settled").toBool(); }));
  touch().press(2, {500, 400});
  EXPECT_TRUE(testing_kit::waitUntil([&] { return !evaluate("menu.visible").toBool(); }));
  touch().release(2, {500, 400});
}

TEST_F(Widgets, APressOnAnOpenSelectClosesIt) {
  for (const bool finger : {false, true}) {
    SCOPED_TRACE(finger ? "a finger" : "the mouse");
    show("AppSelect { model: ['One', 'Two'] }");
    pressAt({20, 15}, finger);
    EXPECT_TRUE(testing_kit::waitUntil([&] { return ui::openPopups(*window).size() == 1; }));
    settle();
    pressAt({20, 15}, finger);
    settle();
    EXPECT_TRUE(ui::openPopups(*window).isEmpty());
  }
}

TEST_F(Widgets, APressBesideASelectInADialogLeavesTheDialogOpen) {
  for (const bool finger : {false, true}) {
    SCOPED_TRACE(finger ? "a finger" : "the mouse");
    show("AppDialog { id: dialog; AppSelect { id: select; model: ['One', 'Two'] } }");
    evaluate("dialog.open()");
    ASSERT_TRUE(testing_kit::waitUntil([&] { return evaluate("dialog.settled").toBool(); }));
    evaluate("select.box.popup.open()");
    settle();
    pressAt({3, 3}, finger);
    EXPECT_TRUE(
        testing_kit::waitUntil([&] { return !evaluate("select.box.popup.visible").toBool(); }));
    EXPECT_TRUE(evaluate("dialog.opened").toBool());
  }
}

// Whoever mutes himself there, and misses, is heard.
TEST_F(Widgets, AScrollBarLeavesADialogsSwitchesTheirWholeWidth) {
  show(
      "AppDialog { id: dialog; AppSwitch { id: one; x: parent.width - width;"
      "onToggleRequested: note('turned') } Item { width: 1; height: 2000 } }");
  evaluate("dialog.open()");
  settle();
  const auto edge = evaluate("one.mapToItem(null, one.width - 2, one.height / 2)").toPointF();
  testing_kit::clickAt(*window, edge.toPoint());
  EXPECT_EQ(log(), QStringList("turned"));
}

// What a Loader or a list takes away is deleted a turn later, and a press may come before that.
TEST_F(Widgets, WhatIsOpenGoesAtOnceWithThePlaceThatOpenedIt) {
  const struct {
    const char* name;
    const char* open;
    const char* popup;
  } kinds[] = {
      {"a menu", "p.openAt(row)", "AnchoredMenu { id: p; entries: [{ value: 1, text: 'One' }] }"},
      {"a dialog", "p.open()", "AppDialog { id: p; Item { width: 200; height: 100 } }"},
      {"a select", "p.box.popup.open()", "AppSelect { id: p; model: ['a', 'b'] }"},
      {"a notice", "p.open()", "TopNotice { id: p; y: 300; contentItem: AppText { text: 'a' } }"},
      {"an explanation", "p.open()", "AppToolTip { id: p; delay: 0; text: 'Close' }"},
  };
  const struct {
    const char* name;
    const char* place;
    const char* row;
    const char* leave;
  } places[] = {
      {"a Loader", "Loader { id: place; sourceComponent: ", "place.item", "place.active = false"},
      {"a list", "Repeater { id: place; model: 1; delegate: ", "place.itemAt(0)",
       "place.model = 0"},
  };
  for (const auto& place : places) {
    for (const auto& kind : kinds) {
      SCOPED_TRACE(std::string(kind.name) + " in " + place.name);
      show(QByteArray("AppButton { text: 'Below'; onClicked: note(text) }") + place.place +
           "Item { id: row; width: 300; height: 40; function open() { " + kind.open + " } " +
           kind.popup + "} }");
      evaluate(QByteArray(place.row) + ".open()");
      EXPECT_FALSE(ui::openPopups(*window).isEmpty());
      evaluate(place.leave);
      EXPECT_TRUE(ui::openPopups(*window).isEmpty());
      testing_kit::clickAt(*window, {20, 15});
      QTest::keyClick(window, Qt::Key_Escape);
      EXPECT_EQ(log(), QStringList("Below"));
    }
  }
}

TEST_F(Widgets, AMenuSkipsWhatCannotBeChosen) {
  show(
      "AnchoredMenuButton { onSelected: v => note(v); entries: () => [{value: 1, text: 'a'}, "
      "{value: 2, text: 'b', enabled: false}, {separator: true}, {value: 3, text: 'c'}] }");
  press({Qt::Key_Tab, Qt::Key_Space});
  settle();
  press({Qt::Key_Down, Qt::Key_Return});
  EXPECT_EQ(log(), QStringList("3"));
  settle();
  press({Qt::Key_Space});
  settle();
  press({Qt::Key_Escape});
  EXPECT_EQ(log(), QStringList("3"));
  settle();
  // It begins at its top again, not where somebody chose last.
  press({Qt::Key_Space});
  settle();
  press({Qt::Key_Return});
  EXPECT_EQ(log(), QStringList({"3", "1"}));
}

TEST_F(Widgets, AMenuHasNoGapsBetweenItsEntries) {
  show(
      "AnchoredMenuButton { entries: [{value: 1, text: 'Blur my background', checked: false}, "
      "{value: 2, text: 'Video Settings'}] }");
  press({Qt::Key_Tab, Qt::Key_Space});
  settle();
  const auto* row = window->activeFocusItem();
  EXPECT_EQ(row->parentItem()->height(), row->height());
}

TEST_F(Widgets, AConfirmationAnswersOnce) {
  const struct {
    const char* name;
    std::initializer_list<Qt::Key> keys;
    std::optional<bool> answer;
  } cases[] = {{"the question's button has the focus", {Qt::Key_Return}, true},
               {"cancel", {Qt::Key_Backtab, Qt::Key_Return}, false},
               {"dismissed", {Qt::Key_Escape}, std::nullopt}};
  for (const int width : {1000, 500}) {
    show("", width);
    for (const auto& c : cases) {
      SCOPED_TRACE(c.name);
      auto future = ui::showAppConfirm("Leave?", "Really?", "Leave");
      settle();
      EXPECT_FALSE(future.isFinished());
      press(c.keys);
      ASSERT_TRUE(testing_kit::waitUntil([&] { return future.isFinished(); }));
      EXPECT_EQ(future.result(), c.answer);
      EXPECT_EQ(future.resultCount(), 1);
      settle();
    }
  }
}

// Many press Enter for the red button, and would believe that it was done.
TEST_F(Widgets, ARedQuestionShowsThatEnterCancelsBeforeItDoes) {
  show("");
  testing_kit::clickAt(*window, {3, 3});
  auto future = ui::showAppConfirm("Remove?", "", "Remove", ui::AppModalKind::Destructive);
  testing_kit::rest();
  EXPECT_TRUE(window->activeFocusItem()->property("visualFocus").toBool());
  press({Qt::Key_Return});
  settle();
  EXPECT_FALSE(future.isFinished());
  press({Qt::Key_Return});
  ASSERT_TRUE(testing_kit::waitUntil([&] { return future.isFinished(); }));
  EXPECT_EQ(future.result(), false);
}

// It opens in the middle of the window, perhaps right below the pointer. Whoever has read it means
// it.
TEST_F(Widgets, ARedQuestionIsNotAnsweredWhereItWasAskedFor) {
  show(
      "AppButton { width: 1000; height: 700; text: 'Delete'; onClicked: Modals.confirm({"
      "  title: 'Delete?', confirmLabel: 'Yes', kind: AppModalKind.Destructive }, note) }");
  const testing_kit::WindowDriver driver(*window);
  const auto click = [&](int pause, QPoint place) {
    testing_kit::clickAt(*window, place, Qt::LeftButton, pause);
    settle();
  };
  click(2000, {3, 3});
  const QPoint yes = driver.find("Yes")->mapToScene({9, 9}).toPoint();
  press({Qt::Key_Escape});
  settle();
  click(2000, yes);
  click(1000, yes);
  EXPECT_EQ(log(), QStringList("undefined"));
  click(500, yes);
  EXPECT_EQ(log(), QStringList({"undefined", "true"}));
}

TEST_F(Widgets, ADialogEndsWithItsWindowOrWithoutOne) {
  EXPECT_EQ(ui::showAppConfirm("a", "b", "c").result(), std::nullopt);
  show("");
  auto future = ui::showAppConfirm("a", "b", "c");
  settle();
  engine.reset();
  ASSERT_TRUE(testing_kit::waitUntil([&] { return future.isFinished(); }));
  EXPECT_EQ(future.result(), std::nullopt);
}

TEST_F(Widgets, ATextPromptGivesTrimmedTextOnly) {
  show("");
  auto future = ui::showAppTextInput({.title = "Name", .label = "Name", .initialValue = "  "});
  settle();
  press({Qt::Key_Return});
  EXPECT_FALSE(future.isFinished());
  press({Qt::Key_End, Qt::Key_A, Qt::Key_Space, Qt::Key_Return});
  ASSERT_TRUE(testing_kit::waitUntil([&] { return future.isFinished(); }));
  EXPECT_EQ(future.result(), "a");
}

TEST_F(Widgets, APressBesideAPromptLeavesWhatIsTyped) {
  show("");
  auto* const style = QGuiApplication::styleHints();
  const int usual = style->mouseDoubleClickInterval();
  style->setMouseDoubleClickInterval(1);
  auto future = ui::showAppTextInput({.title = "Name", .label = "Name"});
  settle();
  press({Qt::Key_A});
  const auto pressBeside = [&] {
    testing_kit::clickAt(*window, {3, 3});
    settle();
  };
  pressBeside();
  press({Qt::Key_Escape});  // back from the question whether to give it up
  settle();
  EXPECT_FALSE(future.isFinished());
  press({Qt::Key_Backspace});
  pressBeside();
  EXPECT_TRUE(testing_kit::waitUntil([&] { return future.isFinished(); }));
  EXPECT_EQ(future.result(), std::nullopt);
  style->setMouseDoubleClickInterval(usual);
}

TEST_F(Widgets, AHeldKeySendsOnceAndClosesOneThing) {
  show("AppTextField { label: 'a'; onAccepted: note('sent') }");
  const auto hold = [&](Qt::Key key) {
    press({key});
    settle();
    QKeyEvent again(QEvent::KeyPress, key, {}, {}, true);
    QCoreApplication::sendEvent(window, &again);
    settle();
  };
  press({Qt::Key_Tab});
  hold(Qt::Key_Return);
  EXPECT_EQ(log(), QStringList("sent"));

  auto future = ui::showAppTextInput({.title = "Name", .label = "Name"});
  settle();
  press({Qt::Key_A});
  hold(Qt::Key_Escape);  // asks whether to give it up, and goes on asking
  press({Qt::Key_Escape});
  settle();
  press({Qt::Key_Backspace, Qt::Key_Escape});
  EXPECT_TRUE(testing_kit::waitUntil([&] { return future.isFinished(); }));
}

TEST_F(Widgets, TheNewestToastReplacesTheOldAndStaysItsOwnTime) {
  auto& toasts = ui::Toasts::instance();
  ui::showAppToast("first", 50);
  toasts.setBottomOffset(84);
  ui::showAppToast("second", 60'000);
  toasts.setBottomOffset(24);
  settle();
  EXPECT_TRUE(toasts.isVisible());
  EXPECT_EQ(toasts.message(), "second");
  EXPECT_EQ(toasts.offset(), 84);
  ui::showAppToast("third", 50);
  ASSERT_TRUE(testing_kit::waitUntil([&] { return !toasts.isVisible(); }));
  toasts.show("with a button", 60'000, {"Copy", [] {}});
  ui::showAppToast("passing", 50);
  EXPECT_EQ(toasts.message(), "passing");
  ASSERT_TRUE(testing_kit::waitUntil([&] { return toasts.message() == "with a button"; }));
  toasts.act();
  EXPECT_FALSE(toasts.isVisible());
  toasts.suppress(true);
  ui::showAppToast("fourth");
  toasts.suppress(false);
  EXPECT_FALSE(toasts.isVisible());
  toasts.suppress(true);
  toasts.showInTurn("not sent", 60'000);
  EXPECT_FALSE(toasts.isVisible());
  toasts.suppress(false);
  EXPECT_TRUE(toasts.isVisible()) << "it must be read";
  toasts.hide();
}

TEST_F(Widgets, WhatWasSaidInAMinimisedWindowIsReadWhenItIsOpened) {
  show("");
  auto& toasts = ui::Toasts::instance();
  window->setWindowStates(Qt::WindowMinimized);
  toasts.showInTurn("removed", 20);
  // Timers come in their order, however busy the machine is.
  bool isLater = false;
  QTimer::singleShot(100, window, [&] { isLater = true; });
  ASSERT_TRUE(testing_kit::waitUntil([&] { return isLater; }));
  EXPECT_TRUE(toasts.isVisible());
  window->setWindowStates(Qt::WindowNoState);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return !toasts.isVisible(); }));
}

TEST_F(Widgets, WhatMustBeReadComesAgainWhenTheUserIsBack) {
  show("");
  auto& toasts = ui::Toasts::instance();
  const auto isGone = [&] { return !toasts.isVisible(); };
  useAnotherProgram(true);
  toasts.showInTurn("removed", 20);
  toasts.show("not sent", 20, {"Copy", [] {}});
  ASSERT_TRUE(testing_kit::waitUntil(isGone)) << "nothing stands there for ever";
  toasts.show("ended", 60'000, {}, "Standup: ended");
  ui::showAppToast("passing", 20);
  ASSERT_TRUE(testing_kit::waitUntil(isGone));
  QStringList read;
  const auto reading =
      QObject::connect(&toasts, &ui::Toasts::changed, [&] { read += toasts.message(); });
  useAnotherProgram(false);
  ASSERT_TRUE(testing_kit::waitUntil([&] { return toasts.message() == "Standup: ended"; }));
  toasts.act();
  EXPECT_EQ(std::exchange(read, {}),
            (QStringList{"removed", "not sent", "Standup: ended", "Standup: ended"}));

  useAnotherProgram(true);
  toasts.showInTurn("1", 20);
  toasts.showInTurn("2", 60'000);
  toasts.showInTurn("3", 60'000);
  ASSERT_TRUE(testing_kit::waitUntil([&] { return toasts.message() == "2"; }));
  read.clear();
  useAnotherProgram(false);
  for (int i = 0; i < 3; ++i) toasts.act();
  QObject::disconnect(reading);
  EXPECT_EQ(read, (QStringList{"1", "2", "3", "3"}));
  useAnotherProgram(true);
  useAnotherProgram(false);
  EXPECT_TRUE(isGone()) << "that was read";

  // Timers come in their order, however busy the machine is.
  toasts.showInTurn("read for long enough", 200);
  bool isLater = false;
  QTimer::singleShot(150, window, [&] { isLater = true; });
  ASSERT_TRUE(testing_kit::waitUntil([&] { return isLater; }));
  useAnotherProgram(true);
  ASSERT_TRUE(testing_kit::waitUntil(isGone));
  useAnotherProgram(false);
  EXPECT_TRUE(isGone());

  useAnotherProgram(true);
  toasts.showInTurn("ended", 20);
  toasts.show("not sent", 60'000, {"Copy", [] {}});
  ASSERT_TRUE(testing_kit::waitUntil([&] { return toasts.message() == "not sent"; }));
  useAnotherProgram(false);
  EXPECT_EQ(toasts.message(), "not sent") << "he comes to press its button";
  toasts.act();
  EXPECT_EQ(toasts.message(), "ended");
  toasts.act();

  // What comes again can be read.
  toasts.show("not sent", 100, {"Copy", [] {}});
  useAnotherProgram(true);
  ASSERT_TRUE(testing_kit::waitUntil(isGone));
  useAnotherProgram(false);
  isLater = false;
  QTimer::singleShot(200, window, [&] { isLater = true; });
  ASSERT_TRUE(testing_kit::waitUntil([&] { return isLater; }));
  EXPECT_EQ(toasts.message(), "not sent");
  EXPECT_FALSE(isGone());
  toasts.act();

  toasts.showInTurn("private", 60'000);
  toasts.setOverlooked(true);
  EXPECT_TRUE(isGone());
  useAnotherProgram(true);
  useAnotherProgram(false);
  EXPECT_TRUE(isGone()) << "the others read it";
  toasts.setOverlooked(false);
  EXPECT_EQ(toasts.message(), "private");
  EXPECT_FALSE(isGone());
  toasts.hide();
}

TEST_F(Widgets, TextsFollowTheLanguage) {
  show(
      "AppText { objectName: 'fixed'; text: Texts.commonCancel }"
      "AppText { objectName: 'template'; text: Texts.room_youLabel('Ada') }");
  const auto text = [&](const char* name) {
    return window->findChild<QObject*>(name)->property("text").toString();
  };
  EXPECT_EQ(text("template"), "Ada (You)");
  l10n::Localization::instance().setChosenLanguage("fr");
  EXPECT_EQ(text("fixed"), "Annuler");
  EXPECT_EQ(text("template"), "Ada (vous)");
}

TEST_F(Widgets, KeysPressedOnTheButtonOfAFieldDoNotChangeItsText) {
  show("AppTextField { objectName: 'field'; password: true; text: 'secret' }");
  press({Qt::Key_Tab, Qt::Key_Tab, Qt::Key_Backspace, Qt::Key_A, Qt::Key_Space});
  const auto* field = window->findChild<QObject*>("field");
  EXPECT_EQ(field->property("text"), "secret");
  EXPECT_FALSE(field->property("input").value<QObject*>()->property("hidden").toBool());
}

TEST_F(Widgets, AClickOnTheEyeOfAPasswordLeavesTheKeyboardToTheText) {
  show("AppTextField { objectName: 'field'; width: 300; password: true; onAccepted: note(text) }");
  const auto* field = window->findChild<QObject*>("field");
  const auto* input = field->property("input").value<QObject*>();
  // Whether one has typed already or not.
  for (const bool typed : {false, true}) {
    if (typed) press({Qt::Key_A});
    testing_kit::clickAt(*window, {278, 22});
    EXPECT_EQ(input->property("hidden").toBool(), typed);
    press({Qt::Key_B});
  }
  press({Qt::Key_Return});
  EXPECT_EQ(log(), QStringList("bab"));
}

TEST_F(Widgets, AMenuClosesWhenItsButtonMovesWithTheWindow) {
  show("AnchoredMenuButton { objectName: 'button'; entries: [{ value: 1, text: 'One' }] }");
  const auto isOpen = [&] {
    return window->findChild<QObject*>("button")->property("menuOpen").toBool();
  };
  press({Qt::Key_Tab, Qt::Key_Return});
  ASSERT_TRUE(isOpen());
  window->resize(420, 700);
  EXPECT_TRUE(QTest::qWaitFor([&] { return !isOpen(); }));
}

TEST_F(Widgets, NothingIsDoneLaterForWhatIsGone) {
  show(
      "Loader { id: place; sourceComponent: Item { function ask() { later.call(); later.call() }"
      "  Later { id: later; onDue: note('due') } } }"
      "AppButton { text: 'a'; onClicked: place.item.ask() }"
      "AppButton { text: 'b'; onClicked: { place.item.ask(); place.active = false } }");
  press({Qt::Key_Tab, Qt::Key_Return, Qt::Key_Tab, Qt::Key_Return});
  EXPECT_EQ(log(), QStringList{"due"});
}

TEST_F(Widgets, AButtonIsNotExplainedOnceItWasPressed) {
  show("AppIconButton { objectName: 'button'; iconName: 'x'; text: 'Close' }");
  const auto explained = [&] {
    return window->findChild<QObject*>("button")->property("explained").toBool();
  };
  press({Qt::Key_Tab});
  EXPECT_TRUE(explained());
  press({Qt::Key_Return});
  EXPECT_FALSE(explained());
}

// On a new page it would lie over what one is looking for.
TEST_F(Widgets, WhatComesUnderARestingPointerIsNotExplained) {
  show("AppIconButton { objectName: 'button'; visible: false; iconName: 'x'; text: 'Close' }");
  auto* const button = window->findChild<QQuickItem*>("button");
  QTest::mouseMove(window, {9, 9});
  button->setVisible(true);
  ASSERT_TRUE(testing_kit::waitUntil([&] { return button->property("hovered").toBool(); }));
  EXPECT_FALSE(button->property("explained").toBool());
  QTest::mouseMove(window, {11, 9});
  EXPECT_TRUE(testing_kit::waitUntil([&] { return button->property("explained").toBool(); }));
}

// It may lie over what one is on the way to.
TEST_F(Widgets, TheExplanationOfWhatHasTheKeyboardGivesWayToTheMouse) {
  show(
      "AppIconButton { iconName: 'x'; text: 'Close' }"
      "AppButton { objectName: 'below'; text: 'Below'; onClicked: note(text) }");
  const auto isShown = [&] { return !ui::openPopups(*window).isEmpty(); };
  press({Qt::Key_Tab});
  ASSERT_TRUE(testing_kit::waitUntil(isShown));
  const auto place = window->findChild<QQuickItem*>("below")->mapToScene({16, 10}).toPoint();
  QTest::mouseMove(window, place);
  ASSERT_TRUE(testing_kit::waitUntil([&] { return !isShown(); }));
  testing_kit::clickAt(*window, place);
  EXPECT_EQ(log(), QStringList("Below"));
}

TEST_F(Widgets, AnExplanationGoesWithItsPage) {
  show(
      "Item { objectName: 'page'; width: 40; height: 40;"
      "  AppIconButton { iconName: 'x'; text: 'Close' } }");
  const auto isShown = [&] { return !ui::openPopups(*window).isEmpty(); };
  press({Qt::Key_Tab});
  ASSERT_TRUE(testing_kit::waitUntil(isShown));
  window->findChild<QQuickItem*>("page")->setVisible(false);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return !isShown(); }));
}
