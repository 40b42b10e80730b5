// Ringing and being rung, against the stand-in service.
#include "core/constants/api_endpoints.h"
#include "core/network/api_client.h"
#include "core/utils/server_time.h"
#include "data/repositories/meeting_repository.h"
#include "fake_service/open_channel.h"
#include "meeting.h"
#include "providers/account/account_service.h"
#include "providers/account/websocket_keep_alive.h"
#include "providers/app/app_router.h"
#include "providers/app/ring_provider.h"
#include "providers/choices/switches.h"
#include "providers/joining/room_guards.h"
#include "providers/realtime/websocket_provider.h"
#include "providers/rights/own_place.h"
#include "providers/room_session/hand_raise.h"
#include "providers/room_session/host_ring_provider.h"
#include "services/realtime/ws_destinations.h"
#include "testing/standin.h"

using namespace providers;
using namespace signals_test;

namespace {

struct Person {
  explicit Person(const QString& name) {
    container.read(appRouterProvider);  // follows the account, and opens the channel with it
    rings = container.holder(ringProvider);
    await(container.holder(authNotifierProvider)->login(name + u"@example.com"_s, u"palvora1"_s));
    EXPECT_TRUE(waitUntil([&] { return container.read(webSocketNotifierProvider).isConnected(); }));
  }
  QString canonicalId() const { return u"u:"_s + container.read(authNotifierProvider).user()->id; }
  bool isRung() const {
    return waitUntil([&] { return rings->state().has_value(); });
  }
  bool isQuiet() const {
    return waitUntil([&] { return !rings->state(); });
  }

  std::shared_ptr<QStringList> sounds = std::make_shared<QStringList>();
  kit::Container container{
      {soundsInto(sounds),
       kit::overrideWith(services::storageServiceProvider,
                         [](kit::Ref) { return services::StorageService::inMemory(); }),
       kit::overrideWith(services::mediaClientProvider,
                         [](kit::Ref) -> std::shared_ptr<media::MediaClient> {
                           return std::make_shared<media::FakeMediaClient>();
                         })}};
  std::shared_ptr<RingNotifier> rings;
};

class Rings : public testing::Test {
 protected:
  Rings() {
    const auto meetings =
        await(host.container.read(data::meetingRepositoryProvider)->getMeetings());
    for (const auto& one : meetings)
      if (one.title == u"Product sync") meeting = one.meetingUuid;
  }
  void ring() { service.post(u"/meetings/"_s + meeting + u"/ring"_s, {{"user", "demo"}}); }

