// The whole page of a meeting, without a mouse.
#include <QAccessible>
#include <QJSValue>

#include "providers/chat/chat_notifier.h"
#include "providers/room_session/room_reconnect_controller.h"
#include "providers/room_session/waiting_list.h"
#include "providers/room_view/room_view.h"
#include "providers/shared_media/shared_media_controller.h"
#include "providers/signals/co_hosts.h"
#include "testing/typist.h"
#include "tools/stage/crowd.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/pages/chat/chat_panel_model.h"
#include "ui/pages/shell/text_input_habits.h"
#include "ui/room/participant_menu/participant_menu_model.h"
#include "ui/widgets/file_choice.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/unsaved.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using providers::RoomPanel;
using testing_kit::waitUntil;

namespace {

class RoomKeyboard : public testing::Test {
 protected:
  explicit RoomKeyboard(QSize size = {1440, 900}, bool host = true)
      : crowd({.people = 3, .cameras = 0, .joins = false, .host = host}),
        driver(crowd.container, size, u"StageRoom/RoomWindow"_s) {}
  void SetUp() override {
    QAccessible::setActive(true);
    testing_kit::await(crowd.gather());
    ASSERT_TRUE(waitUntil([&] { return focusOn(u"Chat"_s); }))
        << walked.join(u", "_s).toStdString();
  }
  static QString nameOf(QQuickItem* item) {
    auto* const face = item ? QAccessible::queryAccessibleInterface(item) : nullptr;
    return face ? face->text(QAccessible::Name) : QString();
  }
  QString focused() { return nameOf(driver.window().activeFocusItem()); }
  // Goes on with Tab until the control of this name is reached.
  bool focusOn(const QString& name) {
    walked.clear();
    for (int i = 0; i < 60 && focused() != name; ++i) {
      driver.press(Qt::Key_Tab);
      walked += focused();
    }
    return focused() == name;
  }
  bool isMarked() {
    auto* const item = driver.window().activeFocusItem();
    return item && item->property("visualFocus").toBool();
  }
  void chooseMore(const QString& entry) {
    ASSERT_TRUE(focusOn(u"More"_s)) << walked.join(u", "_s).toStdString();
    driver.press(Qt::Key_Return);
    ASSERT_TRUE(waitUntil([&] { return focused() != u"More"_s; }));
    for (int i = 0; i < 20 && focused() != entry; ++i) driver.press(Qt::Key_Down);
    ASSERT_EQ(focused(), entry);
    driver.press(Qt::Key_Return);
  }
  // The first one in sight that is made of this QML file.
  QQuickItem* find(const QByteArray& type) const {
    QList<QQuickItem*> items{driver.window().contentItem()};
    for (qsizetype i = 0; i < items.size(); ++i) {
      if (QByteArray(items[i]->metaObject()->className()).startsWith(type + "_QML"))
        return items[i];
      for (auto* const child : items[i]->childItems())
        if (child->isVisible()) items += child;
    }
    return nullptr;
  }
  bool isOpen(RoomPanel panel) {
    return crowd.container.read(providers::roomViewProvider).isOpen(panel);
  }

