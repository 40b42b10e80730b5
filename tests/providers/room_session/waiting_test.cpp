#include "fake_service/channel_address.h"
#include "providers/joining/join_values.h"
#include "providers/joining/pre_meeting_preferences.h"
#include "providers/joining/waiting_room.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/own_place.h"
#include "providers/room_session/meeting.h"
#include "providers/room_session/waiting_list.h"
#include "services/realtime/ws_destinations.h"

using namespace room_test;
using namespace providers;
using Kind = WaitingRoomState::Kind;

namespace {

// Either side of the door, with a real realtime channel.
class Door : public Meeting {
 protected:
  Door() {
    service->answer = [this](const core::HttpRequest& call) {
      const auto found = answers.find(call.path.section(u'/', 3));
      return found == answers.end() ? FakeSender::json(200, Json::object()) : *found;
    };
  }

  void answer(const QString& path, const Json& body, int status = 200) {
    answers[path] = FakeSender::json(status, body);
  }
  void publish(const QString& destination, const Json& body) {
    ASSERT_TRUE(waitUntil([&] { return channel.subscriptions().contains(destination); }));
    channel.publish(destination, QString::fromUtf8(kit::toJsonBytes(body)));
  }

  fake_service::StompServer channel;
  const fake_service::ChannelAddress address{channel};
  QMap<QString, core::HttpResponse> answers;
};

// --- Before the door ---

class WaitingRoom : public Door {
 protected:
  static inline const auto readiness = u"livekit/join-readiness"_s;

  WaitingRoomState waiting() const { return container.read(waitingRoomNotifierProvider); }
  QString queue() const {
    return u"/queue/participant/g:"_s +
           container.read(services::storageServiceProvider)->getOrCreateGuestParticipantId();
  }

  void enter() {
    page = container.keep(waitingRoomNotifierProvider);
    door = container.holder(waitingRoomNotifierProvider);
  }
  void leave() {
    door.reset();
    page.cancel();
  }
  int left() const { return service->count(u"/meetings/m1/waiting-room/leave"_s); }
  void SetUp() override { enter(); }

