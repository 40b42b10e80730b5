// The realtime channel, from its state holder down to a service that is killed and comes back.
#include "config/env_config.h"
#include "fake_service/fake_sender.h"
#include "fake_service/stomp_server.h"
#include "providers/realtime/websocket_provider.h"
#include "services/realtime/ws_destinations.h"
#include "testing/network.h"
#include "testing/testing.h"

using namespace providers;
using namespace testing_kit;
using namespace std::chrono_literals;
using namespace Qt::StringLiterals;
using fake_service::FakeSender, fake_service::StompServer;
using services::StompFrame;
using services::StompReader;

namespace {

class Realtime : public testing::Test {
 protected:
  Realtime() { setAddress(server->address()); }
  ~Realtime() override { config::EnvConfig::replaceCurrent(before); }

  static void setAddress(const QString& address) {
    auto environment = config::EnvConfig::current();
    environment.wsBaseUrl = address;
    config::EnvConfig::replaceCurrent(environment);
  }

  WebSocketState state() const { return container.read(webSocketNotifierProvider); }
  bool connects() {
    channel->connect(guest).detach();
    return waitUntil([&] { return state().isConnected(); });
  }
  bool losesLineToRestart() {
    const auto port = server->port();
    server.reset();
    if (!waitUntil([&] { return !state().isConnected(); })) return false;
    server = std::make_unique<StompServer>(port);
    return true;
  }
  bool listensTo(const QStringList& destinations) {
    return waitUntil([&] { return server->subscriptions() == destinations; });
  }
  // Collects what arrives at one destination.
  kit::Subscription collect(const QString& destination, QStringList& into) {
    return channel->subscribe(destination, [&into](const StompFrame& f) { into += f.body; });
  }

