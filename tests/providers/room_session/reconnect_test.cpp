#include "providers/realtime/websocket_provider.h"
#include "providers/room_session/meeting.h"

using namespace room_test;
using namespace providers;
using Phase = RoomReconnectPhase;

namespace {

class LostMeeting : public Meeting {
 protected:
  void SetUp() override {
    join();
    client->room->end(media::DisconnectReason::unknown);
    deliverEvents();
    client->calls().clear();
    service->calls.clear();
  }
  RoomReconnectStatus status() const { return container.read(roomReconnectControllerProvider); }
  int attempts() const { return tokensFor(u"m1"_s); }

  std::shared_ptr<RoomReconnectController> controller =
      container.holder(roomReconnectControllerProvider);
};

TEST_F(LostMeeting, IsJoinedAgainWithItsChannel) {
  controller->start(u"m1"_s);
  EXPECT_EQ(status(), (RoomReconnectStatus{Phase::reconnecting, 60s, 0}));
  pass(0s);
  EXPECT_TRUE(state().isConnected());
  EXPECT_EQ(status(), RoomReconnectStatus{});
  EXPECT_FALSE(container.read(webSocketNotifierProvider).isDisconnected());
}

TEST_F(LostMeeting, WaitsForTheServiceAndGivesUpAfterAMinute) {
  reachability->reachable = false;
  controller->start(u"m1"_s);
  pass(0s);
  EXPECT_EQ(status().phase, Phase::waitingForNetwork);
  wait(59s);
  EXPECT_EQ(status(), (RoomReconnectStatus{Phase::waitingForNetwork, 1s, 0}));
  controller->start(u"m1"_s);
  pass(1s);
  EXPECT_EQ(status(), RoomReconnectStatus{Phase::exhausted});
  EXPECT_EQ(attempts(), 0);
  controller->restart(u"m1"_s);
  EXPECT_EQ(status().remaining, 60s);
}

TEST_F(LostMeeting, IsTriedSoonerWhenTheNetworkIsBack) {
  reachability->reachable = false;
  controller->start(u"m1"_s);
  pass(0s);
  network->become(services::ConnectionKind::none);
  pass(1s);
  reachability->reachable = true;
  network->become(services::ConnectionKind::wireless);
  pass(999ms);
  EXPECT_EQ(attempts(), 0) << "two seconds lie between attempts";
  pass(1ms);
  EXPECT_TRUE(state().isConnected());
}

struct Answer {
  const char* name;
  Json body;
  int status;
  int attemptsInAMinute;
};

class RefusedReturn : public LostMeeting, public testing::WithParamInterface<Answer> {};

TEST_P(RefusedReturn, IsTriedAgainOnlyWhereThatCanHelp) {
  refusal = FakeSender::json(GetParam().status, GetParam().body);
  controller->start(u"m1"_s);
  for (int i = 0; i <= 600; ++i) pass(i ? 100ms : 0ms);
  if (GetParam().attemptsInAMinute) {
    EXPECT_EQ(attempts(), GetParam().attemptsInAMinute);
    EXPECT_EQ(status().phase, Phase::idle);
  } else {  // backing off, with a random part
    EXPECT_GE(attempts(), 8);
    EXPECT_LE(attempts(), 10);
    EXPECT_EQ(status().phase, Phase::exhausted);
  }
}

INSTANTIATE_TEST_SUITE_P(
    By, RefusedReturn,
    testing::Values(Answer{"APasscode", {{"message", "Wrong meeting password"}}, 403, 1},
                    Answer{"TheWaitingRoom", {{"waitingRoom", true}}, 403, 1},
                    Answer{"AnotherDevice", {{"message", "already_joined"}}, 409, 1},
                    Answer{"TheLostSession", {{"message", "duplicate_meeting_session"}}, 403, 3},
                    Answer{"TheEnd", {{"message", "Meeting is not currently active"}}, 409, 1},
                    Answer{"ATiredService", {}, 503, 0}),
    [](const auto& info) { return info.param.name; });

TEST_F(LostMeeting, HasNeverTwoAttemptsAtOnce) {
  const auto slow = client->holdNext(u"connect"_s);
  controller->start(u"m1"_s);
  wait(30s);
  EXPECT_EQ(attempts(), 1);
  EXPECT_EQ(status().attempt, 1);
  slow.complete();
  pass(0s);
  EXPECT_TRUE(state().isConnected());
  EXPECT_EQ(status(), RoomReconnectStatus{});
}

}  // namespace
