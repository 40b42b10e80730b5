// What people tell each other beside pictures and sound.
#include "providers/room_session/room_signals.h"
#include "fake_service/channel_address.h"
#include "meeting.h"
#include "providers/choices/switches.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/effective_host.h"
#include "providers/room_session/hand_raise.h"
#include "providers/signals/co_hosts.h"
#include "providers/signals/participant_requests.h"
#include "providers/signals/reactions.h"

using namespace providers;
using namespace signals_test;

namespace {

class RoomSignalsTest : public signals_test::Meeting {
 protected:
  void joinAnn() {
    join();
    client->room->join({.sid = u"PA_1"_s, .identity = u"ann"_s, .name = u"Ann"_s});
  }
  void annSends(const QString& topic, const QByteArray& data) {
    client->room->send(u"ann"_s, topic, data);
  }
  QStringList live() const {
    QStringList emojis;
    for (const auto& one : container.read(reactionsProvider)) emojis += one.emoji;
    return emojis;
  }
  data::WebSocketEvent event(data::WsEventType type, Json data) const {
    return {.type = type, .eventId = u"1"_s, .data = std::move(data)};
  }
};

TEST_F(RoomSignalsTest, ReactionsLiveForAWhileEach) {
  joinAnn();
  for (const auto* garbage : {"{\"t\":\"xx\",\"e\":\"?\"}", "{\"t\":\"rx\",\"e\":1}", "\xff", "[]"})
    annSends(u"reaction"_s, garbage);
  annSends(u"chat"_s, R"({"t":"rx","e":"🔥"})");
  for (const auto* foreign : {R"({"t":"rx","e":"<img src='http://a.example'>"})",
                              R"({"t":"rx","e":"🔥🔥"})", R"({"t":"rx","e":""})"})
    annSends(u"reaction"_s, foreign);
  EXPECT_EQ(live(), QStringList());

  annSends(u"reaction"_s, R"({"t":"rx","e":"👏"})");
  clock->advance(1s);
  annSends(u"reaction"_s, R"({"t":"rx","e":"🔥"})");
  EXPECT_EQ(container.read(tileReactionProvider(u"ann"_s))->emoji, u"🔥"_s);
  EXPECT_EQ(container.read(tileReactionProvider(u"ann"_s))->participantName, u"Ann"_s);
  EXPECT_FALSE(container.read(tileReactionProvider(u""_s)));
  clock->advance(4499ms);
  EXPECT_EQ(live(), (QStringList{u"👏"_s, u"🔥"_s}));
  clock->advance(1ms);
  EXPECT_EQ(live(), QStringList{u"🔥"_s});
  clock->advance(1s);
  EXPECT_EQ(live(), QStringList());
}

// 1,500 at once stopped everybody's window for half a minute.
TEST_F(RoomSignalsTest, AFloodFromOneCostsLittleAndLeavesRoomForTheOthers) {
  joinAnn();
  client->room->join({.sid = u"PA_2"_s, .identity = u"bob"_s, .name = u"Bob"_s});
  int rooms = 0, requests = 0;
  const auto people =
      container.subscribe(roomNotifierProvider, [&](const auto*, const auto&) { ++rooms; });
  const auto asked = container.subscribe(participantRequestsProvider,
                                         [&](const auto*, const auto&) { ++requests; });
  for (int i = 0; i < 1500; ++i) {
    annSends(u"reaction"_s, R"({"t":"rx","e":"🔥"})");
    annSends(u"request"_s, R"({"t":"req","k":"audio"})");
  }
  EXPECT_LE(live().size(), 10);
  EXPECT_LE(requests, 5);
  EXPECT_EQ(rooms, 0) << "a packet is no change of the room";

  client->room->send(u"bob"_s, u"reaction"_s, R"({"t":"rx","e":"❤"})");
  EXPECT_EQ(live().last(), u"❤️"_s);
  clock->advance(10s);
  annSends(u"reaction"_s, R"({"t":"rx","e":"👏"})");
  EXPECT_EQ(live(), QStringList{u"👏"_s});
}

TEST_F(RoomSignalsTest, OwnReactionsShowAtOnceAndCanBeSwitchedOff) {
  const auto reactions = container.holder(reactionsProvider);
  reactions->send(u"😂"_s);  // to nobody
  EXPECT_EQ(container.read(reactionsProvider).first().identity, QString());
  joinAnn();
  client->failNext(u"sendData"_s, u"no line"_s);
  reactions->send(u"👏"_s);
  EXPECT_EQ(live(), (QStringList{u"😂"_s, u"👏"_s}));
  container.holder(displayPrefsProvider)->set(&DisplayPrefs::showReactions, false);
  reactions->send(u"🔥"_s);
  EXPECT_EQ(live().size(), 2);
  EXPECT_EQ(client->calls().filter(u"sendData"_s),
            QStringList{uR"(sendData reaction {"t":"rx","e":"👏"})"_s});
}

TEST_F(RoomSignalsTest, RequestsReachThePeopleTheyAreFor) {
  joinAnn();
  client->room->join({.sid = u"PA_2"_s, .identity = u"bob"_s});
  const auto requests = container.holder(participantRequestsProvider);
  int heard = 0;
  const auto listening =
      container.subscribe(participantRequestsProvider, [&](const auto*, const auto&) { ++heard; });
  annSends(u"request"_s, R"({"t":"req","k":"dance"})");
  annSends(u"request"_s, R"({"t":"req","k":"video"})");
  annSends(u"request"_s, R"({"t":"req","k":"video"})");  // asks again
  EXPECT_EQ(requests->state().what,
            (ParticipantRequest{u"Ann"_s, ParticipantRequestKind::startVideo}));
  EXPECT_EQ(heard, 2);

  await(requests->askToUnmute(u"bob"_s));
  await(requests->askAllToStartVideo());
  EXPECT_EQ(client->calls().filter(u"sendData"_s),
            (QStringList{uR"(sendData request {"t":"req","k":"audio"} to bob)"_s,
                         uR"(sendData request {"t":"req","k":"video"} to ann)"_s,
                         uR"(sendData request {"t":"req","k":"video"} to bob)"_s}));
  client->failNext(u"sendData"_s, u"no line"_s);
  EXPECT_THROW(await(requests->askToUnmute(u"bob"_s)), media::MediaError);
}

TEST_F(RoomSignalsTest, WhoIsNotInTheMeetingIsNotHeard) {
  joinAnn();
  client->room->join(
      {.sid = u"PA_2"_s, .identity = u"eve"_s, .metadata = uR"({"waitingRoom": true})"_s});
  const auto send = [&](const QString& identity) {
    client->room->send(identity, u"reaction"_s, R"({"t":"rx","e":"👏"})");
    client->room->send(identity, u"request"_s, R"({"t":"req","k":"audio"})");
  };
  const auto asked = [&] { return container.read(participantRequestsProvider).number; };
  send(u"eve"_s);
  send(u"nobody"_s);
  EXPECT_EQ(live(), QStringList());
  EXPECT_EQ(asked(), 0);
  send({});
  EXPECT_EQ(asked(), 1) << "the service asks for the host";
}

TEST_F(RoomSignalsTest, HostsAreThoseOfTheTokenAndTheirCoHosts) {
  const auto open = container.keep(effectiveHostProvider);
  const auto isHost = [&] { return container.read(effectiveHostProvider); };
  const auto coHosts = container.holder(coHostProvider);
  EXPECT_FALSE(isHost());
  join();
  EXPECT_FALSE(isHost());
  const Json promotion{{"userId", 42}, {"eventData", {{"newRole", "cohost"}}}};
  EXPECT_EQ(coHosts->apply(promotion, u"m1"_s)->identity, u"42-m1"_s);
  EXPECT_FALSE(isHost());
  EXPECT_TRUE(
      coHosts->apply({{"liveKitIdentity", "me"}, {"newRole", "COHOST"}}, u"m1"_s)->isCoHost);
  EXPECT_TRUE(isHost());
  EXPECT_FALSE(coHosts->apply({{"participantId", "me"}}, u"m1"_s));  // no role
  EXPECT_FALSE(coHosts->apply({{"participantId", "me"}, {"newRole", "HOST"}}, u"m1"_s)->isCoHost);
  EXPECT_FALSE(isHost());

  coHosts->grant(u"ann"_s);
  token["host"] = true;
  await(session->disconnect());
  join();
  EXPECT_TRUE(isHost());
  EXPECT_TRUE(coHosts->state().isEmpty());
}

TEST_F(RoomSignalsTest, HandsOfInventedPeopleStayFew) {
  joinAnn();
  const auto raise = [&](const std::string& identity) {
    const auto raised = event(data::WsEventType::handRaised, {{"participantId", identity}});
    applyHandEvent(container, raised, u"m1"_s);
  };
  for (int i = 0; i < 1000; ++i) raise("nobody " + std::to_string(i));
  raise("ann");
  const auto hands = container.read(raisedHandsProvider);
  EXPECT_LE(hands.size(), 200);
  EXPECT_TRUE(hands.contains(u"ann"_s));
}

TEST_F(RoomSignalsTest, HandsFollowTheService) {
  using enum data::WsEventType;
  joinAnn();
  const auto hands = [&] { return container.read(raisedHandsProvider); };
  applyHandEvent(container, event(handRaised, {{"liveKitIdentity", "me"}}), u"m1"_s);
  EXPECT_TRUE(sounds->isEmpty());
  applyHandEvent(container, event(handRaised, {{"participantId", "ann"}}), u"m1"_s);
  EXPECT_TRUE(waitUntil([&] { return sounds->contains(u"hand_raise.wav"_s); }));
  applyHandEvent(container, event(handRaised, Json::object()), u"m1"_s);
  EXPECT_EQ(hands(), (QSet{u"me"_s, u"ann"_s}));
  applyHandEvent(container, event(handLowered, {{"participantId", "ann"}}), u"m1"_s);
  EXPECT_EQ(hands(), QSet{u"me"_s});

  // A host can lower it; else it would go up again for the next who comes.
  EXPECT_TRUE(container.read(localHandRaisedProvider));
  applyHandEvent(container, event(handLowered, {{"participantId", "me"}}), u"m1"_s);
  EXPECT_FALSE(container.read(localHandRaisedProvider));

  EXPECT_FALSE(toggleHand(container, u"m1"_s));  // nobody would see it
  EXPECT_FALSE(container.read(localHandRaisedProvider));
}

// Other programs would take a second event for a second hand.
TEST_F(RoomSignalsTest, AHandIsToldToWhoComesLaterAloneAndWithoutASound) {
  using enum data::WsEventType;
  const auto told = [&] {
    QStringList lines;
    for (const auto& call : std::exchange(client->calls(), {}))
      if (call.startsWith(u"sendData hand"_s)) lines += call.section(u' ', 2);
    return lines;
  };
  const auto come = [&](const QString& who) {
    client->room->join({.identity = who});
    settle();
  };
  const QString up = uR"({"t":"hand","up":true})"_s, down = uR"({"t":"hand","up":false})"_s;
  joinAnn();
  EXPECT_EQ(told(), QStringList());
  applyHandEvent(container, event(handRaised, {{"liveKitIdentity", "me"}}), u"m1"_s);
  settle();
  EXPECT_EQ(told(), QStringList{up}) << "somebody's line to the service may be down";
  come(u"bob"_s);
  EXPECT_EQ(told(), QStringList{up + u" to bob"_s});
  applyHandEvent(container, event(handLowered, {{"liveKitIdentity", "me"}}), u"m1"_s);
  come(u"cy"_s);
  EXPECT_EQ(told(), (QStringList{down, down + u" to cy"_s})) << "he may have been here before";
  pass(11min);
  come(u"di"_s);
  EXPECT_EQ(told(), QStringList());

  const auto hands = [&] { return container.read(raisedHandsProvider); };
  for (const auto* nonsense : {"", "[]", R"({"up":1})", R"({"t":"hand"})"})
    annSends(u"hand"_s, nonsense);
  EXPECT_EQ(hands(), QSet<QString>());
  annSends(u"hand"_s, up.toUtf8());
  EXPECT_EQ(hands(), QSet{u"ann"_s});
  annSends(u"hand"_s, down.toUtf8());
  EXPECT_EQ(hands(), QSet<QString>());
  EXPECT_TRUE(sounds->isEmpty());
}

// The service may have told a hand to all while its owner's line was dead.
TEST_F(RoomSignalsTest, AHandIsToldToAllWithEachNewLine) {
  fake_service::StompServer channel;
  const fake_service::ChannelAddress address(channel);
  joinAnn();
  client->calls().clear();
  container.holder(webSocketNotifierProvider)->connect().detach();
  EXPECT_TRUE(waitUntil(
      [&] { return client->calls().contains(uR"(sendData hand {"t":"hand","up":false})"_s); }));
}

TEST_F(RoomSignalsTest, TracksAndPermissionsCount) {
  joinAnn();
  const int tracks = container.read(roomTrackRevisionProvider);
  client->room->offer(u"ann"_s, {.sid = u"TR_1"_s, .kind = media::TrackKind::video});
  EXPECT_GT(container.read(roomTrackRevisionProvider), tracks);
  client->room->permit({.canPublish = false});
  EXPECT_EQ(container.read(roomPermissionRevisionProvider), 1);
}

}  // namespace
