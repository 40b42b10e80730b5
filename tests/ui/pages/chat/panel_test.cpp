// The chat panel in a window, used with its keys and its mouse.
#include <QApplication>
#include <QClipboard>
#include <QDesktopServices>
#include <QEventLoop>
#include <QFileDialog>
#include <QFileSystemModel>
#include <QMimeData>
#include <QProxyStyle>
#include <QTemporaryDir>
#include <QTimer>
#include <QTreeView>

#include "attachment_model.h"
#include "chat_panel_model.h"
#include "conversation.h"
#include "l10n/localization.h"
#include "providers/chat/chat_notifier.h"
#include "providers/devices/screen_sharing.h"
#include "providers/meetings/meeting_details.h"
#include "providers/room_session/room_reconnect_controller.h"
#include "testing/meeting.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"
#include "ui/widgets/unasked.h"

using namespace testing_kit;
using namespace std::chrono_literals;
using namespace Qt::StringLiterals;
using chat_test::conversation;
using chat_test::message;
using fake_service::FakeSender;
using kit::Json;

namespace {

class ChatPanel : public Meeting {
 protected:
  ChatPanel() {
    const auto others = service->answer;
    service->answer = [this, others](const core::HttpRequest& call) {
      if (call.path.endsWith(u"/m1/chat")) return answerHistory(call);
      if (call.path == u"/meetings/m1" && !meeting.is_null()) return FakeSender::json(200, meeting);
      if (call.path == u"/meetings/m1/chat/unfurl")
        return FakeSender::json(200, {{"preview", {{"title", "A page"}}}});
      if (call.path.endsWith(u"/attachments") &&
          std::get<core::FormData>(call.body).files[0].fileName == u"lost.txt")
        return FakeSender::json(413, {{"message", "too large"}});
      if (call.path.endsWith(u"/attachments"))
        return FakeSender::json(200, {{"objectKey", "key"}, {"mimeType", "text/plain"}});
      return others(call);
    };
    join();
  }
  ~ChatPanel() override {
    window.reset();
    ui::Toasts::instance().hide();  // it would lie over the next one's buttons
  }

  core::HttpResponse answerHistory(const core::HttpRequest& call) const {
    if (isDown) return FakeSender::json(500, kit::Json::object());
    std::size_t limit = 0;
    std::optional<int> since;
    for (const auto& [name, value] : call.query) {
      if (name == u"limit") limit = value.toULongLong();
      if (name == u"sinceId") since = value.toInt();
    }
    kit::Json page = kit::Json::array();
    for (const auto& one : stored)
      if (!since || one["id"].get<int>() > *since) page.push_back(one);
    // The newest ones, or those that follow.
    while (page.size() > limit) page.erase(since ? page.size() - 1 : 0);
    return FakeSender::json(200, {{"messages", page}, {"readState", readers}});
  }
  void open() {
    window.emplace(container, QSize(360, 640), u"ChatTest/ChatWindow"_s);
    settle();
    list = window->window().findChild<QQuickItem*>(u"messages"_s);
    chat = container.holder(providers::chatNotifierProvider(u"m1"_s));
  }
  // Behind the notice that there is no line: to make room for it ends a movement.
  bool openAtEnd() {
    open();
    const bool isReady = window->shows(u"Reconnecting…"_s);
    window->window().grabWindow();
    return isReady && waitUntil([&] { return distanceFromEnd() < 1; });
  }
  // The row of a message that is on screen.
  QQuickItem* rowOf(const QString& text) const {
    for (auto* row : list->property("contentItem").value<QQuickItem*>()->childItems())
      if (row->property("body") == text) return row;
    return nullptr;
  }
  // What it says, to be selected.
  QQuickItem* wordsOf(const QString& text) const {
    for (auto* part : rowOf(text)->findChildren<QQuickItem*>())
      if (part->inherits("QQuickTextEdit")) return part;
    return nullptr;
  }
  bool shows(const QString& text) const {
    return waitUntil([&] { return rowOf(text); });
  }
  qreal distanceFromEnd() const {
    const auto of = [&](const char* name) { return list->property(name).toReal(); };
    return of("originY") + of("contentHeight") - of("contentY") - list->height();
  }
  // Two turns at the same moment would count as one.
  void turnWheel(int by) {
    QWheelEvent event({180, 300}, {180, 300}, {}, {0, by}, Qt::NoButton, Qt::NoModifier,
                      Qt::NoScrollPhase, false);
    event.setTimestamp(turnedAt += 20);
    QCoreApplication::sendEvent(&window->window(), &event);
  }
  // What can be done with messages, where it is shown beside them.
  QList<QQuickItem*> offers() const {
    QList<QQuickItem*> shown;
    for (const auto* row : list->property("contentItem").value<QQuickItem*>()->childItems())
      for (auto* part : row->findChildren<QQuickItem*>())
        if (part->isVisible() &&
            QByteArray(part->metaObject()->className()).startsWith("MessageActions"))
          shown += part;
    return shown;
  }
  void pointAt(const QQuickItem& item) {
    QTest::mouseMove(&window->window(),
                     item.mapToScene({item.width() / 3, item.height() / 2}).toPoint());
    window->window().grabWindow();
  }
  void allowChat(const char* permission) {
    meeting = {{"id", 1},
               {"meetingUuid", "m1"},
               {"title", "Stand-up"},
               {"hostUserId", 7},
               {"hostUsername", "ana"},
               {"meetingStatus", "STARTED"},
               {"scheduledStartTime", "2026-01-05T09:00:00Z"},
               {"chatPermission", permission}};
    container.invalidate(providers::meetingDetailsNotifierProvider(u"m1"_s));
  }
  QStringList written() const {
    QStringList texts;
    chat->state().messages.forEach([&](const auto& one) {
      if (one->localEcho) texts += one->recipientChatId.value_or(u"all"_s) + u": "_s + one->content;
    });
    return texts;
  }

  QString fileNamed(const QString& name) const {
    QFile file(folder.filePath(name));
    EXPECT_TRUE(file.open(QIODevice::WriteOnly));
    file.write("text");
    return file.fileName();
  }
  void paste(const QStringList& paths) {
    auto* const files = new QMimeData;
    QList<QUrl> urls;
    for (const auto& path : paths) urls += QUrl::fromLocalFile(path);
    files->setUrls(urls);
    QGuiApplication::clipboard()->setMimeData(files);
    QTest::keyClick(&window->window(), Qt::Key_V, Qt::ControlModifier);
  }
  void pasteAndSend(const QStringList& paths) {
    paste(paths);
    window->press(Qt::Key_Return);
  }

