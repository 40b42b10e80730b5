// One person's chat against a service that does what the test says.
#include "fake_service/channel_address.h"
#include "providers/chat/chat_drafts.h"
#include "providers/chat/chat_history.h"
#include "providers/chat/chat_notifier.h"
#include "providers/realtime/websocket_provider.h"
#include "testing/meeting.h"

using namespace providers;
using namespace testing_kit;
using namespace std::chrono_literals;
using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using fake_service::StompServer;
using kit::Json;

namespace {

const QString topic = u"/topic/meeting/m1/chat"_s;
const QString queue = u"/user/queue/meeting/m1/chat"_s;

class Chat : public Meeting {
 protected:
  Chat() {
    const auto others = service->answer;
    service->answer = [this, others](const core::HttpRequest& call) {
      return call.path.endsWith(u"/m1/chat") ? answerHistory(call) : others(call);
    };
    join();
  }

  // The newest messages, or those that follow an id, which is at least 1; never more than
  // `mostGiven`.
  core::HttpResponse answerHistory(const core::HttpRequest& call) {
    Json messages = Json::array();
    std::int64_t since = 0, limit = 0;
    for (const auto& [name, value] : call.query) {
      if (name == u"sinceId") since = value.toLongLong();
      if (name == u"limit") limit = value.toLongLong();
    }
    asked += since;
    if (limit > 500) return FakeSender::json(400, {{"message", "At most 500"}});
    if (call.query.contains({u"sinceId"_s, u"0"_s})) return FakeSender::json(400, Json::object());
    if (since > lastGiven) return FakeSender::json(429, Json::object());
    for (const auto& message : stored)
      if (message["id"].get<std::int64_t>() > since) messages.push_back(message);
    const auto most = std::min(limit, mostGiven);
    while (static_cast<std::int64_t>(messages.size()) > most)
      messages.erase(since > 0 ? messages.size() - 1 : 0);
    return historyStatus == 200
               ? FakeSender::json(200, {{"messages", messages}, {"readState", readers}})
               : FakeSender::json(historyStatus, Json::object());
  }

  void open() {
    opened = container.keep(chatNotifierProvider(u"m1"_s));
    chat = container.holder(chatNotifierProvider(u"m1"_s));
    settle();
  }
  void close() {
    opened = {};
    chat.reset();
    settle();
  }
  bool connect() {
    container.holder(webSocketNotifierProvider)->connect().detach();
    return isConnected();
  }
  bool isConnected() {
    const bool up = waitUntil([&] { return server->subscriptions().contains(queue); });
    settle();
    return up;
  }
  void killService() {
    const auto port = server->port();
    server.reset();
    EXPECT_TRUE(
        waitUntil([&] { return !container.read(webSocketNotifierProvider).isConnected(); }));
    server = std::make_unique<StompServer>(port);
  }

  // A live frame, and time for it to arrive.
  void tell(Json frame, const QString& destination = topic) {
    server->publish(destination, kit::toJsonText(frame));
    server->publish(
        topic, uR"({"op":"RECEIPT","senderChatId":"mark","lastReadMessageId":%1})"_s.arg(++mark));
    EXPECT_TRUE(waitUntil(
        [&] { return chat->state().readers.value(u"mark"_s).lastReadMessageId == mark; }));
  }
  static Json message(std::int64_t id, const QString& text, const QString& from = u"u:2"_s) {
    return {{"id", id}, {"content", text}, {"senderChatId", from}, {"senderName", u"N"_s + from}};
  }
  static Json to(const QString& recipient, Json frame) {
    frame["recipientChatId"] = recipient;
    return frame;
  }
  static Json gone(std::int64_t id) {
    auto frame = message(id, {});
    frame["deleted"] = true;
    return frame;
  }
  static Json news(std::int64_t id, const char* event) {
    return {{"id", id}, {"messageType", "SYSTEM"}, {"eventType", event}};
  }
  static Json begins(std::int64_t id) { return news(id, "MEETING_STARTED"); }
  static Json ends(std::int64_t id) { return news(id, "MEETING_ENDED"); }
  static Json meeting(const char* status) {
    return {{"id", 1},         {"meetingUuid", "m1"},   {"title", "Standup"},
            {"hostUserId", 7}, {"hostUsername", "ada"}, {"meetingStatus", status}};
  }
  static Json answer(std::int64_t id, std::int64_t to) {
    auto frame = message(id, u"Oh"_s);
    frame["replyTo"] = {{"id", to}, {"content", "secret"}};
    return frame;
  }
  static Json op(const char* name, Json frame) {
    frame["op"] = name;
    return frame;
  }
  // What can be read of the messages that are answered.
  QStringList quotes() const {
    QStringList list;
    chat->state().messages.forEach([&](const auto& one) {
      if (one->replyTo)
        list += one->replyTo->content.value_or(one->replyTo->deleted ? u"-"_s : u""_s);
    });
    return list;
  }
  QStringList texts() const {
    QStringList list;
    chat->state().messages.forEach([&](const auto& one) {
      list += one->content + (one->notSent ? u" ✗"_s : one->localEcho ? u" …"_s : QString());
    });
    return list;
  }
  QList<Json> sent(const QString& destination = u"/app/meeting/m1/chat"_s) const {
    QList<Json> bodies;
    for (const auto& frame : server->received(u"SEND"_s))
      if (frame.header(u"destination") == destination) bodies += *kit::parseJson(frame.body);
    return bodies;
  }
  bool hasSent(qsizetype count) {
    return waitUntil([&] { return sent().size() == count; });
  }
  // What the service was asked to change since the line came up, in order.
  QStringList changes() const {
    QStringList all;
    for (const auto& frame : server->received(u"SEND"_s)) {
      const auto body = kit::parseJson(frame.body);
      const auto action = frame.header(u"destination").section(u'/', -1);
      if (action == u"edit") all += kit::textMember(*body, "content").value();
      if (action == u"delete") all += u"-"_s;
    }
    return all;
  }
  bool hasChanged(const QStringList& expected) {
    return waitUntil([&] { return changes() == expected; });
  }
  void answerChange(const QString& text) {
    auto frame = message(1, text, u"u:1"_s);
    frame["op"] = text.isEmpty() ? "DELETE" : "EDIT";
    frame["deleted"] = text.isEmpty();
    tell(frame);
  }
  ChatDraft draft(const std::optional<QString>& peer = {}) const {
    return chatDraft(container, u"m1"_s, peer);
  }