  const config::EnvConfig before = config::EnvConfig::current();
  std::unique_ptr<StompServer> server = std::make_unique<StompServer>();
  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  std::shared_ptr<services::StorageService> storage = services::StorageService::inMemory();
  std::shared_ptr<fake_service::FakeSender> calls = std::make_shared<fake_service::FakeSender>();
  kit::Container container{
      {kit::overrideWith(kit::clockProvider,
                         [this](kit::Ref) -> std::shared_ptr<kit::Clock> { return clock; }),
       kit::overrideWith(services::storageServiceProvider, [this](kit::Ref) { return storage; }),
       kit::overrideWith(core::networkSenderProvider,
                         [this](kit::Ref) -> std::shared_ptr<core::HttpSender> { return calls; })}};
  std::shared_ptr<WebSocketNotifier> channel = container.holder(webSocketNotifierProvider);
  WebSocketNotifier::Guest guest{u"m1"_s, u"Ada"_s, {}, {}};
};

TEST_F(Realtime, SurvivesAServiceThatIsKilledAndComesBack) {
  QStringList one, two, never;
  const auto early = collect(u"/topic/a"_s, one);  // before there is a line
  ASSERT_TRUE(connects());
  const auto late = collect(u"/topic/a"_s, two);
  auto ended = collect(u"/topic/b"_s, never);
  ASSERT_TRUE(listensTo({u"/topic/a"_s, u"/topic/a"_s, u"/topic/b"_s}));
  EXPECT_TRUE(channel->send({{"n", 1}}, u"/app/x"_s));

  const auto port = server->port();
  server.reset();
  ASSERT_TRUE(waitUntil([&] { return state().isDisconnected(); }));
  EXPECT_FALSE(channel->send({{"n", 2}}, u"/app/x"_s));
  ended.cancel();
  clock->advance(500ms);  // finds nobody there
  ASSERT_TRUE(waitUntil([&] { return channel->reconnectionAttempts() == 1; }));

  server = std::make_unique<StompServer>(port);
  ASSERT_EQ(server->port(), port);
  clock->advance(749ms);
  EXPECT_FALSE(waitUntil([&] { return state().isConnected(); }, 100ms));
  clock->advance(1ms);
  ASSERT_TRUE(waitUntil([&] { return state().isConnected(); }));
  EXPECT_EQ(channel->reconnectionAttempts(), 0);
  ASSERT_TRUE(listensTo({u"/topic/a"_s, u"/topic/a"_s}));
  server->publish(u"/topic/a"_s, u"hello\nthere: é"_s);
  ASSERT_TRUE(waitUntil([&] { return !two.isEmpty(); }));
  EXPECT_EQ(one, QStringList{u"hello\nthere: é"_s});
  EXPECT_EQ(two, one);
  EXPECT_TRUE(server->received(u"SEND"_s).isEmpty());
}

TEST_F(Realtime, EveryAttemptSpeaksForWhoeverIsSignedInThen) {
  LogLines log;
  ASSERT_TRUE(connects());
  const auto hello = server->received(u"CONNECT"_s).at(0);
  EXPECT_EQ(hello.header(u"X-Guest-Name"), u"Ada"_s);
  EXPECT_EQ(hello.headers.size(), 4);  // without what the guest does not have
  for (const auto& token : {u"first"_s, u"second"_s}) {
    await(storage->saveTokens(token, u"r"_s));
    ASSERT_TRUE(losesLineToRestart());
    clock->advance(750ms);
    ASSERT_TRUE(waitUntil([&] { return state().isConnected(); }));
    const auto again = server->received(u"CONNECT"_s).at(0);
    EXPECT_EQ(again.headers.at(0), std::pair(u"Authorization"_s, u"Bearer "_s + token));
    EXPECT_EQ(again.header(u"X-Guest-Name"), QString());
    EXPECT_FALSE(log.contain(token));
  }
}

TEST_F(Realtime, ANewChatTokenReopensTheLineWithAllSubscriptions) {
  QStringList heard;
  const auto subscription = collect(u"/topic/a"_s, heard);
  ASSERT_TRUE(connects());
  channel->connect(guest).detach();
  guest.chatToken = u"chat"_s;
  auto reopening = channel->connect(guest);
  ASSERT_TRUE(waitUntil([&] { return !server->received(u"DISCONNECT"_s).isEmpty(); }));
  clock->advance(300ms);
  await(std::move(reopening));
  ASSERT_TRUE(waitUntil([&] { return server->received(u"CONNECT"_s).size() == 2; }));
  EXPECT_EQ(server->received(u"CONNECT"_s).at(1).header(u"X-Chat-Token"), u"chat"_s);
  ASSERT_TRUE(waitUntil([&] { return state().isConnected(); }));
  EXPECT_TRUE(listensTo({u"/topic/a"_s}));

  // A sign-out within the pause is the last word.
  guest.chatToken = u"other"_s;
  channel->connect(guest).detach();
  channel->disconnect();
  clock->advance(1s);
  EXPECT_TRUE(state().isDisconnected());
  EXPECT_EQ(server->received(u"CONNECT"_s).size(), 2);
}

TEST_F(Realtime, TheLineOfAGuestWhoSignsInBecomesTheUsers) {
  QStringList heard;
  const auto subscription = collect(u"/topic/a"_s, heard);
  channel->connect(guest).detach();
  ASSERT_TRUE(waitUntil([&] { return state().isConnected(); }));
  await(storage->saveTokens(u"token"_s, u"refresh"_s));
  auto reopening = channel->connectAsUser();
  clock->advance(300ms);
  await(std::move(reopening));
  ASSERT_TRUE(waitUntil([&] { return server->received(u"CONNECT"_s).size() == 2; }));
  EXPECT_EQ(server->received(u"CONNECT"_s).at(1).header(u"Authorization"), u"Bearer token"_s);
  ASSERT_TRUE(waitUntil([&] { return state().isConnected(); }));
  EXPECT_TRUE(listensTo({u"/topic/a"_s}));
}

TEST_F(Realtime, TheLineOfAUserWhoHasGoneStaysDown) {
  await(storage->saveTokens(u"token"_s, u"refresh"_s));
  channel->connect({.meetingId = u"m1"_s, .chatToken = u"chat"_s}).detach();
  ASSERT_TRUE(waitUntil([&] { return state().isConnected(); }));
  await(storage->clearTokens());
  ASSERT_TRUE(losesLineToRestart());
  LogLines log;
  clock->advance(500ms);
  ASSERT_TRUE(waitUntil([&] { return log.contain(u"nobody to speak for"_s); }));
  clock->advance(1min);
  deliverEvents();
  EXPECT_TRUE(state().isDisconnected());
  EXPECT_TRUE(server->received(u"CONNECT"_s).isEmpty());
  channel->disconnect();
  EXPECT_TRUE(connects()) << "a guest may still come";
}

TEST_F(Realtime, ATokenThatIsTooOldIsRenewedBeforeTheServiceSeesIt) {
  const auto tokenUntil = [](const kit::Instant& end) {
    const auto claims = kit::toJsonBytes({{"exp", end.millis() / 1000}});
    return u"a."_s + QString::fromLatin1(claims.toBase64(QByteArray::Base64UrlEncoding)) + u".c"_s;
  };
  const QString old = tokenUntil(clock->now()), fresh = tokenUntil(clock->now() + 15min);
  await(storage->saveTokens(old, u"refresh"_s));
  calls->answer = [](const core::HttpRequest&) { return FakeSender::json(502, {}); };
  channel->connect().detach();
  ASSERT_TRUE(waitUntil([&] { return state().isConnected(); })) << "the service may still take it";

  calls->answer = [&](const core::HttpRequest&) {
    return FakeSender::json(200, {{"data", {{"accessToken", fresh}}}});
  };
  ASSERT_TRUE(losesLineToRestart());
  clock->advance(500ms);
  ASSERT_TRUE(waitUntil([&] { return state().isConnected(); }));
  EXPECT_EQ(server->received(u"CONNECT"_s).at(0).header(u"Authorization"), u"Bearer "_s + fresh);
}

TEST_F(Realtime, ARefusalIsAnErrorAndTriedAgain) {
  server->refusal = u"401 for this token"_s;
  channel->connect(guest).detach();
  ASSERT_TRUE(waitUntil([&] { return state().isError(); }));
  EXPECT_EQ(state(), WebSocketState::error(u"401 for this token"_s));

  channel->disconnect();
  await(storage->saveTokens(u"t"_s, u"r"_s));
  channel->connect().detach();
  ASSERT_TRUE(waitUntil([&] { return state().isAuthError(); }));
  ASSERT_TRUE(waitUntil([&] { return channel->reconnectionAttempts() == 1; }));
  EXPECT_TRUE(state().isAuthError());
  server->refusal.clear();
  clock->advance(750ms);
  EXPECT_TRUE(waitUntil([&] { return state().isConnected(); }));
}

TEST_F(Realtime, IsFoundBehindADeadAddressAndBehindAProxy) {
  if (const DeafAddress deaf(server->port()); deaf.isPossible()) {
    setAddress(u"ws://%1:%2/ws"_s.arg(deaf.name()).arg(server->port()));
    EXPECT_TRUE(connects());
    channel->disconnect();
  }
  const OnlyWayOut proxy;
  setAddress(u"ws://meet.test:%1/ws"_s.arg(server->port()));
  EXPECT_TRUE(connects());
  EXPECT_EQ(proxy.asked, QStringList{u"meet.test:%1"_s.arg(server->port())});
}

TEST_F(Realtime, ASilentServiceIsLeft) {
  ASSERT_TRUE(connects());
  clock->advance(19s);
  EXPECT_TRUE(state().isConnected());
  clock->advance(1s);
  EXPECT_FALSE(state().isConnected());
}

// Each try costs the line, and the service may have had a hiccup only.
TEST_F(Realtime, WhatIsRefusedIsAskedForEverLessOften) {
  for (const bool namesFrames : {true, false}) {
    server->namesFrames = namesFrames;
    server->confirms = !namesFrames;
    server->closed = {u"/topic/b"_s};
    QStringList heard;
    const auto a = collect(u"/topic/a"_s, heard);
    kit::Subscription b = collect(u"/topic/b"_s, heard);
    const auto c = collect(u"/topic/c"_s, heard);
    channel->connect(guest).detach();
    for (const auto& [back, pause] :
         {std::pair(500ms, 1000ms), std::pair(750ms, 4000ms), std::pair(1125ms, 16000ms)}) {
      ASSERT_TRUE(waitUntil([&] { return state().isError(); }));
      channel->connect(guest).detach();  // asking sooner does not help
      ASSERT_TRUE(waitUntil([&] { return clock->pending() == 2; })) << "the next line, and the try";
      b = collect(u"/topic/b"_s, heard);  // as many do who follow the line
      clock->advance(back);
      EXPECT_TRUE(listensTo({u"/topic/a"_s, u"/topic/c"_s}));
      ASSERT_TRUE(waitUntil([&] { return state().isConnected(); }));
      clock->advance(pause - back - 1ms);
      EXPECT_TRUE(state().isConnected());
      EXPECT_TRUE(server->received(u"UNSUBSCRIBE"_s).isEmpty());
      if (pause == 16000ms) server->closed.clear();
      clock->advance(1ms);
    }
    EXPECT_TRUE(listensTo({u"/topic/a"_s, u"/topic/c"_s, u"/topic/b"_s}));
    int caughtUp = 0;
    const auto following = container.subscribe(webSocketNotifierProvider,
                                               withEachConnection([&caughtUp] { ++caughtUp; }));
    clock->advance(5s);
    EXPECT_EQ(caughtUp, 1) << "nobody has heard what it told until now";
    channel->disconnect();
    ASSERT_TRUE(waitUntil([&] { return server->open() == 0; }));
  }
}

TEST_F(Realtime, FramesTravelInPieces) {
  server->version = u"1.0"_s;
  QStringList heard;
  const auto subscription = collect(u"/topic/a"_s, heard);
  ASSERT_TRUE(connects());
  ASSERT_TRUE(listensTo({u"/topic/a"_s}));
  const QString text = u"🙂é"_s.repeated(5000);
  EXPECT_TRUE(channel->send(text, u"/app/x"_s));
  ASSERT_TRUE(waitUntil([&] { return !server->received(u"SEND"_s).isEmpty(); }));
  EXPECT_EQ(server->received(u"SEND"_s).at(0).body, text);

  // Without escapes, as this version of the protocol writes.
  const QByteArray frame =
      "MESSAGE\nsubscription:" + server->received(u"SUBSCRIBE"_s).at(0).header(u"id").toUtf8() +
      "\npath:C:\\x\n\nhello" + '\0';
  for (const char byte : frame) server->sayToAll(QByteArray(1, byte));
  ASSERT_TRUE(waitUntil([&] { return heard == QStringList{u"hello"_s}; }));

  // What breaks off has nothing more to say.
  server->sayToAll(QByteArray("MESSAGE\nno colon\n\n\0", 19));
  server->sayToAll(frame);
  ASSERT_TRUE(waitUntil([&] { return !state().isConnected(); }));
  clock->advance(500ms);
  ASSERT_TRUE(waitUntil([&] { return state().isConnected(); }));
  EXPECT_EQ(heard.size(), 1);
}

TEST(StompFrame, ReadsWhatItWrites) {
  const StompFrame frame{u"SEND"_s, {{u"a:b"_s, u"c\\d\ne\r"_s}}, u"body é"_s};
  const auto read = StompReader().read("\n\n" + frame.toBytes() + "\n" + frame.toBytes());
  ASSERT_TRUE(read && read->size() == 2);
  EXPECT_EQ(read->at(1).headers.at(0), frame.headers.at(0));
  EXPECT_EQ(read->at(1).body, frame.body);
  for (const QByteArray& broken :
       {QByteArray("MESSAGE\nno colon\n\n\0", 19), QByteArray("MESSAGE\na:\\x\n\n\0", 15),
        QByteArray("MESSAGE\ncontent-length:0\n\nx\0", 28),
        QByteArray("MESSAGE\ncontent-length:-5\n\nx\0", 29)})
    EXPECT_FALSE(StompReader().read(broken)) << broken.toStdString();
}

TEST(WebSocketEventHandler, ReadsBothForms) {
  const auto clock = std::make_shared<kit::ManualClock>();
  const services::WebSocketEventHandler handler(clock);
  using data::WsEventType;
  const auto read = [&](const QString& body) { return handler.parseFrame({{}, {}, body}); };
  const auto full = read(
      uR"({"type":"PARTICIPANT_JOINED","eventId":"e1","timestamp":"2026-01-05T10:00:00Z","data":{}})"_s);
  ASSERT_TRUE(full);
  EXPECT_EQ(full->type, WsEventType::participantJoined);
  const auto brief =
      read(uR"({"type":"PARTICIPANT_EVENT","eventType":"hand_raised","participantId":"p"})"_s);
  ASSERT_TRUE(brief);
  EXPECT_EQ(brief->type, WsEventType::handRaised);
  EXPECT_EQ(brief->eventId, QString::number(clock->now().millis()));
  EXPECT_EQ((*brief->data)["participantId"], "p");
  const auto timed = read(uR"({"type":"nonsense","id":"7","timestamp":"2026-01-05T10:00:00"})"_s);
  ASSERT_TRUE(timed);
  EXPECT_EQ(timed->type, WsEventType::unknown);
  EXPECT_EQ(timed->timestamp, kit::Instant::utc(2026, 1, 5, 10));
  for (const auto& bad :
       {QString(), u"[1]"_s, u"{"_s, uR"({"eventType":"HAND_RAISED"})"_s,
        uR"({"type":"nonsense","eventId":"e","timestamp":"2026-01-05T10:00:00Z"})"_s,
        uR"({"type":7})"_s, uR"({"type":"HAND_RAISED","data":[]})"_s})
    EXPECT_FALSE(read(bad)) << bad.toStdString();
}

}  // namespace