  testing_kit::Standin service;
  Person host{u"admin"_s};
  Person guest{u"demo"_s};
  QString meeting;
};

TEST_F(Rings, TheHostSeesWhatBecomesOfARing) {
  host.container.set(ownPlaceProvider, {.isEntered = true, .isHost = true});
  const auto provider = ringHostProvider(meeting);
  const auto panel = host.container.keep(provider);
  const auto ringing = host.container.holder(provider);
  const QString id = guest.canonicalId();
  const auto listed = [&](const QString& reason) {
    return waitUntil([&] {
      return std::ranges::any_of(ringing->state().candidates, [&](const RingCandidate& one) {
        return one.canonicalId == id && one.reason == reason;
      });
    });
  };
  ASSERT_TRUE(listed(u"RINGABLE"_s));

  auto call = ringing->ring(id);
  EXPECT_EQ(ringing->state().states.value(id), u"RINGING"_s);
  await(std::move(call));
  ASSERT_TRUE(guest.isRung());
  EXPECT_TRUE(waitUntil([&] { return guest.sounds->contains(u"ringtone.wav"_s); }));
  service.post(u"/copy"_s, {{"lateMs", 500}});
  await(ringing->refresh());
  ASSERT_TRUE(listed(u"RINGING"_s));
  await(guest.rings->decline(guest.rings->state()->ringId));
  EXPECT_FALSE(guest.rings->state());
  EXPECT_TRUE(waitUntil([&] { return ringing->state().states.value(id) == u"DECLINED"; }));
  EXPECT_TRUE(listed(u"RINGABLE"_s)) << "it is told before it can be read";

  await(ringing->ring(u"u:nobody"_s));  // refused
  EXPECT_FALSE(ringing->state().states.contains(u"u:nobody"_s));

  guest.container.holder(roomReentryGuardProvider)->markLeft(meeting);
  await(ringing->ringAll());
  ASSERT_TRUE(guest.isRung());
  EXPECT_TRUE(await(guest.rings->accept(guest.rings->state()->ringId)));
  EXPECT_EQ(guest.container.read(appRouterProvider)->location(),
            u"/room/"_s + meeting + u"/preview"_s);
  EXPECT_TRUE(waitUntil([&] { return ringing->state().states.value(id) == u"ACCEPTED"; }));
}

TEST_F(Rings, OnlyARefusalKeepsSomebodyFromTheMeeting) {
  const struct {
    Json fault;
    bool isLedOn;
  } cases[] = {{{{"cut", true}}, true}, {{{"status", 409}}, false}, {{{"delayMs", 60'000}}, true}};
  for (const auto& [fault, isLedOn] : cases) {
    ring();
    ASSERT_TRUE(guest.isRung());
    const QString path = core::ApiEndpoints::acceptRing(guest.rings->state()->ringId);
    Json wanted{{"path", path.toStdString()}};
    wanted.update(fault);
    service.post(u"/faults"_s, wanted);
    EXPECT_EQ(await(guest.rings->accept(guest.rings->state()->ringId)), isLedOn);
    EXPECT_EQ(guest.container.read(appRouterProvider)->location() ==
                  u"/room/"_s + meeting + u"/preview"_s,
              isLedOn);
    guest.container.read(appRouterProvider)->go(u"/home"_s);
  }
}

TEST_F(Rings, OfTwoAnsweredCallsTheLaterOneLeadsOn) {
  const auto router = guest.container.read(appRouterProvider);
  for (const int slowAnswers : {1, 2}) {
    router->go(u"/home"_s);
    QStringList places;
    const QObject watch;
    QObject::connect(router.get(), &router::Router::changed, &watch,
                     [&] { places += router->location(); });
    service.post(u"/faults"_s,
                 {{"path", "/meetings/rings/*"}, {"delayMs", 60'000}, {"times", slowAnswers}});
    service.post(u"/push"_s,
                 {{"destination", "/user/queue/ring"},
                  {"body", {{"event", "RING_START"}, {"ringId", "r1"}, {"publicJoinId", "j1"}}}});
    ASSERT_TRUE(guest.isRung());
    auto first = guest.rings->accept(u"r1"_s);
    ring();
    ASSERT_TRUE(guest.isRung());
    await(guest.rings->accept(guest.rings->state()->ringId));
    await(std::move(first));
    EXPECT_EQ(places, QStringList{u"/room/"_s + meeting + u"/preview"_s});
  }
}

TEST_F(Rings, ACallThatIsRefusedTakesNobodyFromTheOneBeforeIt) {
  const auto answer = [&](const QString& ringId, const Json& fault) {
    Json wanted{{"path", core::ApiEndpoints::acceptRing(ringId).toStdString()}};
    wanted.update(fault);
    service.post(u"/faults"_s, wanted);
    EXPECT_TRUE(guest.isRung());
    return guest.rings->accept(ringId);
  };
  ring();
  ASSERT_TRUE(guest.isRung());
  auto first = answer(guest.rings->state()->ringId, {{"delayMs", 60'000}});
  service.post(u"/push"_s,
               {{"destination", "/user/queue/ring"},
                {"body", {{"event", "RING_START"}, {"ringId", "r1"}, {"publicJoinId", "j1"}}}});
  EXPECT_FALSE(await(answer(u"r1"_s, {{"status", 409}})));
  EXPECT_TRUE(await(std::move(first)));
  EXPECT_EQ(guest.container.read(appRouterProvider)->location(),
            u"/room/"_s + meeting + u"/preview"_s);
}

TEST_F(Rings, RingsEndWithTheMeetingTheLineOrTheUser) {
  const auto refusals = [&] {
    return kit::toJsonText(service.get(u"/requests"_s)).count(u"/decline"_s);
  };
  guest.container.set(roomKeepsChannelProvider, true);
  ring();
  EXPECT_TRUE(waitUntil([&] { return refusals() > 0; }));
  EXPECT_FALSE(guest.rings->state());
  guest.container.set(roomKeepsChannelProvider, false);

  service.post(u"/push"_s,
               {{"destination", "/user/queue/ring"},
                {"body", {{"event", "RING_START"}, {"ringId", "r1"}, {"publicJoinId", "j1"}}}});
  ASSERT_TRUE(guest.isRung());
  guest.container.set(roomKeepsChannelProvider, true);  // he was let in
  EXPECT_FALSE(guest.rings->state());
  guest.container.set(roomKeepsChannelProvider, false);

  // After a lost line rings are heard again.
  service.post(u"/channel"_s, {{"drop", true}});
  ASSERT_TRUE(
      waitUntil([&] { return !guest.container.read(webSocketNotifierProvider).isConnected(); }));
  ASSERT_TRUE(
      waitUntil([&] { return guest.container.read(webSocketNotifierProvider).isConnected(); }));
  ring();
  ASSERT_TRUE(guest.isRung());
  await(guest.rings->revalidate());
  EXPECT_TRUE(guest.rings->state());
  EXPECT_EQ(refusals(), 1) << "only who is in a meeting refuses";
  await(guest.container.holder(authNotifierProvider)->logout());
  EXPECT_TRUE(guest.isQuiet());
  EXPECT_EQ(guest.sounds->back(), u"stop"_s);
}

// The call goes on ringing on his other devices.
TEST_F(Rings, WhoWantsNoNotificationsHearsOfNoCall) {
  const auto switches = guest.container.holder(notificationSettingsProvider);
  switches->set(&NotificationSettings::enabled, false);
  const testing_kit::LogLines log;
  ring();
  EXPECT_TRUE(waitUntil([&] { return log.contain(u"notifications are off"_s); }));
  EXPECT_FALSE(guest.rings->state());
}

// This device's clock is two hours fast.
TEST_F(Rings, ACallLastsByTheClockOfTheService) {
  const kit::SystemClock clock;
  const auto serviceNow = clock.now() - 2h;
  core::updateServerClockOffset(serviceNow.millis(), clock);
  service.post(u"/push"_s, {{"destination", "/user/queue/ring"},
                            {"body",
                             {{"event", "RING_START"},
                              {"ringId", "r1"},
                              {"publicJoinId", "j1"},
                              {"expiresAt", (serviceNow + 45s).millis()}}}});
  EXPECT_TRUE(guest.isRung());
  testing_kit::rest();
  EXPECT_TRUE(guest.rings->state());
  core::updateServerClockOffset(clock.now().millis(), clock);
}

TEST_F(Rings, WhatBecameOfThemDuringAGapIsLearned) {
  host.container.set(ownPlaceProvider, {.isEntered = true, .isHost = true});
  const auto provider = ringHostProvider(meeting);
  const auto panel = host.container.keep(provider);
  const auto ringing = host.container.holder(provider);
  const QString id = guest.canonicalId();
  await(ringing->ring(id));
  ASSERT_TRUE(guest.isRung());
  service.post(u"/channel"_s, {{"silent", true}});
  // On another device.
  const QString ringId = guest.rings->state()->ringId;
  await(guest.container.read(core::apiClientProvider)
            ->post(core::ApiEndpoints::declineRing(ringId), Json{{"busy", false}}));
  EXPECT_TRUE(guest.rings->state());
  EXPECT_EQ(ringing->state().states.value(id), u"RINGING"_s);
  service.post(u"/channel"_s, {{"drop", true}});
  EXPECT_TRUE(guest.isQuiet());
  EXPECT_TRUE(waitUntil([&] { return !ringing->state().states.contains(id); }));
}

TEST_F(Rings, AHandIsRaisedOnceTheServiceKnows) {
  const auto channel = host.container.holder(webSocketNotifierProvider);
  QStringList told;
  const auto topic =
      channel->subscribe(services::WsDestinations::meetingParticipants(meeting),
                         [&](const services::StompFrame& frame) { told += frame.body; });
  EXPECT_TRUE(toggleHand(host.container, meeting));
  EXPECT_FALSE(host.container.read(localHandRaisedProvider));
  ASSERT_TRUE(waitUntil([&] { return !told.isEmpty(); }));
  EXPECT_TRUE(told.back().contains(u"HAND_RAISED"_s));
}

class RingsOfOneService : public account_test::Account {
 protected:
  RingsOfOneService() : Account({soundsInto(std::make_shared<QStringList>())}) {}
  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (call.path != core::ApiEndpoints::ringById(u"r1"_s)) return Account::answerTo(call);
    return FakeSender::json(200, {{"ringing", isCalling}});
  }
  bool isCalling = true;
};

TEST_F(RingsOfOneService, WhoeverCallsAgainUnderTheSameIdIsHeard) {
  start();
  signIn(u"ana"_s);
  const auto rings = container.holder(ringProvider);
  fake_service::StompServer server;
  fake_service::openChannel(container, server);
  const QString queue = u"/user/queue/ring"_s;
  ASSERT_TRUE(waitUntil([&] { return server.subscriptions().contains(queue); }));
  const auto call = [&] {
    server.publish(queue, uR"({"event": "RING_START", "ringId": "r1", "publicJoinId": "j1"})"_s);
  };
  for (int i = 0; i < 2; ++i) {
    call();
    ASSERT_TRUE(waitUntil([&] { return rings->state().has_value(); }));
    await(rings->decline(u"r1"_s));
    clock->advance(10s);
  }

  // Whoever gives up while the service is being asked calls no longer.
  service->gated = core::ApiEndpoints::ringById(u"r1"_s);
  const auto answer = service->gate.emplace();
  call();
  ASSERT_TRUE(waitUntil([&] { return service->calls.back().path == service->gated; }));
  testing_kit::LogLines log;
  server.publish(queue, uR"({"event": "RING_CANCEL", "ringId": "r1"})"_s);
  server.publish(queue, u"{"_s);
  ASSERT_TRUE(waitUntil([&] { return log.contain(u"[ring] unreadable frame"_s); }));
  service->gate.reset();
  answer.complete();
  testing_kit::deliverEvents();
  EXPECT_FALSE(rings->state());

  isCalling = false;
  const auto asked = service->calls.size();
  call();  // the service only repeats it
  ASSERT_TRUE(waitUntil([&] { return service->calls.size() > asked; }));
  testing_kit::deliverEvents();
  EXPECT_FALSE(rings->state());
}

TEST(IncomingRing, IsReadOnlyWhenItLeadsSomewhere) {
  const auto now = kit::ManualClock().now();
  const auto parse = [&](const char* text) {
    return IncomingRing::tryParse(*kit::parseJson(QByteArray(text)), now);
  };
  EXPECT_FALSE(parse(R"({"ringId": "r"})"));
  EXPECT_FALSE(parse(R"({"ringId": "", "publicJoinId": "j"})"));
  EXPECT_FALSE(parse(R"({"ringId": "r", "publicJoinId": "j", "callerName": 7})"));
  const auto ring = parse(R"({"ringId": "r", "publicJoinId": "j", "kind": "AUTO_START"})");
  ASSERT_TRUE(ring);
  EXPECT_TRUE(ring->isAutomatic());
  EXPECT_EQ(ring->expiresAt, now + 45s);
}

}  // namespace