  const QTemporaryDir folder;
  Json stored = Json::array(), readers = Json::array();
  bool isDown = false;  // for the history
  Json meeting;
  std::optional<PageDriver> window;
  QQuickItem* list = nullptr;
  quint64 turnedAt = 1;
  std::shared_ptr<providers::ChatNotifier> chat;
};

TEST_F(ChatPanel, HasNothingReadWhileItsReaderIsNotInTheMeetingHere) {
  stored = conversation(3);
  open();
  ASSERT_TRUE(shows(u"Message number 3"_s));
  const auto staysUnread = [&] {
    const auto id = static_cast<int>(stored.size()) + 1;
    stored.push_back(message(id, u"new"_s));
    chat->reload();
    EXPECT_TRUE(waitUntil([&] { return chat->state().newestId == id; }));
    settle();
    return chat->state().unreadCount() > 0;
  };
  EXPECT_FALSE(staysUnread());
  client->room->end(media::DisconnectReason::duplicateIdentity);
  settle();
  EXPECT_TRUE(staysUnread());
  join();
  EXPECT_TRUE(waitUntil([&] { return chat->state().unreadCount() == 0; }));

  refusal = FakeSender::json(503, Json::object());
  client->room->end(media::DisconnectReason::signalClose);
  container.holder(providers::roomReconnectControllerProvider)->start(u"m1"_s);
  settle();
  EXPECT_FALSE(staysUnread()) << "he is being brought back";
  wait(70s);
  EXPECT_TRUE(staysUnread()) << "he was given up";
}

TEST_F(ChatPanel, SendsWithEnterAndBreaksLinesWithShift) {
  open();
  EXPECT_TRUE(window->shows(u"No messages yet"_s));
  window->type(u"one"_s);
  QTest::keyClick(&window->window(), Qt::Key_Return, Qt::ShiftModifier);
  window->type(u"two"_s);
  window->window().grabWindow();  // the field takes its height
  const auto* field = window->window().activeFocusItem();
  ASSERT_NE(field, nullptr);
  EXPECT_GT(field->parentItem()->parentItem()->height(), field->property("contentHeight").toReal());
  window->press(Qt::Key_Return);
  window->press(Qt::Key_Return);
  EXPECT_EQ(written(), QStringList{u"all: one\ntwo"_s});
  EXPECT_TRUE(window->shows(u"Sending…"_s));
}

TEST_F(ChatPanel, FollowsTheLanguageWhileItIsOpen) {
  open();
  auto& localization = l10n::Localization::instance();
  const auto inEveryLanguage = [&] {
    return window->shows(l10n::texts().chat_noMessages()) &&
           window->shows(l10n::texts().settings_waitingRoomEveryone());
  };
  EXPECT_TRUE(inEveryLanguage());
  localization.setChosenLanguage(u"fr"_s);
  EXPECT_TRUE(inEveryLanguage());
  localization.setChosenLanguage(u"en"_s);
}

TEST_F(ChatPanel, AnArabicMessageBeginsAtTheRight) {
  l10n::Localization::instance().setChosenLanguage(u"ar"_s);
  open();
  auto* const field = window->window().activeFocusItem();
  const auto caret = [&] { return field->property("cursorRectangle").toRectF().center().x(); };
  for (const auto& text : {u""_s, u"مرحبا"_s, u""_s, u"Hi"_s, u""_s}) {
    field->setProperty("text", text);
    window->window().grabWindow();
    EXPECT_GT(caret(), field->width() / 2) << text.toStdString();
    EXPECT_LE(caret(), field->width() - 4) << text.toStdString();
  }
  window.reset();
  l10n::Localization::instance().setChosenLanguage(u"en"_s);
}

TEST_F(ChatPanel, ItsTabsBeginAtTheRightInArabic) {
  l10n::Localization::instance().setChosenLanguage(u"ar"_s);
  open();
  const QString everyone = l10n::texts().settings_waitingRoomEveryone();
  ASSERT_TRUE(window->shows(everyone));
  window->window().grabWindow();
  EXPECT_GT(window->find(everyone)->mapToScene({}).x(), window->window().width() / 2);
  window.reset();
  l10n::Localization::instance().setChosenLanguage(u"en"_s);
}

TEST_F(ChatPanel, ARightClickOpensTheMenuAnywhereOnAMessage) {
  stored = Json::array({message(1, u"See https://a.example/x"_s)});
  open();
  ASSERT_TRUE(window->shows(u"A page"_s));
  for (const auto& part : {u"A page"_s, u"A.EXAMPLE"_s}) {
    window->window().grabWindow();  // everything has its place
    const auto* const item = window->find(part);
    ASSERT_TRUE(item) << part.toStdString();
    const QPoint place = item->mapToScene({10, item->height() / 2}).toPoint();
    testing_kit::clickAt(window->window(), place, Qt::RightButton);
    EXPECT_TRUE(window->shows(u"Copy"_s)) << part.toStdString();
    window->press(Qt::Key_Escape);
    ASSERT_TRUE(waitUntil([&] { return !window->find(u"Copy"_s); }));
  }
}

TEST_F(ChatPanel, TheMouseShowsWhatCanBeSelectedAndWhatIsALink) {
  const QString text = u"https://a.example/x is the page"_s;
  stored = Json::array({message(1, text)});
  open();
  ASSERT_TRUE(shows(text));
  const auto* const words = wordsOf(text);
  ASSERT_TRUE(words);
  const auto shapeAt = [&](QPointF place) {
    QTest::mouseMove(&window->window(), words->mapToScene(place).toPoint());
    return window->window().cursor().shape();
  };
  EXPECT_EQ(shapeAt({words->width() - 10, 8}), Qt::IBeamCursor);
  EXPECT_EQ(shapeAt({10, 8}), Qt::PointingHandCursor);
}

// Also where the mouse has selected words before.
TEST_F(ChatPanel, AFingerOnTheWordsScrollsAndATapOpensTheMenu) {
  stored = conversation(30);
  ASSERT_TRUE(openAtEnd());
  const std::unique_ptr<QPointingDevice> screen(QTest::createTouchDevice());
  const auto touch = [&] { return QTest::touchEvent(&window->window(), screen.get()); };
  const auto placeOf = [&](const QString& text) {
    return wordsOf(text)->mapToScene({10, 8}).toPoint();
  };
  for (const bool selected : {false, true}) {
    const QPoint place = placeOf(u"Message number 28"_s);
    if (selected) QTest::mouseDClick(&window->window(), Qt::LeftButton, {}, place);
    touch().press(0, place);
    QPoint finger = place;
    EXPECT_TRUE(waitUntil([&] {
      finger.ry() += finger.y() < 600 ? 10 : -100;
      touch().move(0, finger);
      return distanceFromEnd() > 20;
    })) << selected;
    touch().release(0, finger);
    QMetaObject::invokeMethod(list, "positionViewAtBeginning");
    ASSERT_TRUE(waitUntil([&] { return distanceFromEnd() < 1; }));
  }
  const QPoint place = placeOf(u"Message number 28"_s);
  touch().press(0, place);
  touch().release(0, place);
  EXPECT_TRUE(window->shows(u"Copy"_s));
}

TEST_F(ChatPanel, AFingerThatStopsTheMessagesPressesNothing) {
  stored = conversation(40);
  constexpr std::int64_t id = 4503599627370497;  // as where ids are made from the time
  stored[35]["attachments"] = {{{"id", id}, {"fileName", "notes.txt"}, {"mimeType", "text/plain"}}};
  ASSERT_TRUE(openAtEnd());
  const std::unique_ptr<QPointingDevice> screen(QTest::createTouchDevice());
  const auto tapFile = [&] {
    const QPoint place = window->find(u"notes.txt"_s)->mapToScene({5, 5}).toPoint();
    QTest::touchEvent(&window->window(), screen.get()).press(0, place);
    QTest::touchEvent(&window->window(), screen.get()).release(0, place);
    deliverEvents();
    return service->count(u"/meetings/m1/chat/attachments/%1/links"_s.arg(id));
  };
  // It runs slowly and for long, so that it does when a busy machine comes to the tap.
  list->setProperty("flickDeceleration", 20);
  const auto isRunning = [&] {
    if (list->property("moving").toBool()) return distanceFromEnd() > 20;
    QMetaObject::invokeMethod(list, "positionViewAtBeginning");
    QMetaObject::invokeMethod(list, "flick", Q_ARG(qreal, 0), Q_ARG(qreal, 200));
    return false;
  };
  ASSERT_TRUE(waitUntil(isRunning));
  EXPECT_EQ(tapFile(), 0);
  EXPECT_FALSE(list->property("moving").toBool());
  QMetaObject::invokeMethod(list, "flick", Q_ARG(qreal, 0), Q_ARG(qreal, -2500));
  // For a moment after a fast arrival newer Qt itself takes a tap for a stop.
  const auto velocity = [&] { return std::abs(list->property("verticalVelocity").toReal()); };
  ASSERT_TRUE(waitUntil([&] { return list->property("atYEnd").toBool() && velocity() < 100; }));
  EXPECT_EQ(tapFile(), 1) << "at its end it stands";
}

TEST_F(ChatPanel, TheKeysLeadToWhoHasReadAMessage) {
  stored.push_back(message(1, u"Who reads this?"_s, u"u:1"_s));
  readers.push_back({{"chatId", "u:2"}, {"name", "Bo Lind"}, {"lastReadMessageId", 1}});
  open();
  ASSERT_TRUE(shows(u"Who reads this?"_s));
  list->forceActiveFocus(Qt::TabFocusReason);
  window->press(Qt::Key_Up);
  window->press(Qt::Key_Tab);
  window->press(Qt::Key_Return);
  EXPECT_TRUE(window->shows(u"Bo Lind"_s));
}

TEST_F(ChatPanel, MentionsWhomOnePicks) {
  client->room->join(
      {.identity = u"b"_s, .name = u"Bo Lind [IT]"_s, .metadata = uR"({"chatId":"u:2"})"_s});
  settle();
  open();
  window->type(u"@li"_s);
  ASSERT_TRUE(window->shows(u"Bo Lind [IT]"_s));
  window->window().grabWindow();  // the row takes its place
  window->click(u"Bo Lind [IT]"_s);
  window->press(Qt::Key_Return);
  EXPECT_EQ(written(), QStringList{u"all: @[Bo Lind (IT)](u:2)"_s}) << "a mention ends at its ]";
}

TEST_F(ChatPanel, NamesWhoHasNotWrittenYetAlsoAfterHeLeft) {
  open();
  window->window().findChild<ui::ChatPanelModel*>()->select(u"u:2"_s);
  client->room->join(
      {.identity = u"b"_s, .name = u"Bo Lind"_s, .metadata = uR"({"chatId":"u:2"})"_s});
  settle();
  EXPECT_TRUE(window->shows(u"Message Bo Lind privately…"_s));
  EXPECT_FALSE(window->find(u"Bo Lind left"_s));
  client->room->leave(u"b"_s);
  settle();
  EXPECT_TRUE(window->shows(u"To: Bo Lind"_s));
  EXPECT_TRUE(window->shows(u"Bo Lind left"_s)) << "another Bo Lind may be here";
  window.reset();
  open();
  window->window().findChild<ui::ChatPanelModel*>()->select(u"u:2"_s);
  EXPECT_TRUE(window->shows(u"To: Bo Lind"_s));
  EXPECT_TRUE(window->shows(u"Message Bo Lind privately…"_s));
}

// As behind a shared screen that fills the window, while the window is small, or under bookmarks.
TEST_F(ChatPanel, WhatComesWhileItCannotBeReadIsUnread) {
  stored = Json::array({message(1, u"one"_s)});
  open();
  QStringList spoken;
  QObject::connect(window->window().findChild<ui::ChatPanelModel*>(),
                   &ui::ChatPanelModel::messageCame, [&](const QString& text) { spoken += text; });
  ASSERT_TRUE(shows(u"one"_s));
  const auto hide = [&](bool hidden) {
    window->window().contentItem()->childItems()[0]->setVisible(!hidden);
    settle();
  };
  const auto showBookmarks = [&](bool on) {
    container.set(providers::chatShowBookmarksOnlyProvider, on);
    settle();
  };
  int next = 2;
  for (const std::function<void(bool)>& cover :
       {std::function(hide), std::function(showBookmarks)}) {
    cover(true);
    stored.push_back(message(next++, u"news"_s));
    chat->reload();
    settle();
    EXPECT_EQ(chat->state().unreadCount(), 1);
    cover(false);
    EXPECT_EQ(chat->state().unreadCount(), 0);
  }
  EXPECT_EQ(spoken, QStringList());
  stored.push_back(message(next, u"more @[Ada](u:1)"_s));
  chat->reload();
  settle();
  ASSERT_EQ(spoken.size(), 1);
  EXPECT_TRUE(spoken[0].endsWith(u": more @Ada"_s)) << spoken[0].toStdString();
  chat->send({.text = u"Mine"_s});  // there is no line: it stays last
  stored.push_back(message(next + 1, u"and more"_s));
  chat->reload();
  settle();
  EXPECT_TRUE(spoken.value(1).endsWith(u": and more"_s)) << spoken.value(1).toStdString();
}

TEST_F(ChatPanel, KeepsWhatWasNotSentWhenItOpensAnew) {
  const auto meeting = container.keep(providers::chatNotifierProvider(u"m1"_s));
  for (const auto& text : {u"almost"_s, u" done"_s}) {
    open();
    window->type(text);
    window.reset();
  }
  open();
  window->press(Qt::Key_Return);
  EXPECT_EQ(written(), QStringList{u"all: almost done"_s});
  window.reset();
  open();
  window->press(Qt::Key_Return);
  EXPECT_EQ(written().size(), 1);
}

// Rows that come into sight are higher or lower than the list thought.
TEST_F(ChatPanel, TheWheelLeavesTheEndOfAnyConversation) {
  for (const int high : {1, 40}) {
    stored = conversation(120);
    for (std::size_t i = 0; i < stored.size(); ++i)
      if (i % 3 == 0) stored[i]["content"] = u"Line\n"_s.repeated(high);
    for (const int notches : {1, 25}) {
      open();
      ASSERT_TRUE(waitUntil([&] { return distanceFromEnd() < 1; }));
      for (int i = 0; i < notches; ++i) turnWheel(120);
      rest();
      ASSERT_TRUE(waitUntil([&] { return !list->property("moving").toBool(); }));
      window->window().grabWindow();
      EXPECT_GT(distanceFromEnd(), 30) << high << " lines, " << notches << " notches";
    }
  }
}

TEST_F(ChatPanel, TheWheelLeavesTheEndWhileOthersWrite) {
  stored = conversation(100);
  ASSERT_TRUE(openAtEnd());
  auto* const panel = window->window().findChild<ui::ChatPanelModel*>();
  const auto come = [&] {
    stored = conversation(static_cast<int>(stored.size()) + 1);
    chat->reload();
    settle();
  };
  turnWheel(120);
  come();
  ASSERT_TRUE(waitUntil([&] { return !list->property("moving").toBool(); }));
  EXPECT_GT(distanceFromEnd(), 64);
  EXPECT_TRUE(panel->hasNewBelow());

  turnWheel(-120);
  ASSERT_TRUE(waitUntil([&] { return distanceFromEnd() < 60; }));
  come();
  ASSERT_TRUE(waitUntil([&] { return !list->property("moving").toBool(); }));
  EXPECT_TRUE(waitUntil([&] { return distanceFromEnd() < 1; }));
  EXPECT_FALSE(panel->hasNewBelow());
}

TEST_F(ChatPanel, WhoChoosesOtherMessagesBeginsAtTheirEnd) {
  stored = conversation(100);
  for (const auto& choice :
       {providers::chatShowBookmarksOnlyProvider, providers::chatShowJoinLeaveEventsProvider}) {
    ASSERT_TRUE(openAtEnd());
    turnWheel(900);
    rest();
    ASSERT_TRUE(waitUntil([&] { return !list->property("moving").toBool(); }));
    ASSERT_GT(distanceFromEnd(), 64);
    for (const bool on : {true, false}) {
      container.set(choice, on);
      settle();
      window->window().grabWindow();
    }
    EXPECT_TRUE(waitUntil([&] { return distanceFromEnd() < 1; }));
  }
}

TEST_F(ChatPanel, KeepsTheReadingPosition) {
  stored = conversation(500);
  open();
  EXPECT_TRUE(shows(u"Message number 500"_s));
  const auto placeOf = [&](const QString& text) {
    const auto* item = rowOf(text);
    return item ? item->mapToScene({0, 0}).y() : -1;
  };
  turnWheel(900);
  rest();
  ASSERT_TRUE(waitUntil([&] { return !list->property("moving").toBool(); }));
  window->window().grabWindow();
  QString seen;
  for (int id = 500; id > 0 && seen.isEmpty(); --id) {
    const QString text = u"Message number %1"_s.arg(id);
    const qreal y = placeOf(text);
    if (y > 200 && y < 500) seen = text;
  }
  ASSERT_FALSE(seen.isEmpty());
  const qreal before = placeOf(seen);
  await(chat->loadOlder());
  window->window().grabWindow();
  EXPECT_NEAR(placeOf(seen), before, 1);

  for (const int missed : {10, 2500}) {
    stored = conversation(500 + missed);
    chat->reload();
    settle();
    window->window().grabWindow();
    EXPECT_NEAR(placeOf(seen), before, 1) << missed << " came meanwhile";
  }

  chat->send({.text = u"Mine"_s});
  EXPECT_TRUE(shows(u"Mine"_s));

  // There is no line: it stays last.
  turnWheel(900);
  rest();
  ASSERT_TRUE(waitUntil([&] { return !list->property("moving").toBool(); }));
  stored = conversation(3100);
  chat->reload();
  settle();
  window->window().grabWindow();
  EXPECT_GT(distanceFromEnd(), 64);
}

TEST_F(ChatPanel, AShortConversationShowsItsBeginning) {
  stored = conversation(1000);
  for (const int id : {1, 1000}) stored[id - 1]["recipientChatId"] = "u:1";
  for (const int id : {1, 1000}) stored[id - 1]["senderChatId"] = "u:2";
  open();
  EXPECT_TRUE(shows(u"Message number 999"_s));
  EXPECT_EQ(chat->state().messages.size(), 200) << "one screen of it is enough";
  list->setProperty("contentY", list->property("originY").toReal() + 10);
  EXPECT_TRUE(waitUntil([&] { return chat->state().messages.size() > 200; }));
  settle();
  window->window().grabWindow();
  settle();
  EXPECT_EQ(chat->state().messages.size(), 500) << "nobody has looked further back";
  isDown = true;
  window->window().findChild<ui::ChatPanelModel*>()->select(u"u:2"_s);
  ASSERT_TRUE(waitUntil([&] { return chat->state().loadingOlder; }));
  settle();
  isDown = false;
  pass(5s);
  EXPECT_TRUE(shows(u"Message number 1"_s));
}

TEST_F(ChatPanel, AConversationOfLongAgoIsNotEmpty) {
  stored = conversation(300);
  stored[0]["recipientChatId"] = "u:1";
  stored[0]["senderChatId"] = "u:2";
  open();
  EXPECT_TRUE(shows(u"Message number 300"_s));
  auto* const panel = window->window().findChild<ui::ChatPanelModel*>();
  panel->select(u"u:2"_s);
  EXPECT_EQ(panel->emptyText(), u"Loading…"_s);
  EXPECT_TRUE(shows(u"Message number 1"_s));
  panel->select(u"u:3"_s);
  EXPECT_EQ(panel->emptyText(), u"No messages yet"_s);
}

// Also what was never on screen.
TEST_F(ChatPanel, SavesTheWholeConversation) {
  stored = conversation(1000);
  open();
  auto* const panel = window->window().findChild<ui::ChatPanelModel*>();
  isDown = true;
  panel->select(u"u:2"_s);
  panel->choose(u"save"_s);
  EXPECT_TRUE(waitUntil([] {
    return ui::Toasts::instance().message() == u"Couldn't save the chat"_s;
  })) << "nobody knows whether it is empty";
  panel->select({});
  // There is no line that would tell the last one.
  for (const auto& [last, fails] :
       {std::pair(1000, true), {1000, false}, {1001, true}, {1001, false}}) {
    stored = conversation(last);
    isDown = fails;
    panel->choose(u"save"_s);
    QStringList told;
    ASSERT_TRUE(waitUntil([&] {
      told = ui::Toasts::instance().message().split(u'\n');
      return told[0].startsWith(u"Saved: ") && told.size() == (fails ? 2 : 1);
    }));
    QFile file(told[0].sliced(7));
    ASSERT_TRUE(file.open(QIODevice::ReadOnly));
    const QString text = file.readAll();
    const auto has = [&](int number) {
      return text.contains(u"Message number %1\n"_s.arg(number));
    };
    EXPECT_EQ(has(1) && has(last), !fails) << last;
    file.remove();
  }
  ui::hideAppToast();  // it would cover what the next one clicks
}

class Desktop : public QObject {
  Q_OBJECT