  kit::Subscription page;
  std::shared_ptr<WaitingRoomNotifier> door;
};

TEST_F(WaitingRoom, FollowsWhatTheServiceSays) {
  struct Case {
    QString readiness;
    Kind kind;
    bool notStarted = false;
    QString reason = {};
  };
  const Case cases[] = {{u"READY"_s, Kind::admitted},
                        {u"ENDED"_s, Kind::denied, false, u"ended"_s},
                        {u"DENIED"_s, Kind::denied},
                        {u"SIGN_IN_REQUIRED"_s, Kind::denied, false, u"sign_in_required"_s},
                        {u"NOT_STARTED"_s, Kind::waiting, true},
                        {u"WAITING"_s, Kind::waiting}};
  for (const auto& one : cases) {
    answer(readiness, {{"readiness", one.readiness}, {"canStart", one.notStarted}});
    await(door->requestJoin(u"m1"_s));
    EXPECT_EQ(waiting().kind, one.kind) << one.readiness.toStdString();
    EXPECT_EQ(waiting().isNotStarted, one.notStarted);
    EXPECT_EQ(waiting().deniedReason, one.reason);
    EXPECT_EQ(container.read(waitingHostCanStartProvider), one.notStarted);
  }
  answer(readiness, {{"message", "down"}}, 503);
  clock->advance(5s);
  deliverEvents();
  EXPECT_TRUE(waiting().isWaiting());
  answer(readiness, {{"readiness", "READY"}});
  clock->advance(5s);
  EXPECT_TRUE(waitUntil([&] { return waiting().isAdmitted(); })) << "a lost message is made good";
}

// The host may still be there when the hour of the link is over.
TEST_F(WaitingRoom, TellsWhyNobodyCanComeInAnyMore) {
  const auto look = [&] {
    clock->advance(5s);
    deliverEvents();
    return waiting().deniedReason;
  };
  const auto joinability = u"m1/joinability"_s;
  answer(readiness, {{"readiness", "NOT_STARTED"}, {"canStart", true}});
  await(door->requestJoin(u"m1"_s));
  answer(readiness, {{"message", "Not Found"}}, 404);
  answer(joinability, {{"canJoin", true}});
  EXPECT_EQ(look(), QString()) << "the service is being started anew";
  answer(joinability, {{"canJoin", false}, {"reason", "CANCELLED"}});
  EXPECT_EQ(look(), u"cancelled"_s);
  EXPECT_EQ(left(), 1);
  EXPECT_FALSE(container.read(waitingHostCanStartProvider));

  answer(readiness, {{"readiness", "WAITING"}});
  await(door->requestJoin(u"m1"_s));
  answer(readiness, {{"readiness", "ENDED"}});
  answer(joinability, {{"canJoin", false}, {"reason", "LINK_EXPIRED"}});
  EXPECT_EQ(look(), u"expired"_s);
}

// Whoever was let in to the last session and comes before the next one is called admitted, and has
// to wait later.
TEST_F(WaitingRoom, AsksAgainUntilItIsOnTheList) {
  const auto request = u"/meetings/m1/waiting-room/request"_s;
  channel.version = u"1.0"_s;  // silence is no cut
  const auto asked = [&] {
    clock->advance(5s);
    deliverEvents();
    return service->count(request);
  };
  for (const int status : {503, 200}) {
    answer(readiness, {{"readiness", "NOT_STARTED"}});
    answer(u"waiting-room/request"_s, {{"status", "ADMITTED"}}, status);
    await(door->requestJoin(u"m1"_s));
    const int before = asked();
    EXPECT_EQ(asked(), before) << "nobody is there to let him in";
    answer(readiness, {{"readiness", "WAITING"}});
    EXPECT_EQ(asked(), before + 1);
    answer(u"waiting-room/request"_s, Json::object());
    for (int look = 0; look < 3; ++look) EXPECT_EQ(asked(), before + 2);
    answer(readiness, {{"readiness", "NOT_STARTED"}});
    EXPECT_EQ(asked(), before + 2);
    answer(readiness, {{"readiness", "WAITING"}});
    EXPECT_EQ(asked(), before + 3) << "the list may have ended with its session";
  }
}

// A host ends one session, with its list, and begins the next one between two looks.
TEST_F(WaitingRoom, AsksAnewInEachSession) {
  const auto request = u"/meetings/m1/waiting-room/request"_s;
  channel.version = u"1.0"_s;  // silence is no cut
  answer(readiness, {{"readiness", "WAITING"}});
  int hour = 0;
  const auto begin = [&] {
    answer(u"m1"_s,
           {{"id", 1},
            {"meetingUuid", "m1"},
            {"title", "Office hours"},
            {"hostUserId", 1},
            {"hostUsername", "ana"},
            {"meetingStatus", "STARTED"},
            {"actualStartTime", u"2026-03-01T%1:00:00"_s.arg(++hour, 2, 10, QChar(u'0'))}});
  };
  const auto askedIn = [&](int looks) {
    const int before = service->count(request);
    for (; looks > 0; --looks) {
      clock->advance(5s);
      deliverEvents();
    }
    return service->count(request) - before;
  };
  for (int looks = 0; looks < 6; ++looks) {
    begin();
    const int asked = service->count(request);
    await(door->requestJoin(u"m1"_s));
    askedIn(looks);
    EXPECT_EQ(service->count(request) - asked, looks ? 2 : 1)
        << "at first he may have counted as inside";
    begin();
    EXPECT_EQ(askedIn(5), 1) << "after " << looks << " looks";
    const int read = service->count(u"/meetings/public/m1"_s);
    EXPECT_EQ(askedIn(12), 0) << "he would go to the end of the list";
    EXPECT_EQ(service->count(u"/meetings/public/m1"_s), read + 4);
  }
}

// The service may have been started anew, and knows nobody who waits.
TEST_F(WaitingRoom, AsksOnceMoreAfterTheLineWasCut) {
  const auto request = u"/meetings/m1/waiting-room/request"_s;
  channel.version = u"1.0"_s;  // silence is no cut
  answer(readiness, {{"readiness", "WAITING"}});
  await(door->requestJoin(u"m1"_s));
  const auto line = [&] { return container.read(webSocketNotifierProvider).isConnected(); };
  const auto pass = [&](int looks) {
    for (; looks > 0; --looks) {
      clock->advance(5s);
      deliverEvents();
    }
  };
  ASSERT_TRUE(waitUntil(line));
  pass(2);
  EXPECT_EQ(service->count(request), 2) << "at first he may have counted as inside";
  channel.hangUp();
  ASSERT_TRUE(waitUntil([&] { return !line(); }));
  answer(readiness, {{"message", "down"}}, 503);
  pass(2);
  EXPECT_EQ(service->count(request), 2);
  answer(readiness, {{"readiness", "WAITING"}});
  answer(u"waiting-room/request"_s, {{"message", "down"}}, 503);
  pass(1);
  EXPECT_EQ(service->count(request), 3) << "before a host can have refused him";
  answer(u"waiting-room/request"_s, Json::object());
  pass(3);
  EXPECT_EQ(service->count(request), 4);
}

TEST_F(WaitingRoom, LooksAtOnceWhenAHostHasDecided) {
  const auto look = u"/meetings/m1/livekit/join-readiness"_s;
  container.set(preMeetingPreferencesProvider, {.cameraEnabled = true, .micEnabled = true});
  answer(readiness, {{"readiness", "WAITING"}});
  await(door->requestJoin(u"m1"_s));
  publish(queue(), {{"eventType", "SOMETHING_ELSE"}});
  publish(queue(), {{"eventType", "PARTICIPANT_DENIED"}, {"meetingUuid", "m2"}});
  ASSERT_TRUE(waitUntil([&] { return service->count(look) == 2; }));
  deliverEvents();
  EXPECT_TRUE(waiting().isWaiting()) << "it was the host of another meeting";
  publish(queue(), {{"eventType", "PARTICIPANT_DENIED"}});
  EXPECT_TRUE(waitUntil([&] { return waiting().isDenied(); })) << "the service may forget it";
  answer(readiness, {{"readiness", "READY"}});
  publish(queue(), {{"eventType", "PARTICIPANT_ADMITTED"}});
  EXPECT_TRUE(waitUntil([&] { return waiting().isAdmitted(); })) << "the host thought better of it";
  const auto wishes = container.read(preMeetingPreferencesProvider);
  EXPECT_FALSE(wishes.cameraEnabled || wishes.micEnabled) << "he may have gone by then";
}

// He may have gone by then, and his camera would run.
TEST_F(WaitingRoom, WhoReadsThatHeCannotComeInIsNotLetInLater) {
  for (const auto& refusal : {u"ENDED"_s, u"SIGN_IN_REQUIRED"_s}) {
    answer(readiness, {{"readiness", "WAITING"}});
    await(door->requestJoin(u"m1"_s));
    ASSERT_TRUE(waitUntil([&] { return channel.subscriptions().contains(queue()); }));
    const int before = left();
    service->gate.emplace();
    const auto asked = service->calls.size();
    publish(queue(), {{"eventType", "PARTICIPANT_ADMITTED"}});
    ASSERT_TRUE(waitUntil([&] { return service->calls.size() > asked; }));
    const auto late = *std::exchange(service->gate, std::nullopt);
    answer(readiness, {{"readiness", refusal}});
    clock->advance(5s);
    ASSERT_TRUE(waitUntil([&] { return waiting().isDenied(); }));
    EXPECT_TRUE(waitUntil([&] { return left() > before; })) << "no host finds him on the list";
    EXPECT_TRUE(waitUntil([&] { return !channel.subscriptions().contains(queue()); }));
    answer(readiness, {{"readiness", "READY"}});
    late.complete();
    deliverEvents();
    EXPECT_TRUE(waiting().isDenied());
  }
}

// While its media room is being made, a meeting is ready and lets nobody in.
TEST_F(WaitingRoom, WhomTheRoomTurnsBackWaitsLongerEachTime) {
  answer(readiness, {{"readiness", "READY"}});
  for (const auto& [turnedBack, looks] : {std::pair(0, 0), std::pair(1, 1), std::pair(3, 4)}) {
    container.set(joinValuesProvider(u"m1"_s), {.turnedBack = turnedBack});
    await(door->requestJoin(u"m1"_s));
    for (int look = 0; look < looks; ++look) {
      EXPECT_TRUE(waiting().isWaiting());
      EXPECT_TRUE(waiting().isNotStarted);
      clock->advance(5s);
      deliverEvents();
    }
    EXPECT_TRUE(waiting().isAdmitted());
  }
}

// His computer lets him in by itself.
TEST_F(WaitingRoom, WhoSleepsMeanwhileIsNotOnTheAirWhenHeIsLetIn) {
  for (const bool sleeps : {false, true}) {
    container.set(preMeetingPreferencesProvider, {.cameraEnabled = true, .micEnabled = true});
    answer(readiness, {{"readiness", "WAITING"}});
    await(door->requestJoin(u"m1"_s));
    sleeps ? clock->sleep(10min) : clock->advance(10min);
    answer(readiness, {{"readiness", "READY"}});
    clock->advance(5s);
    ASSERT_TRUE(waitUntil([&] { return waiting().isAdmitted(); }));
    const auto wishes = container.read(preMeetingPreferencesProvider);
    EXPECT_EQ(wishes.cameraEnabled || wishes.micEnabled, !sleeps);
    EXPECT_EQ(wishes.fellSilent, sleeps) << "he will read it";
  }
}

TEST_F(WaitingRoom, LetsNobodyInWhoHasLeft) {
  answer(readiness, {{"readiness", "WAITING"}});
  await(door->requestJoin(u"m1"_s));
  answer(readiness, {{"readiness", "READY"}});
  service->gate.emplace();
  const auto asked = service->calls.size();
  clock->advance(5s);
  ASSERT_TRUE(waitUntil([&] { return service->calls.size() > asked; }));
  const auto late = *std::exchange(service->gate, std::nullopt);
  leave();
  EXPECT_TRUE(waitUntil([&] { return left() == 1; }));
  late.complete();
  deliverEvents();
  EXPECT_FALSE(waiting().isAdmitted());
}

// Whatever led elsewhere: a button, a call, a link, or the closed window.
TEST_F(WaitingRoom, WhoeverGoesElsewhereLeavesTheQueueUnlessHeIsLetIn) {
  answer(readiness, {{"readiness", "WAITING"}});
  service->gate.emplace();
  door->requestJoin(u"m1"_s).detach();
  ASSERT_EQ(service->calls.size(), 1);
  leave();
  deliverEvents();
  EXPECT_EQ(left(), 0) << "the service would put him back on the list";
  std::exchange(service->gate, std::nullopt)->complete();
  EXPECT_TRUE(waitUntil([&] { return left() == 1; }));

  enter();
  await(door->requestJoin(u"m1"_s));
  await(door->requestJoin(u"m2"_s));
  EXPECT_EQ(left(), 2);
  answer(readiness, {{"readiness", "READY"}});
  clock->advance(5s);
  ASSERT_TRUE(waitUntil([&] { return waiting().isAdmitted(); }));
  leave();
  deliverEvents();
  EXPECT_EQ(left(), 2);
  EXPECT_EQ(service->count(u"/meetings/m2/waiting-room/leave"_s), 0);
}

// --- Behind the door ---

class WaitingList : public Door {
 protected:
  static Json people(const QStringList& names) {
    Json list = Json::array();
    for (const auto& name : names)
      list.push_back({{"participantKey", u"g:"_s + name}, {"participantName", name}});
    return {{"eventType", "WAITING_LIST_UPDATED"}, {"waitingParticipants", list}};
  }
  QStringList names() const {
    QStringList all;
    for (const auto& one : container.read(waitingRoomParticipantsNotifierProvider).participants)
      all += one.participantName;
    return all;
  }
  void SetUp() override {
    container.set(ownPlaceProvider, {.isEntered = true, .isHost = true});
    answer(u"waiting-room"_s, people({u"Ann"_s, u"Ben"_s, u"Cy"_s}));
    await(list->start(u"m1"_s));
    ASSERT_EQ(names().size(), 3);
  }

