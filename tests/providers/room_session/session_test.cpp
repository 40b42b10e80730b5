#include "core/utils/server_time.h"
#include "fake_service/channel_address.h"
#include "providers/account/websocket_keep_alive.h"
#include "providers/joining/pre_meeting_preferences.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/meeting.h"
#include "providers/room_session/missed_end.h"

using namespace room_test;
using namespace providers;
using media::DisconnectReason;

namespace {

// --- Joining ---

TEST_F(Meeting, AFailedJoinTellsWhy) {
  refusal = FakeSender::json(403, {{"message", "The host has blocked you"}});
  join();
  EXPECT_EQ(*state().end(), (data::RoomEnd{.reason = data::RoomEnd::Reason::refused,
                                           .words = u"The host has blocked you"_s}));
  EXPECT_EQ(called(u"connect"_s), 0);
  EXPECT_EQ(companion->calls.count(u"ended"_s), 1);

  refusal.reset();
  const std::pair<media::MediaProblem, QString> problems[] = {
      {media::MediaProblem::other, u"meeting_connect_failed"_s},
      {media::MediaProblem::noPath, u"no_media_path"_s},
      {media::MediaProblem::removed, u"removed_from_meeting_by_host"_s},
      {media::MediaProblem::ended, u"meeting_ended_by_host"_s},
      {media::MediaProblem::notSecure, u"meeting_not_secure"_s}};
  for (const auto& [problem, code] : problems) {
    client->failNext(u"connect"_s, u"no"_s, problem);
    join();
    EXPECT_EQ(endOf(state()), code);
  }
  client->missing = u"no media library"_s;
  join();
  EXPECT_EQ(endOf(state()), u"no_media_library"_s);
}

TEST_F(Meeting, AGuestComesBackAsTheSamePerson) {
  join();
  ASSERT_TRUE(state().isConnected()) << state().toText().toStdString();
  EXPECT_EQ(container.read(sessionChatTokenProvider), u"chat"_s);
  EXPECT_TRUE(container.read(roomKeepsChannelProvider));
  EXPECT_FALSE(state().toText().contains(u"token-"));
  await(session->disconnect());
  EXPECT_TRUE(state().isDisconnected());
  EXPECT_EQ(container.read(sessionChatTokenProvider), QString());
  EXPECT_FALSE(container.read(roomKeepsChannelProvider));

  join();
  const auto guestOf = [&](const auto& call) {
    return kit::textMember(std::get<Json>(call.body), "guestParticipantId");
  };
  ASSERT_EQ(service->calls.size(), 2);
  EXPECT_TRUE(guestOf(service->calls[0]).has_value());
  EXPECT_EQ(guestOf(service->calls[0]), guestOf(service->calls[1]));
  const auto sent = [&](int call) {
    const auto& headers = service->calls[call].headers;
    return std::ranges::count(headers, std::pair(u"X-Chat-Token"_s, u"chat"_s));
  };
  EXPECT_EQ(sent(0), 0);
  EXPECT_EQ(sent(1), 1);
}

struct Renewal {
  const char* name;
  int status = 200;
  Json answer;
  int asked = 1;  // in three minutes
  bool isRenewed = false;
  Json claims{{"exp", 60}};
};

class GuestsToken : public Meeting, public testing::WithParamInterface<Renewal> {
 protected:
  // "exp" in seconds from now.
  std::string chatToken(Json claims) const {
    if (claims.contains("exp"))
      claims["exp"] = claims["exp"].get<int>() + core::serverNow(*clock).millis() / 1000;
    return tokenFor(claims);
  }
};

// The meeting goes on without it: nobody would notice that nothing comes any more.
TEST_P(GuestsToken, IsRenewedBeforeItEnds) {
  const auto& [name, status, answer, asked, isRenewed, claims] = GetParam();
  fake_service::StompServer channel;
  const fake_service::ChannelAddress address(channel);

  const QString old = QString::fromStdString(chatToken(claims));
  token["chatToken"] = old.toStdString();
  join();
  wait(25s);
  EXPECT_EQ(tokensFor(u"m1"_s), 1);
  const auto fresh = answer.contains("exp") ? chatToken(answer) : std::string();
  token["chatToken"] = fresh;
  if (status != 200) refusal = FakeSender::json(status, answer);
  wait(180s);
  EXPECT_EQ(tokensFor(u"m1"_s) - 1, asked);
  EXPECT_TRUE(state().isConnected()) << "whatever the service says";
  EXPECT_EQ(called(u"connect"_s), 1);
  const QString now = isRenewed ? QString::fromStdString(fresh) : old;
  EXPECT_EQ(state().chatToken(), now);
  EXPECT_EQ(container.read(sessionChatTokenProvider), now);
  if (isRenewed)
    EXPECT_TRUE(waitUntil([&] {
      const auto greetings = channel.received(u"CONNECT"_s);
      return !greetings.isEmpty() && greetings.last().header(u"X-Chat-Token") == now;
    }));
}

INSTANTIATE_TEST_SUITE_P(
    Against, GuestsToken,
    testing::Values(Renewal{.name = "ANewOne", .answer = {{"exp", 3600}}, .isRenewed = true},
                    Renewal{.name = "ANewOneAtHalfItsTime",
                            .answer = {{"exp", 3600}},
                            .isRenewed = true,
                            .claims = {{"exp", 240}}},
                    Renewal{.name = "OneThatEndsAtOnce", .answer = {{"exp", 10}}, .asked = 6},
                    Renewal{.name = "NoNewOneYet", .answer = Json::object(), .asked = 6},
                    Renewal{.name = "ARefusal",
                            .status = 403,
                            .answer = {{"message", "Incorrect meeting password"}}},
                    Renewal{.name = "ALockout",
                            .status = 429,
                            .answer = {{"message", "Too many incorrect password attempts"}}},
                    Renewal{.name = "ANewWaitingRoom",
                            .status = 403,
                            .answer = {{"waitingRoom", true}},
                            .asked = 6},
                    Renewal{.name = "Silence", .status = 503, .answer = Json::object(), .asked = 6},
                    Renewal{.name = "NothingWhereItHasNoEnd", .asked = 0, .claims = {{"n", 1}}}),
    [](const auto& info) { return info.param.name; });

struct Warmed {
  const char* name;
  QString meeting;
  bool takeover;
  kit::Duration age;
  int newTokens;
  bool otherUser = false;
};

class Prewarmed : public Meeting, public testing::WithParamInterface<Warmed> {};

TEST_P(Prewarmed, TokenIsUsedOnceAndOnlyWhereItFits) {
  const auto& [name, meeting, takeover, age, newTokens, otherUser] = GetParam();
  await(session->prewarm(u"m1"_s, u"Ada"_s, std::nullopt));
  ASSERT_EQ(tokensFor(u"m1"_s), 1);
  clock->advance(age);
  if (otherUser) container.endSession();
  join(meeting, takeover);
  EXPECT_TRUE(state().isConnected());
  EXPECT_EQ(service->calls.size(), 1 + newTokens);
  join(u"m1"_s);
  EXPECT_EQ(service->calls.size(), 2 + newTokens) << "it is gone after any join";
}

INSTANTIATE_TEST_SUITE_P(A, Prewarmed,
                         testing::Values(Warmed{"FreshOne", u"m1"_s, false, 120s, 0},
                                         Warmed{"StaleOne", u"m1"_s, false, 120s + 1us, 1},
                                         Warmed{"OneForAnotherMeeting", u"m2"_s, false, 0s, 1},
                                         Warmed{"OneOfAnotherUser", u"m1"_s, false, 0s, 1, true},
                                         Warmed{"OneWithoutTakeover", u"m1"_s, true, 0s, 1}),
                         [](const auto& info) { return info.param.name; });

TEST_F(Meeting, ALatePrewarmedTokenChangesNothing) {
  service->gate.emplace();
  session->prewarm(u"m2"_s, u"Ada"_s, std::nullopt).detach();
  ASSERT_TRUE(waitUntil([&] { return tokensFor(u"m2"_s) == 1; }));
  const auto late = *std::exchange(service->gate, std::nullopt);
  join(u"m1"_s);
  const auto before = state();
  late.complete();
  deliverEvents();
  EXPECT_EQ(state(), before);
  const auto livekit = container.read(services::liveKitServiceProvider);
  EXPECT_EQ(*livekit->token(), *before.token());
  join(u"m2"_s);
  EXPECT_EQ(tokensFor(u"m2"_s), 2) << "fetched before the join of another meeting, so forgotten";
}

// --- Leaving while a join is under way ---

enum class Waits { forToken, forMedia, forCompanion };

class GivenUpJoin : public Meeting, public testing::WithParamInterface<Waits> {
 protected:
  // Begins a join that stops half-way, until the returned completer is completed.
  kit::Completer<> beginJoin() {
    kit::Completer<> gate;
    if (GetParam() == Waits::forToken) service->gate = gate;
    if (GetParam() == Waits::forMedia) gate = client->holdNext(u"connect"_s);
    if (GetParam() == Waits::forCompanion) companion->gate = gate;
    session->connect(u"m1"_s, u"Ada"_s, std::nullopt).detach();
    const auto waits = [&] {
      return GetParam() == Waits::forToken   ? tokensFor(u"m1"_s) == 1
             : GetParam() == Waits::forMedia ? called(u"connect"_s) == 1
                                             : companion->calls.contains(u"connected"_s);
    };
    EXPECT_TRUE(waitUntil(waits));
    EXPECT_TRUE(state().isConnecting());
    service->gate.reset();
    companion->gate.reset();
    return gate;
  }
};

TEST_P(GivenUpJoin, NeverEntersTheRoom) {
  const auto gate = beginJoin();
  session->disconnect().detach();
  EXPECT_TRUE(state().isDisconnected());
  gate.complete();
  deliverEvents();
  EXPECT_TRUE(state().isDisconnected());
  EXPECT_EQ(called(u"connect"_s), called(u"disconnect"_s)) << "nobody is left behind";
  EXPECT_EQ(container.read(services::liveKitServiceProvider)->room(), nullptr);
  EXPECT_EQ(companion->calls.count(u"ended"_s), 1);
}

TEST_P(GivenUpJoin, MakesWayForTheNext) {
  const auto gate = beginJoin();
  session->disconnect().detach();
  session->connect(u"m2"_s, u"Ada"_s, std::nullopt).detach();
  gate.complete();
  ASSERT_TRUE(waitUntil([&] { return state().isConnected(); }));
  EXPECT_TRUE(state().token()->accessToken.contains(u"m2"));
  EXPECT_EQ(state().room(), client->room);
  EXPECT_EQ(client->room->connectionState(), media::ConnectionState::connected);
  EXPECT_EQ(called(u"connect"_s) - called(u"disconnect"_s), 1);
}

TEST_P(GivenUpJoin, OfAClosedScreenLeavesNobodyBehind) {
  const auto gate = beginJoin();
  session.reset();
  open.cancel();
  deliverEvents();
  gate.complete();
  deliverEvents();
  EXPECT_EQ(called(u"connect"_s), called(u"disconnect"_s));
}

QString nameOf(Waits waits) {
  return waits == Waits::forToken   ? u"ForItsToken"_s
         : waits == Waits::forMedia ? u"ForTheMediaServer"_s
                                    : u"ForTheDevices"_s;
}
INSTANTIATE_TEST_SUITE_P(Waiting, GivenUpJoin,
                         testing::Values(Waits::forToken, Waits::forMedia, Waits::forCompanion),
                         [](const auto& info) { return nameOf(info.param).toStdString(); });

// --- In the room ---

TEST_F(Meeting, ShowsWhoIsThereAndHowTheConnectionIs) {
  join();
  client->room->join({.identity = u"ann"_s, .metadata = uR"({"waitingRoom": false})"_s});
  client->room->join({.identity = u"ben"_s, .metadata = uR"({"waitingRoom" : true})"_s});
  client->room->join({.identity = u"system-announcer"_s});
  const auto names = [&] {
    QStringList all;
    for (const auto& one : state().participants()) all += one.identity;
    return all;
  };
  EXPECT_EQ(names(), (QStringList{u"me"_s, u"ann"_s}));

  client->room->loseConnection();
  client->room->speak({});
  EXPECT_TRUE(state().isReconnecting());
  EXPECT_EQ(names().size(), 2);
  client->room->regainConnection();
  EXPECT_TRUE(state().isConnected());
  client->room->loseConnection();
  client->room->join({.identity = u"cleo"_s});
  EXPECT_TRUE(state().isReconnecting()) << "who is there, one reads before anybody is heard";
  client->room->regainConnection();
  address->change();
  EXPECT_TRUE(client->calls().contains(u"reconnect"_s)) << "the old way is dead";
  client->room->record(true);
  EXPECT_TRUE(container.read(recordingActiveProvider));
  client->room->end(DisconnectReason::unknown);
  EXPECT_FALSE(container.read(recordingActiveProvider));
  EXPECT_EQ(container.read(sessionChatTokenProvider), u"chat"_s) << "the chat outlives the room";
}

// The media client itself notices a cut after ten seconds.
TEST_F(Meeting, ShowsACutWithinSeconds) {
  join();
  client->room->join({.identity = u"ann"_s});
  client->room->speak({u"ann"_s});
  const auto somebodySpeaks = [&] {
    return std::ranges::any_of(state().participants(), &media::Participant::isSpeaking);
  };
  pass(60s);
  EXPECT_TRUE(state().isConnected() && somebodySpeaks());
  client->room->carriesMedia = false;
  pass(6s);
  EXPECT_TRUE(state().isReconnecting());
  EXPECT_FALSE(somebodySpeaks());
  client->room->speak({u"ann"_s});
  EXPECT_TRUE(state().isReconnecting());
  client->room->carriesMedia = true;
  pass(2s);
  EXPECT_TRUE(state().isConnected());
}

TEST(Pulse, IsFeltAsLongAsAnythingComes) {
  struct Look {
    quint64 received, asked;
    bool isMissing;
  };
  const std::pair<const char*, std::vector<Look>> courses[] = {
      {"sound", {{100, 1, false}, {200, 2, false}, {300, 3, false}, {400, 4, false}}},
      {"silence with one lost answer",
       {{1, 1, false}, {2, 2, false}, {2, 3, false}, {2, 4, false}, {3, 5, false}}},
      {"a cut",
       {{100, 1, false}, {200, 2, false}, {200, 4, false}, {200, 6, true}, {201, 8, false}}},
      {"a new way", {{100, 50, false}, {200, 51, false}, {3, 2, false}, {30, 4, false}}},
  };
  for (const auto& [name, looks] : courses) {
    SCOPED_TRACE(name);
    Pulse pulse;
    pulse.begin(0s);
    kit::Duration now = 0s;
    for (const auto& look : looks) {
      pulse.take({look.received, look.asked}, now += 2s);
      EXPECT_EQ(pulse.isMissing(), look.isMissing) << look.received;
    }
  }
}

// The server names those who are there already in any order.
TEST_F(Meeting, ShowsEverybodyTheSameOrder) {
  join();
  client->room->join({.sid = u"PA_c"_s, .identity = u"cem"_s, .joinedAt = 20});
  client->room->join({.sid = u"PA_b"_s, .identity = u"bo"_s, .joinedAt = 20});
  client->room->join({.sid = u"PA_d"_s, .identity = u"dot"_s, .joinedAt = 30});
  client->room->join({.sid = u"PA_z"_s, .identity = u"ann"_s, .joinedAt = 10});
  QStringList order;
  for (const auto& person : state().participants()) order += person.identity;
  EXPECT_EQ(order.sliced(1), (QStringList{u"ann"_s, u"bo"_s, u"cem"_s, u"dot"_s}));
}

TEST_F(Meeting, TellsWhyItEnded) {
  const std::pair<DisconnectReason, QString> ends[] = {
      {DisconnectReason::roomDeleted, u"meeting_ended_by_host"_s},
      {DisconnectReason::participantRemoved, u"removed_from_meeting_by_host"_s},
      {DisconnectReason::duplicateIdentity, u"duplicate_meeting_session"_s},
      {DisconnectReason::serverShutdown, u"connection_lost"_s},
  };
  for (const auto& [reason, text] : ends) {
    join();
    const auto left = client->room;
    left->end(reason);
    EXPECT_EQ(endOf(state()), text);
    deliverEvents();
    join();
    left->end(reason);
    EXPECT_TRUE(state().isConnected()) << "an old room has no say";
  }
}

TEST_F(Meeting, IsRejoinedOnce) {
  join();
  client->room->end(DisconnectReason::unknown);

  companion->gate.emplace();
  session->reconnectToLastMeeting().detach();
  ASSERT_TRUE(waitUntil([&] { return called(u"connect"_s) == 2; }));
  await(session->reconnectToLastMeeting());
  EXPECT_EQ(called(u"connect"_s), 2) << "one join at a time";
}

// --- Back in the room without having been asked in ---

struct Return {
  const char* name;
  std::optional<core::HttpResponse> refusal;
  std::string accessToken;
  int confirmed, joins;
  QString error;
};

class Returned : public Meeting, public testing::WithParamInterface<Return> {};

TEST_P(Returned, StaysAsTheServiceSays) {
  const auto& [name, answer, accessToken, confirmed, joins, error] = GetParam();
  join();
  client->room->loseConnection();
  refusal = answer;
  token["accessToken"] = accessToken;
  service->gate.emplace();
  client->room->joinAnew();
  client->room->join({.identity = u"ann"_s});
  EXPECT_TRUE(state().isReconnecting()) << "nobody has answered yet";
  std::exchange(service->gate, std::nullopt)->complete();
  settle();
  EXPECT_EQ(called(u"confirmReturn"_s), confirmed);
  EXPECT_EQ(called(u"connect"_s), joins);
  EXPECT_EQ(endOf(state()), error);
  EXPECT_EQ(state().isConnected(), error.isEmpty()) << state().toText().toStdString();
}

INSTANTIATE_TEST_SUITE_P(
    A, Returned,
    testing::Values(
        Return{
            "PersonWithTheSameRights", {}, tokenFor({{"video", {{"roomJoin", true}}}}), 1, 1, {}},
        Return{"PersonWhoMayNotSpeakNow",
               {},
               tokenFor({{"video", {{"canPublishSources", {"camera"}}}}}),
               0,
               2,
               {}},
        Return{"PersonWithAnotherPart",
               {},
               tokenFor({{"metadata", R"({"role":"cohost"})"}}),
               0,
               2,
               {}},
        Return{"PersonWhoWasRemoved",
               FakeSender::json(403, {{"message", "removed_from_meeting_by_host"}}),
               {},
               0,
               1,
               u"removed_from_meeting_by_host"_s},
        Return{"PersonWhoseMeetingIsOver",
               FakeSender::json(409, {{"message", "meeting_ended_by_host"}}),
               {},
               0,
               1,
               u"meeting_ended_by_host"_s}),
    [](const auto& info) { return info.param.name; });

TEST_F(Meeting, IsNotLeftForTheSameRightsInAnotherOrder) {
  join();
  client->room->permit({.sources = {media::TrackSource::microphone, media::TrackSource::camera}});
  token["accessToken"] = tokenFor({{"video", {{"canPublishSources", {"camera", "microphone"}}}},
                                   {"metadata", R"({"avatarUrl":"new"})"}});
  client->room->joinAnew();
  settle();
  EXPECT_EQ(called(u"connect"_s), 1);
}

TEST_F(Meeting, ThatIsNotOnHasEndedForWhoWasThere) {
  const std::pair<core::HttpResponse, QString> answers[] = {
      {FakeSender::json(409, {{"message", "Meeting is not currently active"}}),
       u"meeting_not_started"_s},
      {FakeSender::json(409, {{"message", "not_in_schedule"}, {"nextOccurrence", "2026-02-01"}}),
       u"not_in_schedule"_s},
      {FakeSender::json(409, {{"message", "meeting_link_expired"}}), u"meeting_link_expired"_s},
  };
  for (const auto& [answer, outside] : answers) {
    refusal = answer;
    join();
    EXPECT_EQ(endOf(state()), outside);
    refusal.reset();
    join();
    refusal = answer;
    client->room->joinAnew();
    settle();
    EXPECT_EQ(endOf(state()), u"meeting_ended_by_host"_s) << "after a short cut";
    refusal.reset();
    join();
    client->room->end(DisconnectReason::signalClose);
    refusal = answer;
    await(session->reconnectToLastMeeting());
    EXPECT_EQ(endOf(state()), u"meeting_ended_by_host"_s) << "after a long one";
    await(session->disconnect());
  }
}

// A room of one's own is used all day: whoever lost his line does not get among the next visitors.
class NextSession : public Meeting {
 protected:
  static Json news(int id, const char* event) {
    return {{"id", id}, {"messageType", "SYSTEM"}, {"eventType", event}};
  }
  // The user is in the meeting whose start is message 5.
  void joinFirst(bool hasBegun = true) {
    join();
    container.set(ownSessionProvider(u"m1"_s), SessionSign{5, hasBegun});
    wait(4s);
  }
  void answerChat(Json messages) {
    service->answer = [messages, others = others](const core::HttpRequest& call) {
      if (call.path.endsWith(u"/meetings/m1"))
        return FakeSender::json(200, {{"id", 1},
                                      {"meetingUuid", "m1"},
                                      {"title", "Standup"},
                                      {"hostUserId", 7},
                                      {"hostUsername", "ada"},
                                      {"meetingStatus", messages.empty() ? "SCHEDULED" : "STARTED"}});
      if (!call.path.endsWith(u"/chat")) return others(call);
      return messages.is_null() ? FakeSender::json(503, {})
                                : FakeSender::json(200, {{"messages", messages}});
    };
  }
  const std::function<core::HttpResponse(const core::HttpRequest&)> others = service->answer;
};

TEST_F(NextSession, IsNotForWhoMissedTheEndOfHisOwn) {
  const auto start = news(5, "MEETING_STARTED"), again = news(9, "MEETING_STARTED");
  auto late = news(6, "MEETING_ENDED");
  late["sentAt"] = "2026-01-05T08:59:00Z";
  const struct {
    const char* name;
    Json chat;
    bool isOver;
    bool hasBegun = true;
  } cases[] = {
      {"it goes on", Json::array({start}), false},
      {"its host pressed Start again", {start, again}, false},
      {"an earlier one was closed late", {start, late}, false},
      {"its host came later", Json::array({again}), false, false},
      {"the service says nothing", nullptr, false},
      {"another one is on", Json::array({again}), true},
      {"another one is on, with the old chat", {start, news(8, "MEETING_ENDED"), again}, true},
      {"none is on", Json::array({news(8, "MEETING_ENDED")}), true, false},
      {"none is on, and its chat is gone", Json::array(), true}};
  const auto entries = [&] { return called(u"connect"_s) + called(u"confirmReturn"_s); };
  for (const auto& [name, chat, isOver, hasBegun] : cases)
    for (const bool isLong : {false, true}) {
      joinFirst(hasBegun);
      client->room->loseConnection();
      wait(10s);
      answerChat(chat);
      const int entered = entries();
      if (isLong) {
        client->room->end(DisconnectReason::signalClose);
        await(session->reconnectToLastMeeting());
      } else {
        client->room->joinAnew();
        settle();
      }
      EXPECT_EQ(endOf(state()), isOver ? u"meeting_ended_by_host"_s : QString()) << name;
      EXPECT_EQ(entries() - entered, !isOver) << name;
      join();
      EXPECT_TRUE(state().isConnected()) << "whoever comes himself wants to be there";
      await(session->disconnect());
      service->answer = others;
    }
}

TEST_F(NextSession, KeepsNobodyWaitingWhileTheServiceThinks) {
  for (const auto absence : {1s, 10s}) {
    joinFirst();
    client->room->loseConnection();
    wait(absence);
    answerChat(Json::array({news(9, "MEETING_STARTED")}));
    service->gated = u"/chat"_s;
    service->gate.emplace();
    const int confirmed = called(u"confirmReturn"_s);
    client->room->joinAnew();
    wait(absence > 5s ? 3s : 0s);
    EXPECT_EQ(called(u"confirmReturn"_s) - confirmed, 1);
    std::exchange(service->gate, std::nullopt)->complete();
    settle();
    EXPECT_EQ(endOf(state()), u"meeting_ended_by_host"_s) << "a late word counts, too";
    service->answer = others;
  }
}

// Late in a meeting that goes on, a slow answer puts nobody out who was away for a while. Neither
// does a service that refuses to answer at first.
TEST_F(NextSession, PutsNobodyOutOfHisOwnForASlowAnswer) {
  const QString expired = u"meeting_link_expired"_s, removed = u"removed_from_meeting_by_host"_s;
  const std::pair<QString, bool> cases[] = {{expired, true}, {expired, false}, {removed, true}};
  for (const auto& [why, isSlow] : cases) {
    joinFirst();
    client->room->newestToken = QString::fromStdString(
        tokenFor({{"exp", core::serverNow(*clock).millis() / 1000 + 7200}}));
    client->room->loseConnection();
    clock->sleep(90s);
    const auto goesOn = Json::array({news(5, "MEETING_STARTED")});
    answerChat(isSlow ? goesOn : Json());
    refusal = FakeSender::json(409, {{"message", why.toStdString()}});
    service->gated = u"/chat"_s;
    if (isSlow) service->gate.emplace();
    client->room->joinAnew();
    wait(3s);
    EXPECT_EQ(endOf(state()), why == expired ? QString() : removed);
    answerChat(goesOn);
    if (isSlow) std::exchange(service->gate, std::nullopt)->complete();
    wait(1s);
    EXPECT_EQ(state().isConnected(), why == expired);
    refusal.reset();
    service->answer = others;
  }
}

// A meeting that takes longer than planned lets nobody in any more.
TEST_F(NextSession, HasADoorThatHisOwnHasNot) {
  const QString over = u"meeting_ended_by_host"_s, expired = u"meeting_link_expired"_s,
                closed = u"not_in_schedule"_s, removed = u"removed_from_meeting_by_host"_s,
                waits = u"waiting_room_required"_s;
  const auto start = Json::array({news(5, "MEETING_STARTED")});
  const struct {
    const char* name;
    QString refusal;
    Json chat;
    kit::Duration away;
    QString end;
    bool hasBegun = true;
    int tokenLasts = 7200;
    bool leads = false;
  } cases[] = {{"it goes on", expired, start, 1h, {}},
               {"it goes on, between its times", closed, start, 1h, {}},
               {"the service says nothing", expired, nullptr, 40s, {}},
               {"the service says nothing for long", expired, nullptr, 1h, over},
               {"it may be another one", closed, nullptr, 40s, over},
               {"another one is on", expired, Json::array({news(9, "MEETING_STARTED")}), 40s, over},
               {"its host never came", expired, start, 40s, over, false},
               {"he was removed", removed, start, 40s, removed},
               {"his token has ended", expired, start, 1h, expired, true, 1800},
               {"it has a waiting room", waits, start, 40s, waits},
               {"he opens its waiting room", waits, start, 40s, {}, true, 7200, true},
               {"it may be another one's", waits, nullptr, 40s, waits, true, 7200, true}};
  for (const auto& [name, why, chat, away, end, hasBegun, tokenLasts, leads] : cases)
    for (const bool isLost : {false, true}) {
      SCOPED_TRACE(name);
      token["host"] = leads;
      joinFirst(hasBegun);
      client->room->newestToken = QString::fromStdString(
          tokenFor({{"exp", core::serverNow(*clock).millis() / 1000 + tokenLasts}}));
      const auto entry =
          isLost ? u"connect ws://media "_s + client->room->newestToken : u"confirmReturn"_s;
      const int entered = called(entry);
      client->room->loseConnection();
      if (isLost) client->room->end(DisconnectReason::signalClose);
      clock->sleep(away);
      answerChat(chat);
      refusal = FakeSender::json(409, {{"message", why.toStdString()}});
      if (isLost)
        session->reconnectToLastMeeting().detach();
      else
        client->room->joinAnew();
      if (chat.is_null()) wait(12s);  // it is asked again
      settle();
      EXPECT_EQ(endOf(state()), end);
      EXPECT_EQ(called(entry) - entered, end.isEmpty());
      refusal.reset();
      service->answer = others;
      await(session->disconnect());
    }
}

TEST_F(NextSession, IsForWhoeverItsHostLetsIn) {
  joinFirst();
  client->room->end(DisconnectReason::signalClose);
  refusal = FakeSender::json(403, {{"waitingRoom", true}});
  await(session->reconnectToLastMeeting());
  EXPECT_EQ(state().end()->reason, data::RoomEnd::Reason::waitingRoom);
  refusal.reset();
  answerChat(Json::array({news(9, "MEETING_STARTED")}));
  join();
  settle();
  EXPECT_TRUE(state().isConnected());
}

// His computer slept for hours: the old token opens nothing any more.
TEST_F(NextSession, IsNotForAGuestWhoseTokenHasEnded) {
  const auto tokenOf = [&](int seconds) {
    return tokenFor({{"exp", core::serverNow(*clock).millis() / 1000 + seconds}});
  };
  const auto entries = [&] { return called(u"connect"_s) + called(u"confirmReturn"_s); };
  for (const bool isLost : {true, false}) {
    token["chatToken"] = tokenOf(60);
    joinFirst();
    if (isLost) client->room->end(DisconnectReason::signalClose);
    clock->sleep(1h);
    const auto fresh = tokenOf(3600);
    token["chatToken"] = fresh;
    service->answer = [&](const core::HttpRequest& call) {
      if (!call.path.endsWith(u"/chat")) return others(call);
      const bool isFresh =
          call.headers.contains(std::pair(u"X-Chat-Token"_s, QString::fromStdString(fresh)));
      return isFresh
                 ? FakeSender::json(200, {{"messages", Json::array({news(9, "MEETING_STARTED")})}})
                 : FakeSender::json(401, {});
    };
    const int entered = entries();
    if (isLost)
      await(session->reconnectToLastMeeting());
    else
      client->room->joinAnew();
    settle();
    EXPECT_EQ(endOf(state()), u"meeting_ended_by_host"_s);
    EXPECT_EQ(entries(), entered);
    service->answer = others;
  }
}

TEST_F(Meeting, WhoeverLosesTheLineWhileHeArrivesArrives) {
  for (const bool hasOtherRights : {false, true}) {
    companion->gate.emplace();
    auto joining = session->connect(u"m1"_s, {}, {});
    settle();
    if (hasOtherRights) token["accessToken"] = tokenFor({{"video", {{"canPublish", false}}}});
    client->room->joinAnew();
    settle();
    std::exchange(companion->gate, std::nullopt)->complete();
    await(std::move(joining));
    settle();
    EXPECT_TRUE(state().isConnected());
  }
}

TEST_F(Meeting, IsLeftByWhoeverMayNotComeAgain) {
  join();
  refusal = FakeSender::json(403, {{"message", "removed_from_meeting_by_host"}});
  join();
  EXPECT_EQ(endOf(state()), u"removed_from_meeting_by_host"_s);
  EXPECT_EQ(container.read(services::liveKitServiceProvider)->room(), nullptr);
}

TEST_F(Meeting, SendsNothingUntilTheServiceAnswers) {
  join();
  refusal = FakeSender::json(503, {});
  client->room->joinAnew();
  pass(10s);
  EXPECT_TRUE(state().isReconnecting());
  refusal.reset();
  pass(2s);
  EXPECT_TRUE(state().isConnected());
  refusal = FakeSender::json(503, {});
  client->room->joinAnew();
  for (int i = 0; i < 11; ++i) pass(2s);
  EXPECT_TRUE(state().isError()) << "then it is joined as after any other loss";
  EXPECT_EQ(called(u"confirmReturn"_s), 1);
}

TEST_F(Meeting, WhoTakesLongForThePasscodeComesInAsHeHasChosen) {
  container.set(preMeetingPreferencesProvider, {.micEnabled = true});
  refusal = FakeSender::json(403, {{"message", "passcode_required"}});
  join();
  pass(2min);
  refusal.reset();
  await(session->retryJoinWithPasscode(u"1234"_s));
  EXPECT_TRUE(state().isConnected());
  EXPECT_TRUE(container.read(preMeetingPreferencesProvider).micEnabled);
}

TEST_F(Meeting, RenamesForLaterJoinsToo) {
  EXPECT_THROW(await(session->updateDisplayName(u"Bea"_s)), std::exception) << "nowhere";
  join();
  EXPECT_THROW(await(session->updateDisplayName(u"  "_s)), std::exception);
  EXPECT_EQ(service->calls.size(), 1);
  await(session->updateDisplayName(u" Bea "_s));
  await(session->retryJoinWithPasscode(u"1234"_s));
  const auto& body = std::get<Json>(service->calls.back().body);
  EXPECT_EQ(kit::textMember(body, "participantName"), u"Bea"_s);
  EXPECT_EQ(kit::textMember(body, "meetingPassword"), u"1234"_s);
  EXPECT_EQ(container.read(joinValuesProvider(u"m1"_s)).guestName, u"Bea"_s);
  const auto storage = container.read(services::storageServiceProvider);
  EXPECT_EQ(storage->getString(u"guest_display_name"_s), u"Bea"_s);
}

}  // namespace