  std::unique_ptr<StompServer> server = std::make_unique<StompServer>();
  const fake_service::ChannelAddress address{*server};
  QList<Json> stored;
  Json readers = Json::array();
  QList<std::int64_t> asked;
  int historyStatus = 200;
  std::int64_t mostGiven = 500;
  static constexpr auto all = std::numeric_limits<std::int64_t>::max();
  std::int64_t lastGiven = all;  // what follows this one cannot be had
  int mark = 0;
  kit::Subscription opened;
  std::shared_ptr<ChatNotifier> chat;
};

TEST_F(Chat, SendsWhatIsWrittenAndShowsItAtOnce) {
  open();
  ASSERT_TRUE(connect());
  chat->send({.text = u"  \n "_s});
  chat->send({.text = u" hello "_s});
  EXPECT_EQ(texts(), QStringList{u"hello …"_s});
  ASSERT_TRUE(hasSent(1));
  const auto first = sent()[0];
  EXPECT_EQ(first, (Json{{"content", "hello"},
                         {"clientMessageId", first["clientMessageId"]},
                         {"contentType", "TEXT"}}));

  tell(message(20, u"between"_s));
  chat->send({.recipientChatId = u"u:2"_s,
              .replyTo = chat->state().messages.at(0),
              .contentType = u"FILE"_s,
              .attachments = {{.objectKey = u"key"_s, .fileName = u"a.pdf"_s}}});
  ASSERT_TRUE(hasSent(2));
  EXPECT_EQ(sent()[1]["replyToId"], 20);
  EXPECT_EQ(sent()[1]["attachments"].size(), 1u);

  auto copy = message(21, u"hello"_s, u"u:1"_s);
  copy["clientMessageId"] = first["clientMessageId"];
  tell(copy);
  EXPECT_EQ(texts(), (QStringList{u"between"_s, u"hello"_s, u" …"_s}));
  EXPECT_EQ(chat->state().unreadCount(), 1);
}

TEST_F(Chat, KeepsTheServicesOrderAndEachMessageOnce) {
  stored = {message(5, u"five"_s)};
  open();
  ASSERT_TRUE(connect());
  for (const int id : {10, 12, 11, 11, 5}) tell(message(id, QString::number(id)));
  EXPECT_EQ(texts(), (QStringList{u"five"_s, u"10"_s, u"11"_s, u"12"_s}));
  tell({{"type", "WHITEBOARD"}});
  EXPECT_EQ(texts().size(), 4) << "no message at all";
  // A service that forgot it had the message stores it again.
  auto twice = message(13, u"once"_s);
  twice["clientMessageId"] = "c";
  tell(twice);
  twice["id"] = 14;
  tell(twice);
  EXPECT_EQ(texts().size(), 5);
}

TEST_F(Chat, CountsWhatIsNotOnScreen) {
  open();
  ASSERT_TRUE(connect());
  tell(message(1, u"a"_s));
  tell(message(2, u"mine"_s, u"u:1"_s));
  tell(to(u"u:1"_s, message(3, u"b"_s, u"u:3"_s)), queue);
  EXPECT_EQ(chat->state().groupUnread, 1);
  EXPECT_EQ(chat->state().unreadByPeer, (QMap<QString, int>{{u"u:3"_s, 1}}));

  chat->setActiveConversation(u"u:3"_s);
  EXPECT_EQ(chat->state().unreadCount(), 2);
  chat->setPanelOpen(true);
  tell(to(u"u:1"_s, message(4, u"c"_s, u"u:3"_s)), queue);
  tell(to(u"u:1"_s, message(5, u"d"_s, u"u:4"_s)), queue);
  EXPECT_EQ(chat->state().unreadByPeer, (QMap<QString, int>{{u"u:4"_s, 1}}));
  EXPECT_EQ(chat->state().directPeers, (QStringList{u"u:4"_s, u"u:3"_s}));
  chat->setActiveConversation(std::nullopt);
  EXPECT_EQ(chat->state().groupUnread, 0);

  EXPECT_EQ(peerWithNewUnread({{u"A"_s, 1}}, {{u"A"_s, 1}, {u"B"_s, 1}}), u"B"_s);
  EXPECT_EQ(peerWithNewUnread({{u"A"_s, 2}}, {{u"A"_s, 1}}), std::nullopt);
}

// What was there before one came has a badge when it lies above the mark that the service keeps.
// Without one, a person comes for the first time: only what was said to him alone was missed.
TEST_F(Chat, CountsWhatWasMissedBeforeOneCame) {
  struct Case {
    std::optional<int> mark;
    int everybody;
    QMap<QString, int> direct;
  };
  const Case cases[] = {{std::nullopt, 0, {{u"u:3"_s, 1}}},
                        {0, 2, {{u"u:3"_s, 1}}},
                        {1, 1, {{u"u:3"_s, 1}}},
                        {3, 1, {}},
                        {4, 0, {}}};
  auto gone = message(5, {});
  gone["deleted"] = true;
  stored = {message(1, u"a"_s), to(u"u:1"_s, message(2, u"b"_s, u"u:3"_s)),
            message(3, u"mine"_s, u"u:1"_s), message(4, u"c"_s), gone};
  for (const auto& [mark, everybody, direct] : cases) {
    readers = Json::array();
    if (mark) readers.push_back({{"chatId", "u:1"}, {"lastReadMessageId", *mark}});
    open();
    EXPECT_EQ(chat->state().groupUnread, everybody) << mark.value_or(-1);
    EXPECT_EQ(chat->state().unreadByPeer, direct) << mark.value_or(-1);
    opened.cancel();
    settle();
  }
}

TEST_F(Chat, ADeletedMessageIsNotUnread) {
  open();
  ASSERT_TRUE(connect());
  tell(to(u"u:1"_s, message(1, u"oops"_s, u"u:3"_s)), queue);
  tell(message(2, u"oops"_s));
  tell(message(3, u"yes"_s));
  for (const int id : {1, 2, 2}) {
    auto gone = message(id, {});
    gone["op"] = "DELETE";
    gone["deleted"] = true;
    tell(id == 1 ? to(u"u:1"_s, gone) : gone);
  }
  EXPECT_EQ(chat->state().groupUnread, 1);
  EXPECT_TRUE(chat->state().unreadByPeer.isEmpty());
}

TEST_F(Chat, FollowsChangesOfMessages) {
  stored = {message(1, u"one"_s), message(2, u"two"_s)};
  stored[0]["bookmarked"] = true;
  open();
  ASSERT_TRUE(connect());
  auto edit = message(1, u"ONE"_s);
  edit["op"] = "EDIT";
  edit["bookmarked"] = false;
  tell(edit);
  EXPECT_EQ(chat->state().messages.at(0)->content, u"ONE"_s);
  EXPECT_EQ(chat->state().bookmarked().size(), 1);

  for (const int id : {1, 2})
    tell({{"op", "PIN"}, {"id", id}, {"pinnedAt", u"2026-01-01T00:00:0%1Z"_s.arg(id)}});
  ASSERT_EQ(chat->state().pinned.size(), 2);
  EXPECT_EQ(chat->state().pinned[0]->content, u"two"_s);
  auto gone = message(2, {});
  gone["op"] = "DELETE";
  gone["deleted"] = true;
  tell(gone);
  EXPECT_EQ(chat->state().pinned.size(), 1);

  const LogLines log;
  tell({{"op", "EDIT"}, {"id", 77}});
  tell({{"content", 5}});
  server->publish(topic, u"{"_s);
  tell(Json::array());
  EXPECT_EQ(texts(), (QStringList{u"ONE"_s, QString()}));
  EXPECT_TRUE(log.contain(u"Unparseable chat frame: "_s));
}

// The service leaves its text in each answer.
TEST_F(Chat, WhatIsDeletedCannotBeReadInAnswersEither) {
  stored = {gone(1), answer(2, 1), to(u"u:1"_s, message(3, u"secret"_s)),
            to(u"u:1"_s, answer(4, 3)), answer(5, 2)};
  open();
  ASSERT_TRUE(connect());
  EXPECT_EQ(quotes(), (QStringList{u"-"_s, u"secret"_s, u"secret"_s}));
  chat->send({.text = u"Ah"_s, .recipientChatId = u"u:2"_s, .replyTo = chat->state().find(3)});
  EXPECT_EQ(quotes().last(), u"secret"_s);
  tell(op("DELETE", to(u"u:1"_s, gone(3))), queue);
  EXPECT_EQ(quotes(), (QStringList{u"-"_s, u"-"_s, u"secret"_s, u"-"_s}));
  tell(to(u"u:1"_s, answer(6, 3)), queue);
  tell(op("EDIT", to(u"u:1"_s, answer(4, 3))), queue);
  EXPECT_EQ(quotes(), (QStringList{u"-"_s, u"-"_s, u"secret"_s, u"-"_s, u"-"_s}));
}

// Also where the message itself is too far back to be here.
TEST_F(Chat, AnswersToOldMessagesFollowTheirDeletion) {
  stored = {gone(1), message(2, u"secret"_s)};
  for (int id = 3; id <= 300; ++id) stored += message(id, u"a"_s);
  stored << answer(301, 1) << answer(302, 2);
  open();
  ASSERT_TRUE(connect());
  EXPECT_EQ(quotes(), (QStringList{u"secret"_s, u"secret"_s}));
  tell(op("DELETE", gone(2)));
  EXPECT_EQ(quotes(), (QStringList{u"secret"_s, u"-"_s}));
  while (await(chat->loadOlder())) continue;
  EXPECT_EQ(quotes(), (QStringList{u"-"_s, u"-"_s}));
  EXPECT_TRUE(chat->state().find(2)->deleted) << "it was on its way as it was before";
  EXPECT_FALSE(texts().contains(u"secret"_s));
}

TEST_F(Chat, WhoComesLateCannotReadWhatWasDeletedLongAgo) {
  for (int id = 11; id <= 1810; ++id)
    stored += id % 100 == 0 ? gone(id) : message(id, QString::number(id));
  stored << answer(1811, 1810) << answer(1812, 1808);
  open();
  EXPECT_EQ(asked.size(), 1) << "what is answered is here";
  opened = {};
  settle();
  stored << answer(1813, 700) << answer(1814, 100) << answer(1815, 101) << answer(1816, 1400);
  asked.clear();
  open();
  EXPECT_EQ(quotes(), (QStringList{u"secret"_s, u"secret"_s, u"-"_s, u"-"_s, u"secret"_s, u"-"_s}));
  EXPECT_LE(asked.size(), 4);
  EXPECT_EQ(texts().size(), 200) << "nobody wanted to see older ones";
}

// Own messages whose copy comes late keep their place, and with them what follows.
TEST_F(Chat, AnAnswerThatStandsBeforeItsMessageFollowsItsDeletionToo) {
  stored = {message(5, u"five"_s)};
  open();
  ASSERT_TRUE(connect());
  chat->send({.text = u"mine"_s});
  ASSERT_TRUE(hasSent(1));
  auto copy = message(9, u"mine"_s, u"u:1"_s);
  copy["clientMessageId"] = sent()[0]["clientMessageId"];
  stored << copy << message(10, u"secret"_s) << answer(11, 10);
  tell(stored.last());
  pass(2s);
  ASSERT_EQ(texts(), (QStringList{u"five"_s, u"Oh"_s, u"mine"_s, u"secret"_s}));
  tell(op("DELETE", gone(10)));
  EXPECT_EQ(quotes(), QStringList{u"-"_s});
}

TEST_F(Chat, ReadMarkersOnlyGrow) {
  open();
  chat->markRead(5);  // nobody hears it
  ASSERT_TRUE(connect());
  for (const int id : {5, 5, 4, 6}) chat->markRead(id);
  tell(
      {{"op", "RECEIPT"}, {"senderChatId", "u:2"}, {"senderName", "Bo"}, {"lastReadMessageId", 7}});
  tell({{"op", "RECEIPT"}, {"senderChatId", "u:2"}, {"lastReadMessageId", 5}});
  tell({{"op", "RECEIPT"}, {"senderChatId", "u:2"}, {"lastReadMessageId", 8}});
  EXPECT_EQ(chat->state().readers[u"u:2"_s], (data::ChatReader{u"u:2"_s, u"Bo"_s, 8}));
  EXPECT_EQ(sent(u"/app/meeting/m1/chat/read"_s).size(), 2);

  stored = {message(9, u"new"_s)};
  tell(message(7, u"old"_s));
  tell(to(u"u:1"_s, message(8, u"old"_s, u"u:3"_s)), queue);
  server->publish(topic, uR"({"messageType":"SYSTEM","eventType":"MEETING_STARTED"})"_s);
  EXPECT_TRUE(waitUntil([&] { return texts() == QStringList{u"new"_s}; }));
  EXPECT_TRUE(chat->state().readers.isEmpty());
  EXPECT_EQ(chat->state().unreadCount(), 1) << "what was private is gone";
}

// The service has one mark for all conversations. Who writes privately must not read that it was
// seen while only everybody's conversation is on screen.
TEST_F(Chat, NothingCountsAsSeenBeforeItIsOpened) {
  stored = {message(1, u"all"_s), to(u"u:1"_s, message(2, u"early"_s, u"u:3"_s)),
            message(3, u"all"_s)};
  open();
  ASSERT_TRUE(connect());
  chat->setPanelOpen(true);
  const auto marks = [&](std::vector<int> ids) {
    chat->markSeen();
    return waitUntil([&] {
      std::vector<int> seen;
      for (const auto& frame : sent(u"/app/meeting/m1/chat/read"_s))
        seen.push_back(frame["lastReadMessageId"].get<int>());
      return seen == ids;
    });
  };
  EXPECT_TRUE(marks({1}));
  chat->setActiveConversation(u"u:3"_s);
  EXPECT_TRUE(marks({1, 3}));
  tell(to(u"u:1"_s, message(4, u"now"_s, u"u:3"_s)), queue);
  tell(message(5, u"all"_s));
  EXPECT_TRUE(marks({1, 3, 4}));
  chat->setActiveConversation(std::nullopt);
  EXPECT_TRUE(marks({1, 3, 4, 5}));
}

TEST_F(Chat, WhatCameDuringAnOutageIsUnread) {
  stored = {message(1, u"one"_s)};
  open();
  ASSERT_TRUE(connect());
  EXPECT_EQ(chat->state().unreadCount(), 0) << "it was there before";
  killService();
  stored << to(u"u:1"_s, message(2, u"two"_s, u"u:3"_s)) << message(3, u"three"_s);
  pass(1s);
  ASSERT_TRUE(isConnected());
  EXPECT_TRUE(waitUntil([&] { return chat->state().unreadCount() == 2; }));
  EXPECT_EQ(chat->state().unreadFor(u"u:3"_s), 1);
}

TEST_F(Chat, CatchesUpAfterALostLine) {
  stored = {message(1, u"one"_s)};
  open();
  ASSERT_TRUE(connect());
  tell(message(2, u"two"_s));
  chat->send({.text = u"arrived"_s});
  chat->send({.text = u"lost"_s});
  ASSERT_TRUE(hasSent(2));
  auto arrived = message(4, u"arrived"_s, u"u:1"_s);
  arrived["clientMessageId"] = sent()[0]["clientMessageId"];
  const auto lost = sent()[1];
  stored << message(2, u"two"_s) << message(3, u"three"_s) << arrived;
  killService();
  chat->send({.text = u"offline"_s});

  historyStatus = 503;
  asked.clear();
  pass(1s);
  ASSERT_TRUE(isConnected());
  EXPECT_EQ(asked.value(0), 2);
  historyStatus = 200;
  pass(5s);
  EXPECT_EQ(asked.value(1), 2);
  ASSERT_TRUE(hasSent(2));
  EXPECT_EQ(sent()[0], lost);
  EXPECT_EQ(sent()[1]["content"], "offline");
  EXPECT_EQ(texts(), (QStringList{u"one"_s, u"two"_s, u"three"_s, u"arrived"_s, u"lost …"_s,
                                  u"offline …"_s}));
}

TEST_F(Chat, AnAnswerThatWasLostWithTheLineKeepsNobodyFromWriting) {
  open();
  ASSERT_TRUE(connect());
  service->gated = u"/m1/chat"_s;
  const auto lost = service->gate.emplace();
  chat->reload();
  killService();
  chat->send({.text = u"a"_s});
  service->gate.reset();
  pass(1s);
  ASSERT_TRUE(isConnected());
  EXPECT_TRUE(hasSent(1));
  EXPECT_FALSE(chat->state().loading);
  lost.complete();
}

TEST_F(Chat, WhoMissedTheEndNeitherReadsNorWritesToTheNextVisitors) {
  for (const bool hearsIt : {false, true}) {
    stored = {begins(1), message(2, u"one"_s)};
    open();
    ASSERT_TRUE(connect());
    tell(message(3, u"two"_s));
    client->room->loseConnection();
    if (hearsIt) {
      server->publish(topic, kit::toJsonText(ends(8)));
    } else {
      killService();
      chat->send({.text = u"for Ann"_s});
    }
    stored = {begins(9), message(10, u"for Bo"_s)};
    pass(1s);
    ASSERT_TRUE(isConnected());
    EXPECT_TRUE(waitUntil([&] { return endOf(state()) == u"meeting_ended_by_host"_s; }));
    server->publish(topic, kit::toJsonText(message(11, u"for Bo, too"_s)));
    EXPECT_FALSE(waitUntil([&] { return chat->state().find(11) != nullptr; }, 200ms));
    EXPECT_FALSE(chat->state().find(10));
    if (!hearsIt) EXPECT_EQ(texts().last(), u"for Ann …"_s);
    chat->leave();
    EXPECT_EQ(draft().text, hearsIt ? QString() : u"for Ann"_s);
    EXPECT_TRUE(sent().isEmpty());
    keepChatDraft(container, u"m1"_s, {}, {});
    close();
    join();
  }
}

// Some services show no chat between two meetings, and answer only whoever has a token.
TEST_F(Chat, WhatWasWrittenOfflineReachesNobodyAfterTheEnd) {
  service->answer = [others = service->answer](const core::HttpRequest& call) {
    if (call.path.endsWith(u"/meetings/m1"_s)) return FakeSender::json(200, meeting("SCHEDULED"));
    const bool may = call.headers.contains(std::pair(u"X-Chat-Token"_s, u"chat"_s));
    return call.path.endsWith(u"/m1/chat") && !may ? FakeSender::json(401, {}) : others(call);
  };
  for (const bool hasGivenUp : {false, true}) {
    stored = {begins(1), message(2, u"one"_s)};
    open();
    ASSERT_TRUE(connect());
    client->room->loseConnection();
    if (hasGivenUp) client->room->end(media::DisconnectReason::connectionTimeout);
    killService();
    chat->send({.text = u"for Ann"_s});
    stored.clear();
    pass(1s);
    ASSERT_TRUE(isConnected());
    for (int i = 0; i < 4; ++i) pass(5s);
    EXPECT_EQ(endOf(state()), u"meeting_ended_by_host"_s);
    EXPECT_TRUE(sent().isEmpty());
    close();
    join();
  }
}

TEST_F(Chat, ASecondLookAfterASleepShowsNothingOfTheNextMeeting) {
  stored = {begins(1)};
  open();
  ASSERT_TRUE(connect());
  clock->sleep(1h);
  stored = {begins(9), message(10, u"for Bo"_s)};
  pass(2s);
  EXPECT_EQ(endOf(state()), u"meeting_ended_by_host"_s);
  EXPECT_FALSE(chat->state().find(10));
}

// He waited before the door with the page open, or came back to it after an end.
TEST_F(Chat, KnowsTheSessionOfWhoeverComesLater) {
  stored = {begins(1), message(2, u"for Ann"_s)};
  open();
  ASSERT_TRUE(connect());
  for (const int next : {9, 19}) {
    join();
    settle();
    EXPECT_TRUE(state().isConnected());
    client->room->loseConnection();
    client->room->regainConnection();
    settle();
    EXPECT_TRUE(state().isConnected()) << "it goes on";
    client->room->loseConnection();
    stored = {begins(next), message(next + 1, u"for Bo"_s)};
    client->room->joinAnew();
    EXPECT_TRUE(waitUntil([&] { return endOf(state()) == u"meeting_ended_by_host"_s; }));
  }
}

TEST_F(Chat, KnowsTheSessionThatBeganWhileItsGuestWasCutOff) {
  for (const bool hearsIt : {false, true}) {
    stored = {ends(3)};
    open();
    ASSERT_TRUE(connect());
    client->room->end(media::DisconnectReason::connectionTimeout);
    stored = {ends(3), begins(4)};
    if (hearsIt) {
      tell(begins(4));
    } else {
      killService();
      pass(1s);
      ASSERT_TRUE(isConnected());
    }
    stored = {begins(9), message(10, u"for Bo"_s)};
    await(session->reconnectToLastMeeting());
    settle();
    EXPECT_EQ(endOf(state()), u"meeting_ended_by_host"_s);
    close();
    join();
  }
}

TEST_F(Chat, KnowsItsSessionAlsoBehindALateEnd) {
  service->answer = [others = service->answer](const core::HttpRequest& call) {
    if (!call.path.endsWith(u"/meetings/m1"_s)) return others(call);
    return FakeSender::json(200, meeting("STARTED"));
  };
  stored = {begins(5), ends(6)};
  open();
  ASSERT_TRUE(connect());
  client->room->loseConnection();
  stored = {begins(9), message(10, u"for Bo"_s)};
  client->room->joinAnew();
  EXPECT_TRUE(waitUntil([&] { return endOf(state()) == u"meeting_ended_by_host"_s; }));
}

// The media server knows better why, and the host may begin at once.
TEST_F(Chat, SendsNobodyAwayWhoIsConnected) {
  stored = {begins(1)};
  open();
  ASSERT_TRUE(connect());
  server->publish(topic, kit::toJsonText(begins(3)));
  tell(message(4, u"again"_s));
  tell(ends(8));
  EXPECT_TRUE(state().isConnected());
  stored = {begins(9)};
  tell(begins(9));
  client->room->joinAnew();
  EXPECT_TRUE(waitUntil([&] { return endOf(state()) == u"meeting_ended_by_host"_s; }))
      << "it had lost him before";
}

// Services that close a session by a timer, or tidy up when they start, write its end late.
TEST_F(Chat, WhomTheMediaServerKeepsHasMissedNoEnd) {
  const auto awaken = [&] {
    killService();
    pass(1s);
    ASSERT_TRUE(isConnected());
  };
  stored = {begins(5)};
  open();
  ASSERT_TRUE(connect());
  tell(ends(4));
  client->room->loseConnection();
  pass(8s);
  client->room->regainConnection();
  settle();
  EXPECT_TRUE(state().isConnected()) << "after a cut";
  pass(14s);
  stored = {begins(5), ends(6), message(7, u"hello"_s)};
  awaken();
  EXPECT_TRUE(waitUntil([&] { return chat->state().find(7) != nullptr; }));
  EXPECT_TRUE(state().isConnected()) << "only the chat was cut off";
  clock->sleep(30s);
  stored.push_back(message(8, u"for Bo"_s));
  stored.push_back(ends(9));
  awaken();
  EXPECT_TRUE(waitUntil([&] { return endOf(state()) == u"meeting_ended_by_host"_s; }));
  EXPECT_FALSE(chat->state().find(8)) << "the media server has not missed him yet";
}

TEST_F(Chat, GoesOnForWhoeverComesBackToALongOneThatWasStartedAgain) {
  stored = {begins(5)};
  open();
  ASSERT_TRUE(connect());
  client->room->loseConnection();
  mostGiven = 50;
  for (int id = 6; id < 70; ++id) stored.push_back(message(id, u"x"_s));
  stored.push_back(begins(70));
  client->room->joinAnew();
  settle();
  EXPECT_TRUE(state().isConnected());
}

TEST_F(Chat, WhoLeavesSendsWhatStillWaitedForTheHistory) {
  open();
  ASSERT_TRUE(connect());
  killService();
  chat->send({.text = u"bye"_s});
  historyStatus = 503;
  pass(1s);
  ASSERT_TRUE(isConnected());
  EXPECT_TRUE(sent().isEmpty());
  chat->leave();
  EXPECT_EQ(draft(), ChatDraft());
  container.holder(webSocketNotifierProvider)->disconnect();
  ASSERT_TRUE(hasSent(1));
}

TEST_F(Chat, WhoLeavesTakesBackWhatNobodyHasAnswered) {
  open();
  ASSERT_TRUE(connect());
  chat->send({.text = u"into the dark"_s});
  pass(2s);
  chat->send({.text = u"bye"_s});
  chat->leave();
  EXPECT_EQ(draft().text, u"into the dark"_s);
}

// Nobody has noticed yet that the line is dead when the first ones are made.
TEST_F(Chat, ChangesOfMessagesArriveOverADeadLine) {
  struct Case {
    QStringList made;  // a text corrects, nothing deletes
    QString arrives;
  };
  const Case cases[] = {{{u"b"_s}, u"b"_s},
                        {{u"b"_s, u"c"_s}, u"c"_s},
                        {{QString()}, u"-"_s},
                        {{u"b"_s, QString()}, u"-"_s}};
  stored = {message(1, u"a"_s, u"u:1"_s)};
  open();
  ASSERT_TRUE(connect());
  for (const auto& [made, arrives] : cases) {
    const auto port = server->port();
    server.reset();
    for (const auto& text : made)
      text.isEmpty() ? chat->deleteMessage(1) : chat->editMessage(1, text);
    EXPECT_TRUE(chat->state().messages.at(0)->changing);
    ASSERT_TRUE(
        waitUntil([&] { return !container.read(webSocketNotifierProvider).isConnected(); }));
    server = std::make_unique<StompServer>(port);
    pass(1s);
    ASSERT_TRUE(isConnected());
    EXPECT_TRUE(hasChanged({arrives}));
    answerChange(arrives == u"-" ? QString() : arrives);
    EXPECT_FALSE(chat->state().messages.at(0)->changing);
    pass(20s);
    EXPECT_EQ(changes(), QStringList{arrives}) << "it was answered";
  }
}

TEST_F(Chat, ANewerCorrectionWaitsForTheAnswerToTheOneBefore) {
  stored = {message(1, u"a"_s, u"u:1"_s)};
  open();
  ASSERT_TRUE(connect());
  for (const auto& text : {u"b"_s, u"c"_s, u"d"_s}) {
    chat->editMessage(1, text);
    EXPECT_EQ(chat->correctedText(chat->state().find(1)), text);
  }
  EXPECT_TRUE(hasChanged({u"b"_s}));
  answerChange(u"b"_s);
  EXPECT_TRUE(hasChanged({u"b"_s, u"d"_s}));
  EXPECT_TRUE(chat->state().messages.at(0)->changing);
  answerChange(u"d"_s);
  EXPECT_FALSE(chat->state().messages.at(0)->changing);
}

// The words stay where they were written.
TEST_F(Chat, WhatCannotBeSentGoesBackToItsDraft) {
  stored = {message(1, u"a"_s, u"u:1"_s), to(u"u:2"_s, message(2, u"private"_s, u"u:1"_s))};
  open();
  ASSERT_TRUE(connect());

  chat->editMessage(1, u"refused"_s);
  pass(15s);
  EXPECT_EQ(draft().correction, u"refused"_s);
  EXPECT_EQ(draft().corrected, chat->state().find(1));
  EXPECT_EQ(chat->state().lost.what.change, u"refused"_s);

  keepChatDraft(container, u"m1"_s, {}, {.text = u"half"_s});
  chat->editMessage(1, u"too late"_s);
  answerChange(QString());
  EXPECT_EQ(draft(), ChatDraft{.text = u"too late\nhalf"_s});

  killService();
  chat->send({.text = u"bye"_s, .recipientChatId = u"u:2"_s, .replyTo = chat->state().find(2)});
  chat->editMessage(2, u"Private"_s);
  chat->leave();
  chat->leave();
  const auto left = draft(u"u:2"_s);
  EXPECT_EQ(left.text, u"bye"_s);
  EXPECT_EQ(left.replyTo->id, 2);
  EXPECT_EQ(left.correction, u"Private"_s);
}

TEST_F(Chat, WhatWasWrittenForAnEarlierMeetingIsNotInTheFieldOfTheNext) {
  const auto comeBack = [&] {
    close();
    open();
  };
  stored = {message(1, u"when?"_s), begins(2)};
  open();
  keepChatDraft(container, u"m1"_s, {}, {.text = u"for Ann"_s});
  keepChatDraft(container, u"m1"_s, u"u:2"_s,
                {.text = u"for Yuki"_s, .replyTo = chat->state().find(1)});
  comeBack();
  EXPECT_EQ(draft().text, u"for Ann"_s) << "it is the same one";
  stored = {begins(9)};
  // The chat is there before it is known that the session is another one.
  const kit::Completer<> first, second;
  service->gate = first;
  comeBack();
  service->gate = second;
  first.complete();
  settle();
  second.complete();
  settle();
  service->gate.reset();
  EXPECT_EQ(draft(), ChatDraft());
  EXPECT_EQ(draft(u"u:2"_s), ChatDraft());

  keepChatDraft(container, u"m1"_s, {}, {.text = u"for Bo"_s});
  await(session->disconnect());
  stored = {begins(19)};
  historyStatus = 401;
  comeBack();
  historyStatus = 200;
  join();
  settle();
  EXPECT_EQ(draft(), ChatDraft()) << "the service answers no guest before he is in";
}

// Whoever comes back to the meeting may find another session of it, or only the end of a long one.
TEST_F(Chat, ACorrectionThatHasLostItsMessageIsANewText) {
  const auto old = std::make_shared<const data::ChatMessageModel>(
      data::ChatMessageModel{.id = 1, .content = u"a"_s});
  const ChatDraft begun{.text = u"half"_s, .corrected = old, .correction = u"b"_s};
  const ChatDraft answer{.text = u"yes"_s, .replyTo = old};
  keepChatDraft(container, u"m1"_s, {}, begun);
  keepChatDraft(container, u"m1"_s, u"u:2"_s, answer);
  for (int id = 1; id <= 201; ++id) stored += message(id, u"a"_s, u"u:1"_s);
  open();
  ASSERT_TRUE(connect());
  EXPECT_EQ(draft(), begun);
  EXPECT_EQ(draft(u"u:2"_s), answer);
  chat->editMessage(1, u"b"_s);
  EXPECT_TRUE(hasChanged({u"b"_s})) << "the service knows it";
  answerChange(u"b"_s);

  stored = {message(202, u"new"_s)};
  tell({{"messageType", "SYSTEM"}, {"eventType", "MEETING_STARTED"}, {"id", 203}});
  settle();
  EXPECT_EQ(draft(), ChatDraft{.text = u"b\nhalf"_s});
  EXPECT_EQ(draft(u"u:2"_s), ChatDraft{.text = u"yes"_s});
}

TEST_F(Chat, SaysWhenAMessageWasNotTaken) {
  open();
  ASSERT_TRUE(connect());
  chat->send({.text = u"a"_s});
  ASSERT_TRUE(hasSent(1));
  const auto payload = sent()[0];
  const auto id = payload["clientMessageId"].get<QString>();
  pass(15s);
  EXPECT_EQ(texts(), QStringList{u"a ✗"_s});
  chat->sendAgain(id);
  ASSERT_TRUE(hasSent(2));
  EXPECT_EQ(sent()[1], payload);
  EXPECT_EQ(texts(), QStringList{u"a …"_s});
  pass(15s);
  // The copy comes late.
  auto copy = message(9, u"a"_s, u"u:1"_s);
  copy["clientMessageId"] = id;
  tell(copy);
  EXPECT_EQ(texts(), QStringList{u"a"_s});

  chat->send({.text = u"b"_s});
  pass(15s);
  chat->discard(chat->state().messages.at(1)->clientMessageId.value());
  EXPECT_EQ(texts(), QStringList{u"a"_s});
}

// A service that refuses a text hangs up, and would do so again and again.
TEST_F(Chat, ATextThatEndsTheLineDoesNotKeepOthersBack) {
  open();
  ASSERT_TRUE(connect());
  const QString tooLong(70'000, u'x');
  chat->send({.text = tooLong});
  chat->send({.text = u"after"_s});
  ASSERT_TRUE(waitUntil([&] {
    if (server->open() == 0) pass(100ms);
    return server->connections() == 3;
  }));
  ASSERT_TRUE(waitUntil([&] { return texts() == QStringList{tooLong + u" ✗"_s, u"after …"_s}; }));
  EXPECT_TRUE(waitUntil([&] { return !sent().isEmpty() && sent().last()["content"] == "after"; }));
  EXPECT_TRUE(container.read(webSocketNotifierProvider).isConnected());
}

TEST_F(Chat, BringsMoreThanOnePageAndOlderMessages) {
  for (const int most : {500, 300, 100}) {
    SCOPED_TRACE(most);
    mostGiven = most;
    stored.clear();
    const auto write = [&](int first, int last) {
      for (int id = first; id <= last; ++id) stored += message(id, QString::number(id));
    };
    write(11, 1410);
    opened = {};
    settle();
    open();
    EXPECT_EQ(texts().size(), std::min(200, most));
    asked.clear();
    if (most > 200) await(chat->loadOlder());
    EXPECT_EQ(texts().size(), most);
    EXPECT_LE(asked.size(), 1) << "who looks back a little need not wait for all";
    write(1411, 2310);
    chat->reload();
    settle();
    EXPECT_EQ(texts().size(), most + 900);

    lastGiven = 300;
    while (await(chat->loadOlder())) continue;
    lastGiven = all;
    pass(4s);
    EXPECT_TRUE(chat->state().loadingOlder) << "or it would be asked without a pause";
    pass(1s);
    EXPECT_FALSE(chat->state().loadingOlder);
    asked.clear();
    while (await(chat->loadOlder())) continue;
    EXPECT_FALSE(asked.contains(1)) << "what has come is not asked for again";
    ASSERT_EQ(texts().size(), 2300);
    EXPECT_EQ(texts().first(), u"11"_s);
    EXPECT_FALSE(chat->state().hasOlder);
  }
}

// Some services give the chat of all sessions.
TEST_F(Chat, BeginsWithItsOwnSession) {
  for (int id = 1; id <= 30; ++id) stored += message(id, u"for Ann"_s);
  stored += ends(31);
  stored += message(32, u"Is anybody here?"_s);
  stored += begins(33);
  for (int id = 34; id <= 93; ++id) stored += message(id, u"for Bo"_s);
  for (const int most : {500, 20}) {
    SCOPED_TRACE(most);
    mostGiven = most;
    open();
    EXPECT_TRUE(await(chat->loadAll()));
    EXPECT_EQ(texts().count(u"for Bo"_s), 60);
    EXPECT_TRUE(texts().contains(u"Is anybody here?"_s));
    EXPECT_FALSE(texts().contains(u"for Ann"_s));
    close();
  }
}

// Who comes before the host reads nothing of the last visitors. But their end may be told late.
TEST_F(Chat, BehindAnEndBeginsAnewWhereNoMeetingRuns) {
  stored = {begins(1), message(2, u"for Ann"_s), ends(3), message(4, u"for Bo"_s)};
  for (const char* const status : {"SCHEDULED", "STARTED"}) {
    service->answer = [=, others = service->answer](const core::HttpRequest& call) {
      if (!call.path.endsWith(u"/meetings/m1"_s)) return others(call);
      return FakeSender::json(200, meeting(status));
    };
    open();
    EXPECT_EQ(texts().contains(u"for Ann"_s), status == "STARTED"_L1);
    EXPECT_TRUE(texts().contains(u"for Bo"_s));
    close();
  }
}

// What came live before the first page was read, or between two of them, hides no gap.
TEST_F(Chat, NothingIsMissingHoweverItsHistoryBegan) {
  mostGiven = 100;
  const auto write = [&](int first, int last) {
    for (int id = first; id <= last; ++id) stored += message(id, u"a"_s);
  };
  const std::pair<const char*, std::function<void()>> beginnings[] = {
      {"after a failure",
       [&] {
         historyStatus = 503;
         open();
         ASSERT_TRUE(connect());
         write(11, 410);
         tell(stored[0]);
       }},
      {"in a new session, after a failure",
       [&] {
         open();
         service->gated = u"/m1/chat"_s;
         const auto failing = service->gate.emplace();
         server->publish(topic, uR"({"messageType":"SYSTEM","eventType":"MEETING_STARTED"})"_s);
         historyStatus = 503;
         write(11, 410);
         tell(stored[300]);
         service->gate.reset();
         failing.complete();
         settle();
       }},
      {"with two first pages",
       [&] {
         service->gated = u"/m1/chat"_s;
         const auto first = service->gate.emplace();
         open();
         const auto second = service->gate.emplace();
         chat->loadAll().detach();
         service->gate.reset();
         write(11, 110);
         first.complete();
         settle();
         write(111, 410);
         second.complete();
         settle();
       }},
  };
  for (const auto& [about, begin] : beginnings) {
    SCOPED_TRACE(about);
    begin();
    historyStatus = 200;
    pass(5s);
    EXPECT_TRUE(await(chat->loadAll()));
    EXPECT_EQ(texts().size(), 400);
    opened = {};
    settle();
    stored.clear();
  }
}

// He may be about to leave. What comes late is not lost, and not asked for again.
TEST_F(Chat, WhoWantsAllOfItWhileTheServiceIsSilentIsNotKeptWaiting) {
  mostGiven = 100;
  for (int id = 11; id <= 410; ++id) stored += message(id, u"a"_s);
  service->gated = u"/m1/chat"_s;
  for (const int slowPages : {0, 1, 4}) {
    SCOPED_TRACE(slowPages);
    opened = {};
    settle();
    open();
    asked.clear();
    auto silence = service->gate.emplace();
    auto whole = chat->loadAll();
    for (int page = 0; page < slowPages; ++page) {
      pass(4s);
      EXPECT_FALSE(whole.done());
      std::exchange(silence, service->gate.emplace()).complete();
      settle();
    }
    pass(5s);
    ASSERT_TRUE(whole.done());
    EXPECT_FALSE(await(std::move(whole)));
    service->gate.reset();
    silence.complete();
    EXPECT_TRUE(await(chat->loadAll()));
    EXPECT_EQ(texts().size(), 400);
    EXPECT_LE(asked.count(1), 1);
  }
}

TEST_F(Chat, WhoWantsAllOfItDoesNotWaitForAPageThatIsLongOnItsWayEither) {
  for (int id = 11; id <= 410; ++id) stored += message(id, u"a"_s);
  open();
  pass(2s);
  service->gated = u"/m1/chat"_s;
  const auto silence = service->gate.emplace();
  auto older = chat->loadOlder();
  service->gate.reset();
  auto whole = chat->loadAll();
  pass(5s);
  ASSERT_TRUE(whole.done());
  EXPECT_FALSE(await(std::move(whole)));
  silence.complete();
  EXPECT_TRUE(await(std::move(older)));
  EXPECT_EQ(texts().size(), 400);
}

TEST_F(Chat, WhatChangesOnItsWayHereArrivesChanged) {
  mostGiven = 100;
  for (int id = 11; id <= 310; ++id) stored += message(id, u"a"_s);
  open();
  ASSERT_TRUE(connect());
  lastGiven = 110;
  while (await(chat->loadOlder())) continue;
  auto edit = message(20, u"b"_s);
  edit["op"] = "EDIT";
  tell(edit);
  tell({{"op", "PIN"}, {"id", 21}, {"pinnedAt", "2026-01-01T00:00:00Z"}});
  lastGiven = all;
  while (await(chat->loadOlder())) continue;
  EXPECT_EQ(texts().size(), 300);
  EXPECT_EQ(texts().value(9), u"b"_s);
  EXPECT_EQ(chat->state().pinned.size(), 1);
}

TEST_F(Chat, MessagesWithoutAnIdOfTheirWriterAreNotOneAndTheSame) {
  for (const int id : {11, 12, 13}) {
    auto one = message(id, QString::number(id));
    one["clientMessageId"] = one["recipientChatId"] = "";
    stored += one;
  }
  open();
  EXPECT_EQ(texts(), (QStringList{u"11"_s, u"12"_s, u"13"_s}));
  EXPECT_TRUE(chat->state().directPeers.isEmpty());
}

TEST_F(Chat, BringsOlderMessagesOfAConversationThatPausedForLong) {
  for (int id = 11; id <= 1810; ++id)
    stored +=
        id % 1799 == 11 ? to(u"u:1"_s, message(id, u"psst"_s, u"u:3"_s)) : message(id, u"a"_s);
  for (const int id : {100, 200, 300})
    stored[id] = to(u"u:1"_s, message(id + 11, u"psst"_s, id == 200 ? u"u:4"_s : u"u:5"_s));
  open();
  EXPECT_EQ(chat->state().conversation(u"u:3"_s).size(), 1);
  while (await(chat->loadOlder())) continue;
  EXPECT_EQ(chat->state().conversation(u"u:3"_s).size(), 2);
  EXPECT_EQ(chat->state().directPeers, (QStringList{u"u:3"_s, u"u:5"_s, u"u:4"_s}));
  EXPECT_EQ(texts().size(), 1800);
}

TEST_F(Chat, ChangesMadeMeanwhileComeWithTheSecondLook) {
  stored = {message(1, u"one"_s)};
  open();
  ASSERT_TRUE(connect());
  stored[0]["deleted"] = true;
  stored += message(2, u"slipped through"_s);
  pass(2s);
  EXPECT_TRUE(chat->state().messages.at(0)->deleted);
  EXPECT_EQ(texts().size(), 2);
}

TEST_F(Chat, WhatWasDeletedDuringALongOutageCannotBeReadAfterwards) {
  for (int id = 1; id <= 99; ++id) stored += message(id, u"a"_s);
  stored[49] = message(50, u"secret"_s);
  stored += answer(100, 50);
  open();
  ASSERT_TRUE(connect());
  killService();
  stored[49] = gone(50);
  for (int id = 101; id <= 331; ++id) stored += message(id, u"a"_s);
  pass(1s);
  ASSERT_TRUE(isConnected());
  service->gated = u"/m1/chat"_s;
  const auto answer = service->gate.emplace();
  pass(2s);
  tell(op("EDIT", message(331, u"b"_s)));
  answer.complete();
  settle();
  EXPECT_EQ(texts().size(), 331);
  EXPECT_FALSE(texts().contains(u"secret"_s));
  EXPECT_EQ(quotes(), QStringList{u"-"_s});
}

TEST_F(Chat, TakesARefusedBookmarkBack) {
  stored = {message(1, u"one"_s)};
  open();
  const auto others = service->answer;
  service->answer = [&](const core::HttpRequest& call) {
    return call.path.endsWith(u"/bookmark") ? FakeSender::json(403, {{"message", "No"}})
                                            : others(call);
  };
  service->gate.emplace();
  auto task = chat->toggleBookmark(1, true);
  EXPECT_EQ(chat->state().bookmarked().size(), 1);
  service->gate->complete();
  EXPECT_ANY_THROW(await(std::move(task)));
  EXPECT_EQ(chat->state().bookmarked().size(), 0);
}

TEST_F(Chat, AsksForFilesWithTheMeetingsToken) {
  container.set(sessionChatTokenProvider, *state().token()->chatToken);
  for (int id = 1; id <= 9; ++id) {
    const auto provider = chatAttachmentLinksProvider(id, u"m1"_s);
    const auto used = container.keep(provider);
    await(kit::future(container, provider));
    EXPECT_TRUE(service->calls.back().headers.contains({u"X-Chat-Token"_s, u"chat"_s}));
    service->calls.clear();  // they share the token's text, and would hide that it is gone
  }
  EXPECT_EQ(state().token()->chatToken, u"chat"_s);
}

TEST_F(Chat, EndsWithItsLastReader) {
  open();
  ASSERT_TRUE(connect());
  opened.cancel();
  EXPECT_TRUE(waitUntil([&] { return server->subscriptions().isEmpty(); }));
  EXPECT_FALSE(chat->alive());
  chat->send({.text = u"nobody"_s});
  pass(20s);
}

}  // namespace
