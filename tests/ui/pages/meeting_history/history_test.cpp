#include <QDesktopServices>

#include "providers/meetings/meetings_service.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/pages/meeting_history/past_sessions_model.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;
using kit::Json;

namespace {

const QString sessions = u"/meetings/over/sessions"_s;

class History : public meetings_test::Meetings {
 protected:
  void SetUp() override { meetings = Json::array({meeting("over", -24 * 60, "ENDED")}); }
  Json session(int id, int messages = 0) const {
    return {{"id", id},
            {"title", "Session"},
            {"startedAt", at(-24 * 60 - id)},
            {"endedAt", at(-23 * 60)},
            {"durationSeconds", 60 + id},
            {"messageCount", messages}};
  }
};

TEST_F(History, AFailedFirstLoadCanBeTriedAgain) {
  broken += sessions;
  open(u"/meetings/over"_s);
  PageDriver page(container, {1280, 900});
  ASSERT_TRUE(page.shows(u"Failed to load history"_s));
  broken.clear();
  answers[sessions] = {{"sessions", {session(1)}}};
  page.click(u"Retry"_s);
  // The only one is open.
  EXPECT_TRUE(page.shows(u"No recordings in this session."_s));
  EXPECT_FALSE(page.find(u"Failed to load history"_s));
}

TEST_F(History, ManySessionsShowTheLatestFirst) {
  Json all = Json::array();
  for (int id = 1; id <= 6; ++id) all += session(id);
  answers[sessions] = {{"sessions", all}};
  open(u"/meetings/over"_s);
  PageDriver page(container, {1280, 2000});
  ASSERT_TRUE(page.shows(u"Past sessions"_s));
  EXPECT_TRUE(page.find(u"Date & Time"_s));
  EXPECT_TRUE(page.shows(u"1:05"_s));
  page.click(u"View all"_s);
  EXPECT_TRUE(waitUntil([&] { return !page.find(u"View all"_s); }));
}

TEST_F(History, TheStoredChatHasPrivateWordsButNoneOfBreakoutRooms) {
  const auto says = [&](int id, const char* name, Json room, Json to = nullptr) {
    return Json{{"id", id},
                {"senderName", name},
                {"senderChatId", name},
                {"content", "Hi"},
                {"sentAt", at(-24 * 60)},
                {"breakoutRoomId", room},
                {"messageType", "CHAT"},
                {"recipientChatId", to}};
  };
  Json held = session(3, 2);
  held["id"] = 4503599627370497;  // as where ids are made from the time
  answers[sessions] = {{"sessions", {held}}};
  answers[sessions + u"/4503599627370497/chat"_s] = {
      {"messages", {says(1, "Ben", nullptr), says(2, "Cleo", 5), says(4, "Dora", nullptr, "u:1")}}};
  open(u"/meetings/over"_s);
  PageDriver page(container, {420, 1400});
  ASSERT_TRUE(page.shows(u"Chat · 2"_s));
  page.click(u"Show details"_s);
  EXPECT_TRUE(page.shows(u"Ben"_s));
  EXPECT_TRUE(page.shows(u"Dora"_s));
  EXPECT_FALSE(page.find(u"Cleo"_s));
  EXPECT_TRUE(page.shows(u"This meeting has ended. The chat is read-only."_s));
}

TEST_F(History, AnAnswerInTheStoredChatDoesNotKeepWhatWasDeleted) {
  answers[sessions] = {{"sessions", {session(3, 2)}}};
  answers[sessions + u"/3/chat"_s] = {
      {"messages",
       {{{"id", 1}, {"deleted", true}},
        {{"id", 2},
         {"content", "Oh"},
         {"senderName", "Cleo"},
         {"replyTo", {{"id", 1}, {"senderName", "Ben"}, {"content", "secret"}}}}}}};
  open(u"/meetings/over"_s);
  PageDriver page(container, {420, 1400});
  ASSERT_TRUE(page.shows(u"Chat · 2"_s));
  page.click(u"Show details"_s);
  EXPECT_TRUE(page.shows(u"Cleo"_s));
  EXPECT_TRUE(page.find(u"Ben"_s));
  EXPECT_FALSE(page.find(u"secret"_s));
}

TEST_F(History, WhatBelongsToNoSessionIsShownBelowThem) {
  answers[sessions] = {{"sessions", {{{"id", 1}, {"title", "Monday"}}}}};
  answers[u"/meetings/over/livekit/recording"_s] = {
      {"recordings",
       {{{"id", 1}, {"name", "First"}, {"sessionId", 1}, {"status", "PROCESSING"}},
        {{"id", 2}, {"name", "Loose"}, {"status", "FAILED"}},
        {{"id", 3}, {"name", "Lost"}, {"sessionId", 7}, {"status", "STARTING"}}}}};
  answers[u"/meetings/over/whiteboards"_s] = {
      {"whiteboards",
       {{{"id", 1}, {"title", "Plan"}, {"sessionId", 1}},
        {{"id", 2}, {"title", "Sketch"}},
        {{"id", 3}, {"title", "Ideas"}, {"sessionId", 7}}}}};
  open(u"/meetings/over"_s);
  PageDriver page(container, {420, 2000});
  ASSERT_TRUE(page.shows(u"Past sessions"_s));
  EXPECT_TRUE(page.shows(u"Sketch"_s));
  EXPECT_TRUE(page.find(u"Ideas"_s));
  EXPECT_FALSE(page.find(u"Plan"_s)) << "it is its session's, which is closed";

  page.click(u"Monday"_s);
  EXPECT_TRUE(page.shows(u"First"_s));
  EXPECT_TRUE(page.find(u"Plan"_s));
  EXPECT_TRUE(page.find(u"Saving recording…"_s)) << "nothing has failed that is being prepared";
  page.click(u"Recordings"_s);
  EXPECT_TRUE(page.shows(u"Loose"_s));
  EXPECT_TRUE(page.find(u"Failed"_s));
  EXPECT_TRUE(page.find(u"Lost"_s));
}

class Browser : public QObject {
  Q_OBJECT

 public:
  Browser() { QDesktopServices::setUrlHandler(u"https"_s, this, "open"); }
  ~Browser() override { QDesktopServices::unsetUrlHandler(u"https"_s); }
  Q_INVOKABLE void open(const QUrl& url) { opened += url.toString(); }

  QStringList opened;
};

TEST_F(History, ARecordingIsOpenedWhereItIsNowAndWithoutAnAnswerWhereItWas) {
  const QString list = u"/meetings/over/livekit/recording"_s;
  const auto isAt = [&](const char* address) {
    answers[list] = {
        {"recordings",
         {{{"id", 1}, {"status", "COMPLETED"}, {"available", true}, {"playbackUrl", address}}}}};
  };
  isAt("https://files/old");
  open(u"/meetings/over"_s);
  ui::PastSessionsModel page;
  page.setProperty("meetingId", u"over"_s);
  page.startWith(container);
  ASSERT_TRUE(waitUntil([&] { return page.sessions()->rowCount() == 1; }));
  Browser browser;
  isAt("https://files/new");
  page.play(u"recording/1"_s);
  EXPECT_TRUE(waitUntil([&] { return browser.opened == QStringList{u"https://files/new"_s}; }));

  service->gate.emplace();
  page.play(u"recording/1"_s);
  deliverEvents();
  EXPECT_EQ(browser.opened.size(), 1);
  clock->advance(std::chrono::seconds(3));
  EXPECT_TRUE(waitUntil([&] { return browser.opened.size() == 2; }));
  EXPECT_EQ(browser.opened.last(), u"https://files/old"_s);
}

}  // namespace

#include "history_test.moc"