  kit::Subscription panel = container.keep(waitingRoomParticipantsNotifierProvider);
  std::shared_ptr<WaitingRoomParticipantsNotifier> list =
      container.holder(waitingRoomParticipantsNotifierProvider);
};

TEST_F(WaitingList, ShowsTheNewerOfTwoAnswers) {
  const auto path = u"waiting-room"_s;
  const auto ask = [&](const QStringList& there) {
    const auto closed = service->gate.emplace();
    service->gated = path;
    service->answer = [all = people(there)](const core::HttpRequest&) {
      return FakeSender::json(200, all);
    };
    const auto before = service->calls.size();
    auto load = list->load();
    EXPECT_TRUE(waitUntil([&] { return service->calls.size() > before; }));
    return std::pair(std::move(load), closed);
  };
  auto [older, first] = ask({u"Ann"_s});
  auto [newer, second] = ask({u"Ann"_s, u"Dan"_s});
  first.complete();
  await(std::move(older));
  second.complete();
  await(std::move(newer));
  EXPECT_EQ(names(), (QStringList{u"Ann"_s, u"Dan"_s}));
}

struct Decision {
  const char* name;
  QString path;
  kit::Task<> (WaitingRoomParticipantsNotifier::*make)(QString);
};

class HostsDecision : public WaitingList, public testing::WithParamInterface<Decision> {
 protected:
  kit::Task<> decide() { return ((*list).*GetParam().make)(u"g:Ben"_s); }
};

TEST_P(HostsDecision, ShowsAtOnceAndIsTakenBackWhenItFails) {
  await(decide());
  EXPECT_EQ(names(), (QStringList{u"Ann"_s, u"Cy"_s}));

  await(list->load());
  answer(GetParam().path, {{"message", "no"}}, 500);
  service->gate.emplace();
  auto decision = decide();
  EXPECT_EQ(names(), (QStringList{u"Ann"_s, u"Cy"_s}));
  std::exchange(service->gate, std::nullopt)->complete();
  EXPECT_THROW(await(std::move(decision)), std::exception);
  EXPECT_EQ(names(), (QStringList{u"Ann"_s, u"Ben"_s, u"Cy"_s}));
}

TEST_P(HostsDecision, ThatFailsLeavesANewerListAlone) {
  answer(GetParam().path, {{"message", "no"}}, 500);
  const bool admits = GetParam().path.endsWith(u"/admit"_s);
  for (const bool isKnown : {true, false}) {
    service->gate.emplace();
    auto decision = decide();
    ASSERT_TRUE(waitUntil([&] { return service->calls.back().path.endsWith(GetParam().path); }));
    const auto late = *std::exchange(service->gate, std::nullopt);
    const auto before =
        std::exchange(answers[u"waiting-room"_s], FakeSender::json(200, people({u"Ann"_s})));
    if (isKnown) await(list->load());
    late.complete();
    if (admits)
      EXPECT_NO_THROW(await(std::move(decision))) << "another host has let the person in";
    else
      EXPECT_THROW(await(std::move(decision)), std::exception);
    EXPECT_EQ(names(), QStringList{u"Ann"_s});
    answers[u"waiting-room"_s] = before;
    await(list->load());
  }
}

// Which comes because somebody else has, before the service has heard of the decision.
TEST_P(HostsDecision, OutweighsAnOlderList) {
  const auto all = names();
  service->gated = GetParam().path;
  for (const int status : {500, 200}) {
    answer(GetParam().path, Json::object(), status);
    const auto answered = service->gate.emplace();
    auto decision = decide();
    await(list->load());
    EXPECT_EQ(names(), (QStringList{u"Ann"_s, u"Cy"_s}));
    answered.complete();
    if (status == 200)
      await(std::move(decision));
    else
      EXPECT_THROW(await(std::move(decision)), std::exception);
    EXPECT_TRUE(waitUntil([&] { return names() == all; })) << "he waits still, or again";
  }
}

TEST_P(HostsDecision, OutweighsAListThatWasAskedForBefore) {
  const auto all = names();
  const auto answered = service->gate.emplace();
  auto load = list->load();
  service->gate.reset();
  await(decide());
  answered.complete();
  await(std::move(load));
  EXPECT_EQ(names(), (QStringList{u"Ann"_s, u"Cy"_s}));
  await(list->load());
  EXPECT_EQ(names(), all) << "he has asked again";
}

INSTANTIATE_TEST_SUITE_P(To, HostsDecision,
                         testing::Values(Decision{"Admit", u"waiting-room/admit"_s,
                                                  &WaitingRoomParticipantsNotifier::admit},
                                         Decision{"Deny", u"waiting-room/deny"_s,
                                                  &WaitingRoomParticipantsNotifier::deny}),
                         [](const auto& info) { return info.param.name; });

TEST_F(WaitingList, FollowsTheHostsTopic) {
  container.holder(webSocketNotifierProvider)->connect({.meetingId = u"m1"_s}).detach();
  const auto topic = services::WsDestinations::meetingHosts(u"m1"_s);
  const auto path = u"/meetings/m1/waiting-room"_s;
  publish(topic, people({u"Dee"_s}));
  EXPECT_TRUE(waitUntil([&] { return names() == QStringList{u"Dee"_s}; }));
  EXPECT_EQ(service->count(path), 2) << "at the start and with the connection";
  publish(topic, {{"eventType", "PARTICIPANT_WAITING"}});
  EXPECT_TRUE(waitUntil([&] { return names().size() == 3; }));
  EXPECT_EQ(service->count(path), 3);
  answer(u"waiting-room"_s, people({u"Eve"_s}));
  clock->advance(2s);
  EXPECT_TRUE(waitUntil([&] { return names() == QStringList{u"Eve"_s}; })) << "told too early";
  await(list->start(u"m1"_s));
  EXPECT_EQ(channel.subscriptions(), QStringList{topic});
}

}  // namespace