 public:
  Desktop() { QDesktopServices::setUrlHandler(u"file"_s, this, "open"); }
  ~Desktop() override { QDesktopServices::unsetUrlHandler(u"file"_s); }
  Q_INVOKABLE void open(const QUrl&) { ++foldersShown; }

  int foldersShown = 0;
};

TEST_F(ChatPanel, ASharedScreenDoesNotShowWhatStandsBesideTheSavedChat) {
  Desktop desktop;
  stored = conversation(1);
  open();
  const auto save = [&] {
    window->window().findChild<ui::ChatPanelModel*>()->choose(u"save"_s);
    const auto told = [] { return ui::Toasts::instance().message(); };
    ASSERT_TRUE(waitUntil([&] { return told().startsWith(u"Saved: "); }));
    EXPECT_TRUE(QFile::remove(told().sliced(7)));
  };
  save();
  EXPECT_EQ(desktop.foldersShown, 1);
  await(container.read(providers::screenSharingProvider)->setScreenShareEnabled(true));
  save();
  EXPECT_EQ(desktop.foldersShown, 1);
  ui::hideAppToast();
}

// Also while the last message can still be seen in part.
TEST_F(ChatPanel, WhatIsReadNearTheEndKeepsItsPlace) {
  stored = conversation(20);
  for (auto& one : stored)
    one["content"] = u"Line\n"_s.repeated(15) + QString::number(one["id"].get<int>());
  ASSERT_TRUE(openAtEnd());
  turnWheel(120);
  ASSERT_TRUE(waitUntil([&] { return !list->property("moving").toBool(); }));
  const auto* const last = rowOf(kit::textMember(stored.back(), "content").value());
  ASSERT_TRUE(last);
  const qreal before = last->mapToScene({0, 0}).y();
  for (const int id : {21, 22}) {
    stored.push_back(message(id, u"Line\n"_s.repeated(10 * (id - 20))));
    chat->reload();
    settle();
    window->window().grabWindow();
    EXPECT_NEAR(last->mapToScene({0, 0}).y(), before, 1);
    EXPECT_TRUE(window->window().findChild<ui::ChatPanelModel*>()->hasNewBelow());
  }
}

// Rows also move under a pointer that rests.
TEST_F(ChatPanel, OnlyTheMessageUnderThePointerOffersWhatCanBeDone) {
  stored = conversation(30);
  ASSERT_TRUE(openAtEnd());
  pointAt(*rowOf(u"Message number 28"_s));
  ASSERT_EQ(offers().size(), 1);
  pointAt(*offers()[0]);
  for (int length = 31; length < 40; ++length) {
    stored = conversation(length);
    chat->reload();
    settle();
    window->window().grabWindow();
    EXPECT_LE(offers().size(), 1);
  }
  QTest::mouseMove(&window->window(), {180, 5});
  window->window().grabWindow();
  EXPECT_EQ(offers().size(), 0);
}

TEST_F(ChatPanel, TheMenuOfAMessageStaysWhereItWasOpened) {
  stored = Json::array({message(1, u"Helo"_s, u"u:1"_s)});
  open();
  ASSERT_TRUE(shows(u"Helo"_s));
  pointAt(*rowOf(u"Helo"_s));
  ASSERT_EQ(offers().size(), 1);
  const auto* const menu = offers()[0];
  const QPointF middle(menu->width() / 2, menu->height() / 2);
  testing_kit::clickAt(window->window(), menu->mapToScene(middle).toPoint());
  ASSERT_TRUE(window->shows(u"Copy"_s));
  const auto* const entry = window->find(u"Copy"_s);
  const auto place = [&] {
    window->window().grabWindow();
    return entry->mapToScene({});
  };
  const QPointF before = place();
  pointAt(*entry);
  EXPECT_TRUE(waitUntil([&] { return offers().isEmpty(); }));
  EXPECT_EQ(place(), before);
}

// With what stood in the field when they were chosen.
TEST_F(ChatPanel, FilesGoWhereTheyWereMeantFor) {
  auto direct = message(2, u"Only you"_s);
  direct["recipientChatId"] = "u:1";
  stored = {message(1, u"Hi"_s), direct};
  open();
  auto* const panel = window->window().findChild<ui::ChatPanelModel*>();
  panel->select(u"u:2"_s);
  window->type(u"for you"_s);
  panel->select({});
  window->type(u"look"_s);
  service->gate.emplace();
  pasteAndSend({fileNamed(u"notes.txt"_s)});
  EXPECT_TRUE(window->shows(u"Uploading…"_s));
  EXPECT_TRUE(window->shows(u"look"_s)) << "it goes along";
  window->type(u"half a sen"_s);
  // These wait for the first ones, and the others for nobody.
  pasteAndSend({fileNamed(u"more.txt"_s)});
  window->type(u"and"_s);
  window->click(u"Bo Lind"_s);
  panel->composer()->attach({QUrl::fromLocalFile(fileNamed(u"secret.txt"_s))});
  EXPECT_TRUE(window->shows(u"for you"_s));
  EXPECT_EQ(panel->composer()->uploads()->rowCount(), 1);
  service->gate->complete();
  service->gate.reset();
  settle();
  auto all = written();
  all.sort();
  EXPECT_EQ(all, (QStringList{u"all: half a sen"_s, u"all: look"_s, u"u:2: for you"_s}));
  EXPECT_EQ(window->focusedText(), QString());
  panel->select({});
  EXPECT_EQ(window->focusedText(), u"and"_s);
}

// Also when another panel takes its place meanwhile.
TEST_F(ChatPanel, FilesAreSentThoughTheChatCloses) {
  const auto meeting = container.keep(providers::chatNotifierProvider(u"m1"_s));
  open();
  window->type(u"the notes"_s);
  service->gate.emplace();
  pasteAndSend({fileNamed(u"notes.txt"_s), fileNamed(u"lost.txt"_s)});
  window.reset();
  open();
  EXPECT_TRUE(window->shows(u"Uploading…"_s));
  service->gate->complete();
  service->gate.reset();
  settle();
  EXPECT_EQ(written(), QStringList{u"all: the notes"_s});
  EXPECT_FALSE(window->find(u"Uploading…"_s));
  EXPECT_EQ(chat->state().messages.at(0)->attachments.size(), 1);
  EXPECT_EQ(chat->state().lost.what.tooLargeFiles, QStringList{u"lost.txt"_s});

  window->type(u"again"_s);
  pasteAndSend({fileNamed(u"lost.txt"_s)});
  EXPECT_TRUE(waitUntil([&] { return window->focusedText() == u"again"_s; })) << "nothing went out";
}

TEST_F(ChatPanel, WhatIsDroppedGoesOutOnlyOnceItWasSeen) {
  open();
  QMimeData files;
  files.setUrls({QUrl::fromLocalFile(fileNamed(u"secret.txt"_s))});
  QDragEnterEvent enter({100, 300}, Qt::CopyAction, &files, Qt::LeftButton, Qt::NoModifier);
  QDropEvent drop({100, 300}, Qt::CopyAction, &files, Qt::LeftButton, Qt::NoModifier);
  QQuickItem restOfMeeting(window->window().contentItem());
  restOfMeeting.forceActiveFocus();
  QCoreApplication::sendEvent(&window->window(), &enter);
  QCoreApplication::sendEvent(&window->window(), &drop);
  EXPECT_TRUE(window->shows(u"secret.txt"_s));
  settle();
  EXPECT_TRUE(chat->state().messages.isEmpty());
  window->press(Qt::Key_Escape);
  window->type(u"so"_s);
  EXPECT_EQ(window->focusedText(), u"so"_s);
}

// Whoever believes to have copied words presses Enter at once, or writes on: that is kept.
TEST_F(ChatPanel, WhatIsPastedGoesOutOnlyOnceItWasSeen) {
  // However slowly this machine types, it pauses only here.
  const auto usual = std::exchange(ui::Unasked::clock(), clock);
  const auto restored = qScopeGuard([&] { ui::Unasked::clock() = usual; });
  open();
  paste({fileNamed(u"secret.txt"_s)});
  for (int i = 0; i < 3; ++i) QTest::keyClick(&window->window(), Qt::Key_Return);
  EXPECT_TRUE(window->shows(u"secret.txt"_s));
  window->press(Qt::Key_Escape);
  window->type(u"half a sen"_s);
  paste(QStringList(12, fileNamed(u"more.txt"_s)));
  EXPECT_TRUE(window->shows((u"more.txt\n"_s).repeated(10) + u"+2"_s));
  window->press(Qt::Key_Escape);
  paste({fileNamed(u"secret.txt"_s)});
  QTest::keyClick(&window->window(), Qt::Key_Return);
  EXPECT_TRUE(window->shows(u"To: Everyone"_s));
  EXPECT_TRUE(window->shows(u"secret.txt"_s));
  for (const auto& words : {u"tence\r"_s, u" and so\r"_s}) {
    pass(1s);
    window->type(words);
  }
  window->press(Qt::Key_Tab);  // as for a column
  window->type(u" on"_s);
  window->compose({}, u", 안녕"_s);
  QTest::keyClick(&window->window(), Qt::Key_V, Qt::ControlModifier);
  EXPECT_TRUE(window->shows(u"secret.txt"_s));
  const QString typed = u"half a sentence and so on, 안녕"_s;
  EXPECT_EQ(window->focusedText(), typed);
  window->press(Qt::Key_Escape);
  ASSERT_TRUE(waitUntil([&] { return !window->find(u"secret.txt"_s); }));
  EXPECT_EQ(window->focusedText(), typed);
  EXPECT_TRUE(chat->state().uploads.isEmpty());

  // It goes where it was pasted, though another panel shows another conversation by then.
  service->gate.emplace();
  {
    ui::ComposerModel closed;
    closed.start(container, u"m1"_s, std::nullopt);
    EXPECT_TRUE(closed.paste());
  }
  window->window().findChild<ui::ChatPanelModel*>()->select(u"u:2"_s);
  pass(1s);
  window->press(Qt::Key_Return);
  ASSERT_EQ(chat->state().uploads.size(), 1);
  EXPECT_EQ(chat->state().uploads[0].recipientChatId, std::nullopt);
  EXPECT_EQ(chat->state().uploads[0].text, typed);

  // Who presses it again knows of the question.
  paste({fileNamed(u"more.txt"_s)});
  EXPECT_EQ(window->window().activeFocusItem()->property("placeholderText"),
            u"Message Participant privately…"_s);
  window->type(u"for you\r"_s);
  EXPECT_EQ(chat->state().uploads.size(), 1);
  window->type(u"\r"_s);
  EXPECT_EQ(chat->state().uploads.size(), 2);
}

// They have no place in the question then.
TEST_F(ChatPanel, WordsForAFileDoNotGetIntoTheMessageThatIsBeingCorrected) {
  stored = Json::array({message(1, u"Helo"_s, u"u:1"_s)});
  open();
  ASSERT_TRUE(shows(u"Helo"_s));
  window->window().findChild<ui::ChatPanelModel*>()->act(
      rowOf(u"Helo"_s)->property("key").toString(), u"edit"_s);
  service->gate.emplace();
  paste({fileNamed(u"notes.txt"_s)});
  window->type(u"my"_s);
  window->press(Qt::Key_Space);
  EXPECT_TRUE(chat->state().uploads.isEmpty());
  window->press(Qt::Key_Return);
  EXPECT_EQ(chat->state().uploads.size(), 1);
  EXPECT_TRUE(waitUntil([&] { return window->focusedText() == u"Helo"_s; }));
}

// Of some desktops: a click opens a file.
struct OneClickStyle : QProxyStyle {
  int styleHint(StyleHint hint, const QStyleOption* option, const QWidget* widget,
                QStyleHintReturn* more) const override {
    return hint == SH_ItemView_ActivateItemOnSingleClick ||
           QProxyStyle::styleHint(hint, option, widget, more);
  }
};

// Not the folder's first one by itself, nor the one that is marked, and none once its page is left.
TEST_F(ChatPanel, AFileIsSentOnlyWhenItWasChosen) {
  QApplication::setStyle(new OneClickStyle);
  fileNamed(u"all salaries.txt"_s);
  open();
  QPointer<QFileDialog> files;
  const auto ask = [&] {
    // A menu goes as another window comes or goes, and a press while it still goes opens none.
    EXPECT_TRUE(waitUntil([&] { return !files && !window->find(u"File"_s); }));
    window->activate();
    window->click(u"Attach"_s);
    window->click(u"File"_s);
    if (waitUntil([&] { return files = qobject_cast<QFileDialog*>(QApplication::activeWindow()); }))
      files->setDirectory(folder.path());
  };
  ask();
  ASSERT_TRUE(files);
  QTest::keyClick(files->focusWidget(), Qt::Key_Return);
  fileNamed(u"minutes.txt"_s);
  QTest::keyClicks(files->focusWidget(), u"minutes.txt"_s);
  QTest::keyClick(files->focusWidget(), Qt::Key_Return);
  settle();
  ASSERT_EQ(chat->state().messages.size(), 1);
  ASSERT_EQ(chat->state().messages.at(0)->attachments.size(), 1);
  EXPECT_EQ(chat->state().messages.at(0)->attachments[0].fileName, u"minutes.txt"_s);

  const auto mark = [&](const QString& file) {
    auto* const list = files->findChild<QTreeView*>();
    const QModelIndex row = files->findChild<QFileSystemModel*>()->index(file);
    EXPECT_TRUE(waitUntil([&] { return !list->visualRect(row).isEmpty(); }));
    QTest::mouseClick(list->viewport(), Qt::LeftButton, {}, list->visualRect(row).center());
    EXPECT_TRUE(files->isVisible());
  };
  ask();
  ASSERT_TRUE(files);
  const QString answer = fileNamed(u"re \"all salaries.txt\".txt"_s);
  mark(answer);
  QTest::keyClick(files->focusWidget(), Qt::Key_Return);
  settle();
  ASSERT_EQ(chat->state().messages.size(), 2);
  EXPECT_EQ(chat->state().messages.at(1)->attachments.size(), 1) << "not the one that it quotes";

  ask();
  ASSERT_TRUE(files);
  window->window().findChild<ui::ChatPanelModel*>()->select(u"u:2"_s);
  EXPECT_TRUE(!files || !files->isVisible()) << "they were for everybody";

  ask();
  ASSERT_TRUE(files);
  mark(answer);
  // Its menu has a loop of its own, within the program's; not so in newer Qt.
  QEventLoop program;
  QTimer::singleShot(0, &program, [&] {
    QTimer::singleShot(0, &program, [&] {
      ui::Modals::instance().leavePage();
      if (QWidget* const menu = QApplication::activePopupWidget()) {
        ADD_FAILURE() << "The menu of the window stays";
        menu->close();
      }
      program.quit();
    });
    Q_EMIT files->findChild<QTreeView*>()->customContextMenuRequested({});
  });
  program.exec();
  EXPECT_FALSE(files->isVisible());
  settle();
  EXPECT_EQ(chat->state().messages.size(), 2);
}

TEST_F(ChatPanel, AFolderCannotBeSentAndIsNotWrittenDown) {
  open();
  paste({folder.path()});
  EXPECT_EQ(window->focusedText(), QString());
  EXPECT_EQ(ui::Toasts::instance().message(),
            u"Folders can't be sent: "_s + QFileInfo(folder.path()).fileName());
  // What else there is to tell at once waits for it, or comes between.
  ui::Toasts::instance().showInTurn(u"Couldn't upload attachment: empty.txt"_s, 60'000);
  EXPECT_THAT(ui::Toasts::instance().message().toStdString(), testing::StartsWith("Folders"));
}

TEST_F(ChatPanel, AMessageOffersToWriteOnlyWhereOneMay) {
  stored = Json::array({message(1, u"Helo"_s, u"u:1"_s)});
  for (const bool mayWrite : {true, false}) {
    allowChat(mayWrite ? "EVERYONE" : "NO_ONE");
    open();
    ASSERT_TRUE(shows(u"Helo"_s));
    QStringList offered;
    for (const auto& entry : window->window().findChild<ui::ChatPanelModel*>()->messageMenu(
             rowOf(u"Helo"_s)->property("key").toString()))
      offered += entry.toMap()[u"value"_s].toString();
    EXPECT_TRUE(offered.contains(u"copy"_s));
    EXPECT_EQ(offered.contains(u"edit"_s), mayWrite);
    EXPECT_EQ(offered.contains(u"reply"_s), mayWrite);
  }
}

// Bookmarks stand together, whatever conversation they are of.
TEST_F(ChatPanel, AnAnswerIsOfferedBesideAMessageWhereOneMayWrite) {
  auto direct = message(1, u"Only you"_s);
  direct["recipientChatId"] = "u:1";
  stored = {direct, message(2, u"All of you"_s)};
  for (auto& one : stored) one["bookmarked"] = true;
  allowChat("GROUP_ONLY");
  container.set(providers::chatShowBookmarksOnlyProvider, true);
  open();
  for (const auto& [text, mayAnswer] : {std::pair(u"Only you"_s, false), {u"All of you"_s, true}}) {
    ASSERT_TRUE(shows(text));
    window->window().grabWindow();
    pointAt(*rowOf(text));
    ASSERT_EQ(offers().size(), 1);
    EXPECT_EQ(offers()[0]->property("canReply").toBool(), mayAnswer) << text.toStdString();
  }
}

TEST_F(ChatPanel, APictureThatCannotBeShownIsAFile) {
  auto cat = message(1, {});
  cat["attachments"] = {
      {{"id", 5}, {"fileName", "cat.png"}, {"mimeType", "image/png"}, {"sizeBytes", 2048}}};
  stored = Json::array({cat});
  const QString address = u"/meetings/m1/chat/attachments/5/links"_s;
  // The second is there, and no picture that could be read: its address may have aged.
  const std::pair<Json, int> cases[] = {{{{"downloadUrl", "https://files/cat.png"}}, 1},
                                        {{{"viewUrl", "http://127.0.0.1:1/cat.heic"}}, 2}};
  for (const auto& [links, asked] : cases) {
    service->answer = [&links, &address, others = service->answer](const core::HttpRequest& call) {
      return call.path == address ? FakeSender::json(200, links) : others(call);
    };
    service->calls.clear();
    open();
    EXPECT_TRUE(window->shows(u"2 KB"_s)) << links;
    EXPECT_TRUE(waitUntil([&] { return service->count(address) == asked; }));
  }
}

TEST_F(ChatPanel, ASoundWithoutAnAddressDoesNotKeepOneWaiting) {
  ui::AttachmentModel sound;
  sound.setProperty("attachment", QVariantMap{{u"fileName"_s, u"voice.mp3"_s}});
  sound.startWith(container);
  sound.play();
  EXPECT_FALSE(sound.opening());
  EXPECT_EQ(ui::Toasts::instance().message(), l10n::texts().chat_accessDenied());
}

// Their addresses age; that of a picture in sight stays with it.
TEST_F(ChatPanel, AFileIsAskedForEachTimeItIsOpened) {
  int asked = 0;
  service->answer = [&, others = service->answer](const core::HttpRequest& call) {
    if (!call.path.endsWith(u"/attachments/5/links")) return others(call);
    if (++asked > 3) return FakeSender::json(403, Json::object());
    return FakeSender::json(200, {{"viewUrl", u"https://files/%1"_s.arg(asked)}});
  };
  ui::AttachmentModel shown, file;
  shown.setProperty("eager", true);
  for (auto* const one : {&shown, &file}) {
    one->setProperty("meetingId", u"m1"_s);
    one->setProperty("attachment", QVariantMap{{u"id"_s, 5}, {u"fileName"_s, u"cat.png"_s}});
    one->startWith(container);
  }
  ASSERT_TRUE(waitUntil([&] { return shown.viewUrl() == u"https://files/1"; }));
  QStringList opened;
  QObject::connect(&file, &ui::AttachmentModel::playable,
                   [&](const QString& address) { opened += address; });
  for (const int times : {1, 2}) {
    file.play();
    ASSERT_TRUE(waitUntil([&] { return opened.size() == times; }));
  }
  file.play();
  ASSERT_TRUE(waitUntil(
      [] { return ui::Toasts::instance().message() == l10n::texts().chat_accessDenied(); }));
  EXPECT_EQ(opened, (QStringList{u"https://files/2"_s, u"https://files/3"_s}));
  EXPECT_EQ(shown.viewUrl(), u"https://files/1"_s);
}

TEST_F(ChatPanel, APictureThatHasGoneFromItsAddressIsAskedForOnce) {
  int asked = 0;
  service->answer = [&, others = service->answer](const core::HttpRequest& call) {
    if (!call.path.endsWith(u"/attachments/5/links")) return others(call);
    return ++asked < 3 ? FakeSender::json(200, {{"viewUrl", u"https://files/%1"_s.arg(asked)}})
                       : FakeSender::json(503, Json::object());
  };
  ui::AttachmentModel small, large, again;
  for (auto* const one : {&small, &large, &again}) {
    one->setProperty("meetingId", u"m1"_s);
    one->setProperty("attachment", QVariantMap{{u"id"_s, 5}, {u"fileName"_s, u"cat.png"_s}});
    one->setProperty("eager", true);
    one->startWith(container);
  }
  ASSERT_TRUE(waitUntil([&] { return large.viewUrl() == u"https://files/1"; }));
  for (int i = 0; i < 2; ++i) {
    large.askAnew();
    ASSERT_TRUE(waitUntil([&] { return large.viewUrl() == u"https://files/2"; }));
  }
  EXPECT_EQ(asked, 2) << "it may be no picture at all";
  again.askAnew();
  ASSERT_TRUE(waitUntil([&] { return asked == 3; }));
  testing_kit::deliverEvents();
  for (const auto* const one : {&small, &again}) {
    EXPECT_FALSE(one->denied()) << "nobody has forbidden it";
    EXPECT_EQ(one->viewUrl(), u"https://files/2"_s);
  }
}

// A text for one person never reaches another, whatever happens between typing and sending it.
TEST_F(ChatPanel, EachConversationHasItsOwnDraft) {
  auto direct = message(2, u"Only you"_s, u"u:1"_s);
  direct["recipientChatId"] = "u:2";
  stored = {message(1, u"Helo"_s, u"u:1"_s), direct};
  const auto meeting = container.keep(providers::chatNotifierProvider(u"m1"_s));
  open();
  ASSERT_TRUE(shows(u"Helo"_s));
  const auto panel = [&] { return window->window().findChild<ui::ChatPanelModel*>(); };
  const auto act = [&](const QString& text, const QString& entry) {
    ASSERT_TRUE(shows(text));
    panel()->act(rowOf(text)->property("key").toString(), entry);
  };
  const auto select = [&](const char* peer) { panel()->select(QString::fromLatin1(peer)); };
  const std::pair<const char*, std::function<void()>> steps[] = {
      {"", [&] { window->type(u"draft"_s); }},
      {"draft", [&] { select("u:2"); }},
      {"", [&] { window->type(u"secret"_s); }},
      {"secret", [&] { act(u"Only you"_s, u"reply"_s); }},
      {"secret", [&] { select(""); }},
      {"draft", [&] { act(u"Helo"_s, u"edit"_s); }},
      {"Helo", [&] { window->type(u"!"_s); }},
      {"Helo!", [&] { select("u:2"); }},
      {"secret", [&] { select(""); }},
      {"Helo!", [&] { window.reset(), open(); }},  // another panel took its place
      {"Helo!", [&] { window->click(u"Emoji"_s); }},
      {"Helo!", [&] { window->press(Qt::Key_Escape); }},  // closes only these
      {"Helo!", [&] { window->press(Qt::Key_Escape); }},
      {"draft", [&] { window->press(Qt::Key_Return); }},
      {"", [&] { select("u:2"); }},
      {"secret", [&] { window->press(Qt::Key_Return); }},
      {"", [&] { window->type(u"x"_s); }},
      {"x", [&] { window->press(Qt::Key_Backspace); }},
      {"", [&] { select(""); }},
      {"", [&] { QTest::keyClick(&window->window(), Qt::Key_Z, Qt::ControlModifier); }},
      {"", [] {}},
  };
  for (int i = 0; const auto& [field, next] : steps) {
    EXPECT_EQ(window->focusedText().toStdString(), field) << "before step " << i++;
    next();
  }
  EXPECT_EQ(written(), (QStringList{u"all: draft"_s, u"u:2: secret"_s}));
  EXPECT_TRUE(chat->state().messages.at(3)->replyTo);
}

// Elsewhere in the meeting they undo the last drawing.
TEST_F(ChatPanel, KeysUndoTheTextWhereverTheKeyboardIsInIt) {
  open();
  window->type(u"draft"_s);
  window->window().findChild<QQuickItem*>(u"messages"_s)->forceActiveFocus();
  QKeyEvent asked(QEvent::ShortcutOverride, Qt::Key_Z, Qt::ControlModifier);
  asked.ignore();
  QCoreApplication::sendEvent(&window->window(), &asked);
  EXPECT_TRUE(asked.isAccepted());
  QTest::keyClick(&window->window(), Qt::Key_Z, Qt::ControlModifier);
  EXPECT_EQ(window->focusedText(), u""_s);
}

TEST_F(ChatPanel, WordsStayInSightWhenTheOnlyOneWhoMayReadThemLeaves) {
  allowChat("HOSTS_ONLY");
  const auto host = [&] {
    client->room->join(
        {.identity = u"b"_s, .name = u"Bo"_s, .metadata = uR"({"chatId":"u:2","role":"host"})"_s});
    settle();
  };
  host();
  open();
  window->window().findChild<ui::ChatPanelModel*>()->select(u"u:2"_s);
  ASSERT_TRUE(window->shows(u"Message Bo privately…"_s));
  WindowDriver::compose(u"a"_s, {});
  client->room->leave(u"b"_s);
  settle();
  WindowDriver::compose({}, u"a"_s);
  window->type(u" b"_s);
  window->press(Qt::Key_Return);
  EXPECT_EQ(window->focusedText(), u"a b"_s);
  EXPECT_EQ(written(), QStringList());
  host();
  window->press(Qt::Key_Return);
  EXPECT_EQ(written(), QStringList{u"u:2: a b"_s});
}

// A window that grows puts the panel elsewhere, and the question stays.
TEST_F(ChatPanel, AMessageIsDeletedAlsoWhenItsPanelHasGoneBeforeTheAnswer) {
  stored = {message(1, u"Helo"_s, u"u:1"_s), message(2, u"Is it?"_s)};
  open();
  ASSERT_TRUE(shows(u"Helo"_s));
  const auto kept = container.keep(providers::chatNotifierProvider(u"m1"_s));
  auto* const panel = window->window().findChild<ui::ChatPanelModel*>();
  panel->act(rowOf(u"Helo"_s)->property("key").toString(), u"delete"_s);
  ASSERT_TRUE(window->shows(u"Delete this message for everyone?"_s));
  rest();
  delete panel;
  window->press(Qt::Key_Tab);  // from Cancel
  window->press(Qt::Key_Return);
  EXPECT_TRUE(waitUntil([&] { return chat->state().find(1)->changing; }));
}

TEST_F(ChatPanel, WhatADraftSpeaksOfCanBeDeletedMeanwhile) {
  stored = {message(1, u"Helo"_s, u"u:1"_s), message(2, u"Is it?"_s)};
  open();
  ASSERT_TRUE(shows(u"Helo"_s));
  auto* const panel = window->window().findChild<ui::ChatPanelModel*>();
  const auto act = [&](const QString& text, const QString& entry) {
    panel->act(rowOf(text)->property("key").toString(), entry);
  };
  act(u"Is it?"_s, u"reply"_s);
  EXPECT_EQ(panel->composer()->aboutLine(), u"Is it?"_s);
  window->type(u"Yes"_s);
  act(u"Helo"_s, u"edit"_s);
  window->type(u" there"_s);
  for (auto& one : stored) one["deleted"] = true;
  pass(2s);
  EXPECT_EQ(window->focusedText(), u"Helo there\nYes"_s);
  EXPECT_EQ(panel->composer()->about(), u"reply"_s);
  EXPECT_EQ(panel->composer()->aboutLine(), u"This message was deleted"_s);
}

TEST_F(ChatPanel, AHalfWrittenCorrectionOutlivesTheChoiceOfAnotherMessage) {
  stored = {message(1, u"Helo"_s, u"u:1"_s), message(2, u"Bye"_s, u"u:1"_s)};
  open();
  ASSERT_TRUE(shows(u"Helo"_s));
  const auto choose = [&](const QString& text, const QString& entry) {
    window->window().findChild<ui::ChatPanelModel*>()->act(rowOf(text)->property("key").toString(),
                                                           entry);
    return window->focusedText().toStdString();
  };
  choose(u"Helo"_s, u"edit"_s);
  window->type(u" there"_s);
  EXPECT_EQ(choose(u"Helo"_s, u"edit"_s), "Helo there");
  EXPECT_EQ(choose(u"Bye"_s, u"edit"_s), "Bye");
  EXPECT_EQ(choose(u"Bye"_s, u"reply"_s), "Helo there");
  window->press(Qt::Key_Return);
  chat->editMessage(1, u"Hello"_s);
  EXPECT_EQ(choose(u"Helo"_s, u"edit"_s), "Hello");
  EXPECT_EQ(choose(u"Bye"_s, u"reply"_s), "") << "that one is on its way already";
}

TEST_F(ChatPanel, WhoChoosesAnEmojiInALowWindowSeesToWhomHeWrites) {
  open();
  window->type(QString(300, u'm'));
  for (int i = 0; i < 2; ++i) window->press(Qt::Key_Backtab);
  ASSERT_EQ(window->focusedText(), u"Emoji"_s);
  window->press(Qt::Key_Space);
  ASSERT_TRUE(window->shows(u"😀"_s));
  window->window().setHeight(340);
  ASSERT_TRUE(waitUntil([&] { return window->window().contentItem()->height() == 340; }));
  window->window().grabWindow();
  const auto top = [&](const QString& text) { return window->find(text)->mapToScene({}).y(); };
  EXPECT_GT(top(u"Attach"_s), top(u"To: Everyone"_s));
}

TEST_F(ChatPanel, ASpaceBetweenWordsPressesNoButton) {
  const auto usual = std::exchange(ui::Unasked::clock(), clock);
  const auto restored = qScopeGuard([&] { ui::Unasked::clock() = usual; });
  open();
  pass(1s);
  window->type(u"nice"_s);
  window->click(u"Emoji"_s);
  window->click(u"🐵"_s);  // the animals
  window->type(u" work"_s);
  EXPECT_EQ(window->focusedText(), u"nice work"_s);
  for (const auto& menu : {u"More"_s, u"New Chat"_s, u"Attach"_s}) {
    window->click(menu);
    window->press(Qt::Key_Escape);  // who thinks better of it writes on
    window->type(u" x"_s);
    EXPECT_EQ(window->focusedText(), u"nice work x"_s) << menu.toStdString();
    for (int i = 0; i < 2; ++i) window->press(Qt::Key_Backspace);
  }
  window->press(Qt::Key_Tab);  // as for a column
  window->type(u" today"_s);
  EXPECT_EQ(window->focusedText(), u"nice work today"_s);
  EXPECT_EQ(written(), QStringList());
  window->press(Qt::Key_Tab);
  pass(1s);
  window->press(Qt::Key_Space);
  EXPECT_EQ(written(), QStringList{u"all: nice work today"_s});
}

// Until a name is chosen, Enter does not send.
TEST_F(ChatPanel, TheKeysChooseAmongNames) {
  for (const auto& [id, name] : {std::pair(u"u:2"_s, u"Ines Carvalho"_s), {u"u:3"_s, u"Ingo"_s}})
    client->room->join({.identity = id, .name = name, .metadata = uR"({"chatId":"%1"})"_s.arg(id)});
  settle();
  open();
  const auto field = [&](const char* typed, const QList<Qt::Key>& keys) {
    window->type(QString::fromLatin1(typed));
    for (const auto key : keys) window->press(key);
    const QString text = window->focusedText();
    window->press(Qt::Key_Return);
    return text.toStdString();
  };
  EXPECT_EQ(field("@in", {Qt::Key_Return}), "@Ines Carvalho ");
  EXPECT_EQ(field("@in", {Qt::Key_Down, Qt::Key_Return}), "@Ingo ");
  EXPECT_EQ(field("@in", {Qt::Key_Up, Qt::Key_Tab}), "@Ingo ");
  EXPECT_EQ(field("@in", {Qt::Key_Escape}), "@in");
  EXPECT_EQ(written(), (QStringList{u"all: @[Ines Carvalho](u:2)"_s, u"all: @[Ingo](u:3)"_s,
                                    u"all: @[Ingo](u:3)"_s, u"all: @in"_s}));
  auto* const panel = window->window().findChild<ui::ChatPanelModel*>();
  ASSERT_TRUE(shows(u"@[Ines Carvalho](u:2)"_s));
  panel->act(rowOf(u"@[Ines Carvalho](u:2)"_s)->property("key").toString(), u"copy"_s);
  EXPECT_EQ(QGuiApplication::clipboard()->text(), u"@Ines Carvalho"_s);
}

TEST_F(ChatPanel, EnterInANewChatTakesThePersonWhoWasTypedAndNeverEveryoneInstead) {
  allowChat("EVERYONE");
  for (const auto& [id, name] : {std::pair(u"u:2"_s, u"Steven"_s), {u"u:3"_s, u"Eve Carter"_s}})
    client->room->join({.identity = id, .name = name, .metadata = uR"({"chatId":"%1"})"_s.arg(id)});
  settle();
  open();
  const auto* const panel = window->window().findChild<ui::ChatPanelModel*>();
  window->click(u"New Chat"_s);
  window->press(Qt::Key_Down);
  window->type(u"steven"_s);
  window->press(Qt::Key_Return);
  EXPECT_EQ(panel->peer(), u"u:2"_s) << "after a look at the list";
  const std::pair<QString, QString> cases[] = {{u"eve"_s, u"u:3"_s},  {{}, u"u:3"_s},
                                               {u"everyone"_s, {}},   {u"st"_s, u"u:2"_s},
                                               {u"ever"_s, u"u:2"_s}, {u"arte"_s, u"u:2"_s}};
  for (const auto& [typed, taken] : cases) {
    window->click(u"New Chat"_s);
    window->type(typed);
    window->press(Qt::Key_Return);
    EXPECT_EQ(panel->peer(), taken) << typed.toStdString();
  }
}

// A press completes the word that an input method puts together, before it reaches anything.
TEST_F(ChatPanel, APressTakesWhomOneSeesWhileANameIsPutTogether) {
  allowChat("EVERYONE");
  for (const auto& [id, name] :
       {std::pair(u"u:2"_s, u"김민수"_s), {u"u:3"_s, u"박철민"_s}, {u"u:4"_s, u"이철호"_s}})
    client->room->join({.identity = id, .name = name, .metadata = uR"({"chatId":"%1"})"_s.arg(id)});
  settle();
  open();
  const auto pressSecond = [&](const QString& word) {
    window->compose(word, {});
    ASSERT_TRUE(waitUntil([&] { return !window->find(u"김민수"_s); }));
    window->window().grabWindow();  // everything has its place
    const QPoint place = window->find(u"이철호"_s)->mapToScene({5, 5}).toPoint();
    window->compose({}, word);
    testing_kit::clickAt(window->window(), place);
  };
  window->type(u"@"_s);
  for (const auto& accent : {u"´"_s, u"~"_s, u"ˇ"_s}) {
    window->compose(accent, {});
    EXPECT_TRUE(window->find(u"김민수"_s)) << "it waits for its letter: " << accent.toStdString();
  }
  QTest::keyClick(&window->window(), Qt::Key_A, Qt::ControlModifier);
  window->compose(u"안"_s, {});
  EXPECT_TRUE(waitUntil([&] { return !window->find(u"김민수"_s); })) << "another word in its place";
  window->compose({}, {});
  window->type(u"@"_s);
  pressSecond(u"처"_s);
  EXPECT_EQ(window->focusedText(), u"@이철호 "_s);
  window->click(u"New Chat"_s);
  pressSecond(u"철"_s);
  EXPECT_EQ(window->window().findChild<ui::ChatPanelModel*>()->peer(), u"u:4"_s);
}

TEST_F(ChatPanel, WhoHasCopiedOrChosenFilesGoesOnWriting) {
  stored = Json::array({message(1, u"Helo"_s)});
  open();
  ASSERT_TRUE(shows(u"Helo"_s));
  auto* const panel = window->window().findChild<ui::ChatPanelModel*>();
  list->forceActiveFocus();
  panel->act(rowOf(u"Helo"_s)->property("key").toString(), u"copy"_s);
  window->type(u"so"_s);
  EXPECT_EQ(window->focusedText(), u"so"_s);
  list->forceActiveFocus();
  panel->composer()->attach({QUrl::fromLocalFile(fileNamed(u"notes.txt"_s))});
  window->type(u"and"_s);
  EXPECT_EQ(window->focusedText(), u"and"_s);
  // Whatever was clicked since.
  list->forceActiveFocus();
  window->type(u" no"_s);
  EXPECT_EQ(window->focusedText(), u"and no"_s);
  list->forceActiveFocus();
  QTest::keyClick(&window->window(), Qt::Key_V, Qt::ControlModifier);
  EXPECT_EQ(window->focusedText(), u"and noHelo"_s);
}

}  // namespace

#include "panel_test.moc"