  Crowd crowd;
  PageDriver driver;
  QStringList walked;
};

class NarrowRoomKeyboard : public RoomKeyboard {
 protected:
  NarrowRoomKeyboard() : RoomKeyboard({420, 800}) {}
};

TEST_F(RoomKeyboard, ReachesNamedAndVisibleControlsInEveryPanel) {
  const auto view = crowd.container.holder(providers::roomViewProvider);
  for (const auto panel : {RoomPanel::participants, RoomPanel::meetingInfo,
                           RoomPanel::meetingOptions, RoomPanel::chat, RoomPanel::settings}) {
    SCOPED_TRACE(static_cast<int>(panel));
    view->open(panel);
    ASSERT_TRUE(isOpen(panel));
    testing_kit::deliverEvents();
    QSet<QQuickItem*> seen;
    bool reachedPanel = false;
    for (int i = 0; i < 80; ++i) {
      driver.press(Qt::Key_Tab);
      auto* const item = driver.window().activeFocusItem();
      ASSERT_TRUE(item);
      if (seen.contains(item)) break;
      seen += item;
      const auto place = item->mapRectToScene(item->boundingRect());
      reachedPanel |= place.left() >= 1080;
      EXPECT_FALSE(nameOf(item).isEmpty())
          << item->metaObject()->className() << " at " << place.x() << "," << place.y();
      EXPECT_TRUE(item->isVisible());
    }
    EXPECT_TRUE(reachedPanel);
  }
}

// Also with the keyboard on the microphone's own button.
TEST_F(RoomKeyboard, TheSpaceBarPressesBrieflyAndTalksWhileItIsHeld) {
  const QString onAir = u"On air — release Space to mute"_s;
  const auto isHeard = [&] {
    return crowd.container.read(providers::roomNotifierProvider).isMicrophoneEnabled();
  };
  ASSERT_TRUE(focusOn(u"Microphone"_s));
  for (const bool isHeld : {true, false, true}) {
    if (isHeard()) driver.press(Qt::Key_Space);
    ASSERT_TRUE(waitUntil([&] { return !isHeard(); }));
    QTest::keyPress(&driver.window(), Qt::Key_Space);
    if (isHeld) EXPECT_TRUE(driver.shows(onAir));
    QTest::keyRelease(&driver.window(), Qt::Key_Space);
    EXPECT_TRUE(waitUntil([&] { return isHeard() != isHeld; }));
    EXPECT_FALSE(driver.find(onAir));
  }
  QTest::keyPress(&driver.window(), Qt::Key_Space);
  ASSERT_TRUE(waitUntil(isHeard));
  QWindow files;
  files.show();
  files.requestActivate();
  EXPECT_TRUE(waitUntil([&] { return !isHeard(); })) << "another window hears the key come up";
}

TEST_F(RoomKeyboard, WhoTypesOnWhenHisFieldHasGoneIsHeardOnlyIfHeHoldsTheSpaceBar) {
  bool wasHeard = false;
  const auto hearing = crowd.container.subscribe(
      providers::roomNotifierProvider,
      [&](const auto*, const auto& room) { wasHeard |= room.isMicrophoneEnabled(); });
  const auto view = crowd.container.holder(providers::roomViewProvider);
  const std::pair<const char*, std::function<void()>> ways[] = {
      {"Escape", [&] { driver.press(Qt::Key_Escape); }},
      {"the host closes the chat",
       [&] { crowd.container.set(providers::chatShowBookmarksOnlyProvider, true); }},
      {"the small window", [&] { crowd.container.set(providers::pipModeProvider, true); }},
      {"a narrow window", [&] { driver.window().resize(420, 800); }}};
  for (const auto& [way, go] : ways) {
    SCOPED_TRACE(way);
    // Its button had the keyboard last, but for the text.
    ASSERT_TRUE(focusOn(u"Microphone"_s));
    driver.click(u"Chat"_s);
    ASSERT_TRUE(waitUntil([&] { return focused() == u"Message everyone…"_s; }));
    wasHeard = false;
    go();
    ASSERT_TRUE(waitUntil([&] { return focused() != u"Message everyone…"_s; }));
    testing_kit::deliverEvents();
    driver.type(u"so it is "_s);
    QTest::keyClick(&driver.window(), Qt::Key_Return);
    testing_kit::deliverEvents();
    EXPECT_FALSE(wasHeard);
    QTest::keyPress(&driver.window(), Qt::Key_Space);
    EXPECT_TRUE(waitUntil([&] { return wasHeard; }));
    QTest::keyRelease(&driver.window(), Qt::Key_Space);
    crowd.container.set(providers::chatShowBookmarksOnlyProvider, false);
    crowd.container.set(providers::pipModeProvider, false);
    view->closeAll();
  }
}

TEST_F(RoomKeyboard, AClickOnAButtonLeavesTheKeyboardWhereItIs) {
  const ui::TextInputHabits habits;
  const auto view = crowd.container.holder(providers::roomViewProvider);
  view->openGroupChat();
  const auto writes = [&] { return focused() == u"Message everyone…"_s; };
  ASSERT_TRUE(waitUntil(writes));
  for (const QString& button :
       {u"Unmute"_s, u"Mute"_s, u"Audio Settings"_s, u"More"_s, u"Leave"_s}) {
    SCOPED_TRACE(button.toStdString());
    driver.click(button);
    testing_kit::deliverEvents();
    if (!writes()) driver.press(Qt::Key_Escape);  // a menu
    ASSERT_TRUE(waitUntil(writes)) << focused().toStdString();
  }
  driver.type(u"so it is"_s);
  EXPECT_EQ(driver.focusedText(), u"so it is"_s);
  testing_kit::clickAt(driver.window(), {300, 300});
  EXPECT_FALSE(writes()) << "the space bar is for talking again";

  view->open(RoomPanel::participants);
  driver.click(u"Unmute my audio"_s);
  driver.click(u"Mute my audio"_s);
  ASSERT_TRUE(driver.shows(u"Unmute my audio"_s));
  EXPECT_FALSE(focused().startsWith(u"Microphone"_s)) << "Enter would press it again";
}

TEST_F(RoomKeyboard, WhoTypesOnInTheSmallWindowIsNotHeard) {
  bool wasHeard = false;
  const auto hearing = crowd.container.subscribe(
      providers::roomNotifierProvider,
      [&](const auto*, const auto& room) { wasHeard |= room.isMicrophoneEnabled(); });
  crowd.container.set(providers::pipModeProvider, true);
  ASSERT_TRUE(waitUntil([&] { return find("MiniControls") != nullptr; }));
  for (const bool hasClicked : {false, true}) {
    if (hasClicked) {
      driver.click(u"Unmute"_s);
      driver.click(u"Mute"_s);
      ASSERT_TRUE(driver.shows(u"Unmute"_s));
      wasHeard = false;
    }
    for (const auto key : {Qt::Key_Tab, Qt::Key_Backtab}) {
      if (hasClicked) driver.press(key);
      driver.press(Qt::Key_Return);
      driver.press(Qt::Key_Space);
      EXPECT_FALSE(wasHeard) << hasClicked;
      EXPECT_TRUE(crowd.container.read(providers::pipModeProvider));
    }
  }
  const auto lookElsewhere = [&] {
    QWindow other;
    other.show();
    other.requestActivate();
    EXPECT_TRUE(QTest::qWaitForWindowActive(&other));
    other.hide();
    driver.activate();
  };
  lookElsewhere();
  for (const QString& control : {u"Microphone"_s, u"Camera"_s}) {
    driver.press(Qt::Key_Tab);
    EXPECT_EQ(focused(), control);
    EXPECT_TRUE(isMarked());
  }
  lookElsewhere();
  EXPECT_NE(focused(), u"Camera"_s) << "who comes back begins anew";
  EXPECT_FALSE(wasHeard);
  driver.press(Qt::Key_Escape);
  EXPECT_FALSE(crowd.container.read(providers::pipModeProvider));
  EXPECT_TRUE(waitUntil([&] { return focused() == u"Chat"_s; })) << "the keyboard is where it was";
}

// Also from the small window, whose menus go when the large one returns.
TEST_F(RoomKeyboard, TheUsersPictureIsChosenAboveTheMeeting) {
  for (const bool mini : {false, true}) {
    crowd.container.set(providers::pipModeProvider, mini);
    auto* const menu = find("ParticipantMenuButton");
    ASSERT_TRUE(menu);
    menu->property("entries").value<QJSValue>().call();
    QMetaObject::invokeMethod(menu, "selected",
                              Q_ARG(QVariant, ui::ParticipantMenuModel::EditProfilePicture));
    EXPECT_TRUE(driver.shows(u"Choose file"_s));
    EXPECT_FALSE(crowd.container.read(providers::pipModeProvider));
    driver.press(Qt::Key_Escape);
    EXPECT_TRUE(waitUntil([&] { return !driver.find(u"Choose file"_s); }));
    EXPECT_TRUE(driver.find(u"Chat"_s));
  }
}

// People go on from where a menu has led them, and choose the same entry once more.
TEST_F(RoomKeyboard, WhatIsAskedForAgainIsShownAgain) {
  const auto view = crowd.container.holder(providers::roomViewProvider);
  const auto chatIsWith = [&](const QString& peer) {
    auto* const panel = find("ChatPanel");
    auto* const chat = panel ? panel->findChild<ui::ChatPanelModel*>() : nullptr;
    if (!chat || chat->peer() != peer) return false;
    chat->select(peer.isEmpty() ? u"u:3"_s : QString());
    return true;
  };
  for (int i = 0; i < 2; ++i) {
    view->openDirectChat(u"u:2"_s);
    EXPECT_TRUE(chatIsWith(u"u:2"_s)) << "a private line would go to everybody";
  }
  for (int i = 0; i < 2; ++i) {
    view->openGroupChat();
    EXPECT_TRUE(chatIsWith({}));
  }
  for (int i = 0; i < 2; ++i) {
    view->openSettings(providers::SettingsSection::audio);
    auto* const settings = find("SettingsPanel");
    ASSERT_TRUE(settings);
    EXPECT_EQ(settings->property("place"), u"audio"_s);
    settings->setProperty("place", QString());
  }
}

TEST_F(RoomKeyboard, OpensAndClosesAPanelAndIsBackOnItsButton) {
  driver.press(Qt::Key_Return);
  ASSERT_TRUE(waitUntil([&] { return isOpen(RoomPanel::chat) && focused() != u"Chat"_s; }));
  // Whoever opens the chat writes at once.
  driver.type(u"hello you"_s);
  EXPECT_EQ(driver.focusedText(), u"hello you"_s);
  driver.press(Qt::Key_Escape);
  EXPECT_TRUE(waitUntil([&] { return !isOpen(RoomPanel::chat); }));
  EXPECT_TRUE(waitUntil([&] { return focused() == u"Chat"_s; })) << focused().toStdString();
  EXPECT_TRUE(ui::Unsaved::any(ui::Unsaved::theWindow)) << "it waits there, but not for ever";
}

TEST_F(NarrowRoomKeyboard, WritesInTheChatOverTheStage) {
  driver.press(Qt::Key_Return);
  ASSERT_TRUE(waitUntil([&] { return isOpen(RoomPanel::chat) && focused() != u"Chat"_s; }));
  driver.type(u"hello you"_s);
  EXPECT_EQ(driver.focusedText(), u"hello you"_s);
  driver.press(Qt::Key_Escape);
  EXPECT_TRUE(waitUntil([&] { return !isOpen(RoomPanel::chat); }));
}

TEST_F(NarrowRoomKeyboard, TheSmallWindowLeavesTheChatAsItIs) {
  driver.press(Qt::Key_Return);
  ASSERT_TRUE(waitUntil([&] { return isOpen(RoomPanel::chat) && focused() != u"Chat"_s; }));
  driver.type(u"hello"_s);
  const QPointer<const QQuickItem> field = driver.window().activeFocusItem();
  const auto isFading = [&] {
    const auto* item = field.data();
    while (item && item->opacity() == 1) item = item->parentItem();
    return item != nullptr;
  };
  for (const bool isQuick : {true, false}) {
    SCOPED_TRACE(isQuick);
    ui::Modals::instance().leavePage();
    crowd.container.set(providers::pipModeProvider, true);
    ASSERT_TRUE(waitUntil([&] { return isQuick ? isFading() : !field->isVisible(); }));
    crowd.container.set(providers::pipModeProvider, false);
    EXPECT_TRUE(waitUntil([&] { return driver.focusedText() == u"hello"_s && !isFading(); }));
  }
}

// What hides the way back goes as soon as nobody but the user himself will take it.
TEST_F(NarrowRoomKeyboard, WhoIsOutOfTheMeetingSeesItAndPressesNothingByTypingOn) {
  const testing_kit::Typist typist;
  const auto reconnecting = crowd.container.holder(providers::roomReconnectControllerProvider);
  driver.press(Qt::Key_Return);
  ASSERT_TRUE(waitUntil([&] { return isOpen(RoomPanel::chat) && focused() != u"Chat"_s; }));
  driver.type(u"so it"_s);
  crowd.client->room->end(media::DisconnectReason::connectionTimeout);
  ASSERT_TRUE(waitUntil([&] { return reconnecting->state().isTrying(); }));
  testing_kit::deliverEvents();
  driver.type(u" is"_s);
  EXPECT_EQ(driver.focusedText(), u"so it is"_s) << "he may be back in a moment";

  reconnecting->stop();
  ASSERT_TRUE(waitUntil([&] { return driver.focusedText() != u"so it is"_s; }));
  for (const auto key : {Qt::Key_Escape, Qt::Key_Space, Qt::Key_Return}) driver.press(key);
  testing_kit::deliverEvents();
  EXPECT_EQ(crowd.service->count(u"/meetings/m1/waiting-room/leave"_s), 0) << "he meant the chat";
  EXPECT_FALSE(isOpen(RoomPanel::chat));
  EXPECT_TRUE(driver.find(u"Rejoin"_s));
  driver.click(u"Chat"_s);
  EXPECT_TRUE(waitUntil([&] { return driver.focusedText() == u"so it is"_s; }));
}

TEST_F(NarrowRoomKeyboard, WhoLooksForSomebodyInTheChatPressesNothingWhenItGoes) {
  const auto reconnecting = crowd.container.holder(providers::roomReconnectControllerProvider);
  driver.press(Qt::Key_Return);
  ASSERT_TRUE(waitUntil([&] { return isOpen(RoomPanel::chat) && focused() != u"Chat"_s; }));
  crowd.client->room->end(media::DisconnectReason::connectionTimeout);
  ASSERT_TRUE(waitUntil([&] { return reconnecting->state().isTrying(); }));
  driver.click(u"New Chat"_s);
  driver.type(u"bo"_s);
  ASSERT_EQ(driver.focusedText(), u"bo"_s);
  reconnecting->stop();
  ASSERT_TRUE(waitUntil([&] { return driver.focusedText() != u"bo"_s; }));
  testing_kit::deliverEvents();
  for (const auto key : {Qt::Key_Space, Qt::Key_Return}) driver.press(key);
  testing_kit::deliverEvents();
  EXPECT_FALSE(isOpen(RoomPanel::chat));
  EXPECT_NE(focused(), u"Chat"_s);
}

// A sheet covers the meeting no further than it has something to show.
TEST_F(NarrowRoomKeyboard, ASheetIsAsHighAsItsPanel) {
  const auto view = crowd.container.holder(providers::roomViewProvider);
  const auto top = [&](const QString& text) {
    const auto* const item = driver.find(text);
    return item ? item->mapToScene({0, 0}).y() : 10'000;
  };
  view->open(RoomPanel::participants);
  EXPECT_TRUE(waitUntil([&] { return top(u"In the Meeting (3)"_s) < 220; }));
  view->open(RoomPanel::meetingInfo);
  EXPECT_TRUE(waitUntil([&] { return top(u"Copy Meeting Info"_s) < 770; }));
  EXPECT_GT(top(u"Design review"_s), 250);
  view->open(RoomPanel::meetingOptions);
  EXPECT_TRUE(waitUntil([&] { return top(u"Share their screen"_s) < 770; }));
  EXPECT_GT(top(u"Design review"_s), 250);
}

TEST_F(RoomKeyboard, AnOpenChatIsThereAgainAfterANarrowWindow) {
  driver.press(Qt::Key_Return);
  ASSERT_TRUE(waitUntil([&] { return isOpen(RoomPanel::chat) && focused() != u"Chat"_s; }));
  for (const QSize size : {QSize(420, 800), QSize(1440, 900)}) {
    driver.window().resize(size);
    ASSERT_TRUE(waitUntil([&] { return driver.window().size() == size; }));
    testing_kit::deliverEvents();
  }
  EXPECT_TRUE(driver.shows(u"To: Everyone"_s));
}

// Its panel is another one then, and has the keyboard.
TEST_F(RoomKeyboard, APrivateConversationStaysOneWhateverTheWindowsSize) {
  const auto chat = [&]() -> ui::ChatPanelModel* {
    auto* const panel = find("ChatPanel");
    return panel ? panel->findChild<ui::ChatPanelModel*>() : nullptr;
  };
  crowd.container.holder(providers::roomViewProvider)->openGroupChat();
  ASSERT_TRUE(waitUntil(chat));
  chat()->select(u"u:2"_s);
  driver.window().resize(420, 800);
  ASSERT_TRUE(waitUntil([&] { return !chat(); }));
  crowd.container.holder(providers::roomViewProvider)->toggle(RoomPanel::chat);
  ASSERT_TRUE(waitUntil(chat));
  EXPECT_EQ(chat()->peer(), u"u:2"_s) << "the button brings it back in the narrow one";
  driver.window().resize(1440, 900);
  ASSERT_TRUE(waitUntil(chat));
  EXPECT_EQ(chat()->peer(), u"u:2"_s);
}

// Three of them have room.
TEST_F(RoomKeyboard, TheTabOfWhomOneWritesToIsInSightAmongMany) {
  const auto view = crowd.container.holder(providers::roomViewProvider);
  for (int person = 2; person < 20; ++person)
    crowd.container.holder(providers::chatNotifierProvider(u"m1"_s))
        ->send({.text = u"Hi"_s, .recipientChatId = u"u:%1"_s.arg(person)});
  const auto isWhole = [](const QQuickItem* tab) {
    const auto* const strip = tab->parentItem()->parentItem();
    const auto place = tab->mapRectToItem(strip, tab->boundingRect()).toRect();
    return strip->boundingRect().contains(place);
  };
  const auto showsTabOf = [&](const QString& chatId) {
    return waitUntil([&] {
      const auto* const any = find("ConversationTab");
      return any && std::ranges::any_of(any->parentItem()->childItems(), [&](const auto* tab) {
               return tab->property("chatId") == chatId && tab->property("selected").toBool() &&
                      isWhole(tab);
             });
    });
  };
  view->openDirectChat(u"u:2"_s);
  EXPECT_TRUE(showsTabOf(u"u:2"_s)) << "the first one is the last";
  view->openDirectChat(u"u:10"_s);
  EXPECT_TRUE(showsTabOf(u"u:10"_s));
  driver.type(u"Hi"_s);
  driver.press(Qt::Key_Return);
  driver.window().grabWindow();  // it goes to the front
  EXPECT_TRUE(showsTabOf(u"u:10"_s)) << "he has written";

  ASSERT_TRUE(focusOn(u"Everyone"_s)) << walked.join(u", "_s).toStdString();
  for (int place = 1; place < 6; ++place) {
    driver.press(place < 4 ? Qt::Key_Tab : Qt::Key_Right);
    const auto* const tab = driver.window().activeFocusItem();
    EXPECT_EQ(tab->property("index"), place);
    EXPECT_TRUE(waitUntil([&] { return isWhole(tab); }));
  }
}

// Both events wait while the program is busy, and come together.
TEST_F(NarrowRoomKeyboard, AnOpenChatStandsBesideTheStageOfAWidenedWindowThatIsPressedAtOnce) {
  driver.press(Qt::Key_Return);
  ASSERT_TRUE(waitUntil([&] { return isOpen(RoomPanel::chat) && focused() != u"Chat"_s; }));
  driver.window().resize(1440, 900);
  testing_kit::clickAt(driver.window(), {720, 300});
  EXPECT_TRUE(driver.shows(u"To: Everyone"_s));
  EXPECT_TRUE(isOpen(RoomPanel::chat));
}

TEST_F(RoomKeyboard, TheSmallWindowLeavesPanelsAsTheyAre) {
  crowd.container.holder(providers::roomViewProvider)->open(RoomPanel::settings);
  driver.window().grabWindow();  // everything has its place
  driver.click(u"Display & controls"_s);
  ASSERT_TRUE(driver.shows(u"Show chat previews"_s));
  for (const bool mini : {true, false}) {
    const QSize size = mini ? QSize(330, 500) : QSize(1440, 900);
    if (mini) crowd.container.set(providers::pipModeProvider, true);
    driver.window().resize(size);
    ASSERT_TRUE(waitUntil([&] { return driver.window().size() == size; }));
    testing_kit::deliverEvents();
    if (!mini) crowd.container.set(providers::pipModeProvider, false);
  }
  EXPECT_TRUE(driver.shows(u"Show chat previews"_s));
}

// The monitor or the size of texts may be another by then.
TEST_F(RoomKeyboard, AWindowThatComesBackNarrowIsSoAltogether) {
  for (const bool mini : {true, false}) {
    crowd.container.set(providers::pipModeProvider, mini);
    driver.window().resize(mini ? QSize(330, 500) : QSize(1024, 576));
    ASSERT_TRUE(waitUntil([&] { return find(mini ? "MiniControls" : "NarrowHeader") != nullptr; }));
  }
  EXPECT_TRUE(waitUntil([&] { return !find("WideBar"); })) << "it has two ways out";
}

// On a busy machine the window has its size before the page is laid out.
TEST_F(RoomKeyboard, TheHeaderStandsAboveTheStageAgainAfterTheSmallWindow) {
  for (const bool mini : {true, false}) {
    crowd.container.set(providers::pipModeProvider, mini);
    QResizeEvent resized(mini ? QSize(1200, 800) : QSize(1440, 900), driver.window().size());
    QCoreApplication::sendEvent(&driver.window(), &resized);
    testing_kit::deliverEvents();
  }
  const auto* const header = find("WideHeader");
  const auto* const stage = find("RoomStage");
  ASSERT_TRUE(header && stage);
  EXPECT_TRUE(waitUntil([&] {
    return stage->mapToScene({}).y() >= header->mapToScene({0, header->height()}).y();
  }));
}

TEST_F(RoomKeyboard, EscapeClosesTheMenuBeforeThePanel) {
  driver.press(Qt::Key_Return);
  ASSERT_TRUE(waitUntil([&] { return isOpen(RoomPanel::chat) && focused() != u"Chat"_s; }));
  ASSERT_TRUE(focusOn(u"More"_s));
  driver.press(Qt::Key_Return);
  ASSERT_TRUE(waitUntil([&] { return focused() != u"More"_s; }));
  driver.press(Qt::Key_Escape);
  EXPECT_TRUE(waitUntil([&] { return focused() == u"More"_s; })) << focused().toStdString();
  EXPECT_TRUE(isOpen(RoomPanel::chat));
}

// Wherever a panel was opened from, its first control has the keyboard, and one sees it.
TEST_F(RoomKeyboard, APanelOpenedWithKeysShowsWhereTheKeyboardIs) {
  struct Case {
    QString entry, first;
  };
  const Case cases[] = {{u"Settings"_s, u"Video & effects"_s},
                        {u"Meeting Option"_s, u"Enable Waiting Room"_s},
                        {u"Meeting Info"_s, u"Copy invite link"_s}};
  for (const auto& [entry, first] : cases) {
    SCOPED_TRACE(entry.toStdString());
    chooseMore(entry);
    EXPECT_TRUE(waitUntil([&] { return focused() == first && isMarked(); }))
        << focused().toStdString();
    driver.press(Qt::Key_Escape);
    ASSERT_TRUE(waitUntil([&] { return !driver.find(first); }));
  }
  ASSERT_TRUE(focusOn(u"Participants"_s)) << walked.join(u", "_s).toStdString();
  driver.press(Qt::Key_Return);
  EXPECT_TRUE(waitUntil([&] { return focused().startsWith(u"More, "_s) && isMarked(); }))
      << focused().toStdString();
}

TEST_F(RoomKeyboard, WhoHasClickedInAPanelDoesNotPressThatAgainWithHisNextKey) {
  const auto view = crowd.container.holder(providers::roomViewProvider);
  const auto leavesKeyboard = [this](const QString& button) {
    driver.click(button);
    testing_kit::rest();
    return focused() != button;
  };
  view->open(RoomPanel::participants);
  EXPECT_TRUE(leavesKeyboard(u"Mute All"_s));
  view->open(RoomPanel::meetingOptions);
  EXPECT_TRUE(leavesKeyboard(u"Enable Waiting Room"_s));
  view->open(RoomPanel::settings);
  driver.click(u"Recording"_s);
  EXPECT_TRUE(leavesKeyboard(u"Start Recording"_s));
}

class HostKeyboard : public RoomKeyboard {
 protected:
  void SetUp() override {
    crowd.service->answer = [this, others = crowd.service->answer](const core::HttpRequest& call) {
      if (!call.path.contains(u"/waiting-room"_s)) return others(call);
      if (const auto* const decision = std::get_if<kit::Json>(&call.body))
        waiting.removeOne(kit::textMember(*decision, "participantKey").value_or(QString()));
      kit::Json people = kit::Json::array();
      for (const auto& name : waiting)
        people.push_back({{"participantKey", name}, {"participantName", name}});
      return fake_service::FakeSender::json(200, {{"waitingParticipants", people}});
    };
    RoomKeyboard::SetUp();
    look();
    crowd.container.holder(providers::roomViewProvider)->open(RoomPanel::participants);
  }
  void look() {
    testing_kit::await(
        crowd.container.holder(providers::waitingRoomParticipantsNotifierProvider)->start(u"m1"_s));
  }
  QStringList waiting{u"Kim"_s, u"Lou"_s, u"Max"_s};
};

TEST_F(HostKeyboard, EnterDoesTheSameWithTheNextWhoWaits) {
  const testing_kit::Typist typist;
  const auto enter = [this] { QTest::keyClick(&driver.window(), Qt::Key_Return); };
  ASSERT_TRUE(focusOn(u"Accept, Lou"_s)) << walked.join(u", "_s).toStdString();
  enter();
  ASSERT_TRUE(waitUntil([&] { return focused() == u"Accept, Max"_s && isMarked(); }));
  enter();
  testing_kit::rest();
  EXPECT_TRUE(waiting.contains(u"Max"_s)) << "two quick presses mean one";
  waiting.removeOne(u"Max"_s);
  look();
  ASSERT_TRUE(waitUntil([&] { return focused() == u"Accept, Kim"_s && isMarked(); }));
  enter();
  testing_kit::rest();
  EXPECT_EQ(waiting, QStringList{u"Kim"_s}) << "he meant somebody who has gone by himself";
  typist.pause();
  waiting += u"Nia"_s;
  look();
  ASSERT_TRUE(focusOn(u"Reject, Kim"_s)) << walked.join(u", "_s).toStdString();
  enter();
  EXPECT_TRUE(waitUntil([&] { return focused() == u"Reject, Nia"_s && isMarked(); }));
  typist.pause();
  enter();
  ASSERT_TRUE(waitUntil([&] { return waiting.isEmpty(); }));
  typist.pause();
  waiting += u"Oda"_s;
  look();
  typist.pause();
  enter();
  testing_kit::rest();
  EXPECT_EQ(waiting, QStringList{u"Oda"_s}) << "he has not gone to whoever comes later";
}

TEST_F(HostKeyboard, WhoHasLetPeopleInByMouseAndComesBackDoesNothingWithHisNextKey) {
  while (!waiting.isEmpty()) {
    const auto others = waiting.mid(1);
    driver.click(u"Accept"_s);
    ASSERT_TRUE(waitUntil([&] { return waiting == others; }));
    for (const bool mini : {true, false}) {
      crowd.container.set(providers::pipModeProvider, mini);
      testing_kit::rest();
    }
    driver.press(Qt::Key_Return);
    testing_kit::rest();
    EXPECT_EQ(waiting, others);
    EXPECT_FALSE(crowd.container.read(providers::roomNotifierProvider).isMicrophoneEnabled());
  }
}

class GuestRoomKeyboard : public RoomKeyboard {
 protected:
  GuestRoomKeyboard() : RoomKeyboard({1440, 900}, false) {}
};

TEST_F(RoomKeyboard, TypingDoesNotEndAHostsMeeting) {
  driver.press(Qt::Key_Escape);
  ASSERT_TRUE(driver.shows(u"End Meeting for All"_s));
  driver.press(Qt::Key_Return);
  driver.type(u"end "_s);
  driver.press(Qt::Key_Escape);
  EXPECT_TRUE(waitUntil([&] { return !driver.find(u"End Meeting for All"_s); }));
  EXPECT_TRUE(crowd.container.read(providers::roomNotifierProvider).isLive());
}

TEST_F(RoomKeyboard, WhetherToLeaveIsNotAskedBelowTheWindowForFiles) {
  ui::FileChoice files;
  files.open(driver.window().contentItem());
  driver.press(Qt::Key_Escape);
  ASSERT_TRUE(driver.shows(u"End Meeting for All"_s));
  EXPECT_TRUE(std::ranges::none_of(QGuiApplication::topLevelWindows(), [&](const QWindow* one) {
    return one->transientParent() == &driver.window() && one->isVisible();
  }));
}

TEST_F(RoomKeyboard, TheLeaveMenuStaysWithItsButtonWhileTheWindowGrows) {
  driver.window().resize(1000, 700);
  ASSERT_TRUE(focusOn(u"Leave"_s));
  driver.press(Qt::Key_Return);
  ASSERT_TRUE(driver.shows(u"End Meeting for All"_s));
  driver.window().resize(1440, 900);
  EXPECT_TRUE(waitUntil([&] {
    auto* const end = driver.find(u"End Meeting for All"_s);
    return end && end->mapToScene({}).x() > 1200 && end->mapToScene({}).y() > 700;
  }));
}

TEST_F(GuestRoomKeyboard, EscapeAndEnterDoNotLeaveTheMeeting) {
  driver.press(Qt::Key_Escape);
  ASSERT_TRUE(driver.shows(u"Leave the meeting?"_s));
  EXPECT_TRUE(waitUntil([&] { return focused() == u"Stay"_s && isMarked(); }))
      << focused().toStdString();
  driver.press(Qt::Key_Return);
  EXPECT_TRUE(waitUntil([&] { return !driver.find(u"Leave the meeting?"_s); }));
  EXPECT_TRUE(crowd.container.read(providers::roomNotifierProvider).isLive());
}

TEST_F(GuestRoomKeyboard, WhoeverIsMadeACoHostAsHePressesEndsNoVideo) {
  const auto video = crowd.container.holder(providers::sharedMediaNotifierProvider(u"m1"_s));
  video->onSession({.provider = u"file"_s,
                    .sourceId = u"film"_s,
                    .state = u"paused"_s,
                    .controllerChatId = u"u:7"_s});
  const QString fullscreen = u"Fullscreen (or double-tap)"_s;
  ASSERT_TRUE(driver.shows(fullscreen));
  testing_kit::rest();
  const testing_kit::Typist typist;
  const QPoint place = driver.find(fullscreen)->mapToScene({9, 9}).toPoint();
  crowd.container.holder(providers::coHostProvider)->grant(u"me"_s);
  ASSERT_TRUE(driver.shows(u"Stop"_s));
  driver.window().grabWindow();  // it takes its place
  testing_kit::clickAt(driver.window(), place);
  testing_kit::deliverEvents();
  EXPECT_TRUE(video->state().isActive());
}

TEST_F(RoomKeyboard, TheNameIsAskedForAsOftenAsOneLikes) {
  for (int i = 0; i < 30; ++i) {
    chooseMore(u"Change Display Name"_s);
    ASSERT_TRUE(waitUntil([&] { return focused() == u"Display name"_s; }))
        << focused().toStdString();
    driver.press(Qt::Key_Escape);
    ASSERT_TRUE(waitUntil([&] { return focused() == u"More"_s; })) << focused().toStdString();
  }
}

}  // namespace
