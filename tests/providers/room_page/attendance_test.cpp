// Who is in the meeting with this device, and what still reaches this device when he is not.
#include "providers/room_session/attendance.h"
#include "l10n/localization.h"
#include "providers/chat/chat_notifier.h"
#include "providers/room_session/hand_raise.h"
#include "providers/room_session/waiting_list.h"
#include "room_page_test.h"

using namespace room_page_test;
using enum data::WsEventType;

namespace {

class Attendance : public Page {
 protected:
  void lose(media::DisconnectReason reason = media::DisconnectReason::signalClose) {
    client->room->end(reason);
    settle();
  }
  void goOnElsewhere() { lose(media::DisconnectReason::duplicateIdentity); }
  // The service lets him stay after an outage, but not with the rights that he had.
  void joinWithOtherRights() {
    token["accessToken"] = room_test::tokenFor({{"video", {{"canPublishSources", {"camera"}}}}});
    const int joined = called(u"connect"_s);
    client->room->joinAnew();
    settle();
    ASSERT_EQ(called(u"connect"_s), joined + 1);
  }
  // Somebody waits to be let in, and the roster names the user so.
  void letAnnWait(const char* role) {
    service->answer = [role, others = service->answer](const core::HttpRequest& call) {
      const Json ann{{"participantKey", "g:ann"}, {"participantName", "Ann"}};
      const Json me{{"identity", "me"}, {"role", role}};
      return call.path.endsWith(u"/waiting-room")
                 ? FakeSender::json(200, {{"waitingParticipants", Json::array({ann})}})
             : call.path.endsWith(u"/livekit/participants")
                 ? FakeSender::json(200, {{"roster", Json::array({me})}})
                 : others(call);
    };
  }
  bool hearsOfAnn() {
    settle();
    return container.read(waitingRoomParticipantsNotifierProvider).participants.size() == 1;
  }
};

TEST_F(Attendance, LastsWhileSomebodyIsBroughtBackAndNoLonger) {
  struct Case {
    const char* what;
    std::function<void()> happens;
    QList<bool> changes;
  };
  const auto beGivenUp = [&] {
    refuse(503, Json::object());
    lose();
    wait(70s);
    refusal.reset();
  };
  const Case cases[] = {
      {"a tunnel",
       [&] {
         refuse(503, Json::object());
         lose();
         wait(30s);
         refusal.reset();
         wait(10s);
       },
       {}},
      {"other rights", [&] { joinWithOtherRights(); }, {}},
      {"given up", beGivenUp, {false}},
      {"back by hand",
       [&] {
         beGivenUp();
         await(page->flow.rejoin());
       },
       {false, true}},
      {"another device", [&] { goOnElsewhere(); }, {false}},
      {"another device while he is brought back",
       [&] {
         refuse(409, {{"message", "already_joined"}, {"deviceLabel", "web"}});
         lose();
         wait(1s);
       },
       {false}},
      {"removed", [&] { lose(media::DisconnectReason::participantRemoved); }, {false}},
      {"ended", [&] { lose(media::DisconnectReason::roomDeleted); }, {false}},
      {"left", [&] { page.reset(); }, {false}},
  };
  for (const auto& [what, happens, changes] : cases) {
    SCOPED_TRACE(what);
    enter();
    ASSERT_TRUE(container.read(attendingProvider));
    QList<bool> heard;
    const auto listening =
        container.subscribe(attendingProvider, [&](const auto*, bool now) { heard += now; });
    happens();
    settle();
    EXPECT_EQ(heard, changes);
    refusal.reset();
    page.reset();
    settle();
  }
}

// Who sits before it now may be anybody.
TEST_F(Attendance, APageWhoseMeetingGoesOnElsewhereTellsNoNewsOfIt) {
  Json said = Json::array();
  service->answer = [&, others = service->answer](const core::HttpRequest& call) {
    return call.path.endsWith(u"/m1/chat") ? FakeSender::json(200, {{"messages", said}})
                                           : others(call);
  };
  const auto write = [&] {
    said.push_back({{"id", said.size() + 1}, {"content", "secret"}, {"senderChatId", "u:2"}});
  };
  write();
  enter();
  // What of it is told: a message, a hand, and that the host has muted all.
  const auto news = [&] {
    pass(2s);
    screen.toasts.clear();
    const int before = Silence::played;
    write();
    container.holder(chatNotifierProvider(u"m1"_s))->reload();
    participantEvent(handLowered, {{"liveKitIdentity", "bo"}});
    participantEvent(handRaised, {{"liveKitIdentity", "bo"}});
    participantEvent(muteAllRequested, Json::object());
    return QList<bool>{screen.toasts.contains(u"Participant: secret"_s), Silence::played > before,
                       screen.toasts.contains(l10n::texts().room_hostMutedAll())};
  };
  const QList<bool> all(3, true), none(3, false);
  EXPECT_EQ(news(), all);
  container.set(pipModeProvider, true);
  EXPECT_EQ(news(), QList<bool>({false, true, true})) << "others may see the small window";
  container.set(pipModeProvider, false);
  goOnElsewhere();
  EXPECT_EQ(news(), none);
  await(page->flow.rejoin());
  EXPECT_EQ(news(), all);

  refuse(503, Json::object());
  lose();
  EXPECT_EQ(news(), all) << "he is being brought back";
  wait(70s);
  EXPECT_EQ(news(), none);
}

TEST_F(Attendance, WhoGoesOnElsewhereLeavesNeitherHisChatOpenNorHisHandUp) {
  const auto view = container.holder(roomViewProvider);
  const auto isLeft = [&] {
    return view->state().isOpen(RoomPanel::chat) && container.read(localHandRaisedProvider);
  };
  enter();
  view->open(RoomPanel::chat);
  participantEvent(handRaised, {{"liveKitIdentity", "me"}});
  refuse(503, Json::object());
  lose();
  wait(70s);
  EXPECT_TRUE(isLeft()) << "he may still sit here";
  refusal.reset();
  await(page->flow.rejoin());
  EXPECT_TRUE(isLeft());
  goOnElsewhere();
  EXPECT_FALSE(view->state().isOpen(RoomPanel::chat));
  EXPECT_FALSE(container.read(localHandRaisedProvider)) << "it would go up again with his return";
  EXPECT_TRUE(container.read(raisedHandsProvider).isEmpty());
}

TEST_F(Attendance, WhatHidesThatSomebodyIsOutClosesOnce) {
  const auto view = container.holder(roomViewProvider);
  view->setWide(false);
  enter();
  for (const bool isFirst : {true, false}) {
    view->open(RoomPanel::chat);
    refuse(503, Json::object());
    lose();
    wait(70s);
    EXPECT_FALSE(view->state().sheet) << isFirst;
    view->open(RoomPanel::chat);
    page->activated();
    settle();
    EXPECT_TRUE(view->state().sheet) << "he copies from it into another program";
    await(page->flow.rejoin());
    EXPECT_TRUE(container.read(attendingProvider));
    wait(70s);
    EXPECT_FALSE(view->state().sheet) << "he counted on being brought back";
    refusal.reset();
    await(page->flow.rejoin());
  }
}

TEST_F(Attendance, OnlyWhoLetsPeopleInHearsWhoWaits) {
  letAnnWait("participant");
  token["host"] = true;
  enter();
  ASSERT_TRUE(hearsOfAnn());
  screen.notices.clear();

  joinWithOtherRights();
  EXPECT_TRUE(hearsOfAnn());
  EXPECT_TRUE(screen.notices.isEmpty()) << "he knows it";
  refuse(503, Json::object());
  lose();
  EXPECT_TRUE(hearsOfAnn()) << "he is being brought back";
  wait(70s);
  EXPECT_FALSE(hearsOfAnn());
  refusal.reset();
  await(page->flow.rejoin());
  EXPECT_TRUE(hearsOfAnn());
  goOnElsewhere();
  EXPECT_FALSE(hearsOfAnn());
  await(page->flow.rejoin());
  EXPECT_TRUE(hearsOfAnn());

  token["host"] = false;
  lose();
  wait(5s);
  ASSERT_TRUE(state().isConnected());
  EXPECT_FALSE(hearsOfAnn()) << "he came back as somebody else";
}

TEST_F(Attendance, AHostOnHisWayBackStillSeesToTheDoor) {
  letAnnWait("participant");
  token["host"] = true;
  enter();
  ASSERT_TRUE(hearsOfAnn());
  refuse(503, Json::object());
  lose();
  ASSERT_EQ(screen.notices.size(), 1) << "what was said before holds";
  screen.notices.takeLast().primary->run();
  EXPECT_FALSE(hearsOfAnn());
  EXPECT_EQ(service->count(u"/meetings/m1/waiting-room/admit"_s), 1);
  await(container.holder(waitingRoomParticipantsNotifierProvider)->start(u"m1"_s));
  EXPECT_EQ(screen.notices.size(), 1) << "she comes again";
  wait(70s);
  EXPECT_TRUE(screen.notices.isEmpty());
}

TEST_F(Attendance, ACoHostWhomNobodyHasNamedYetStillSeesToTheDoor) {
  letAnnWait("cohost");
  enter();
  ASSERT_TRUE(hearsOfAnn());
  service->gated = u"/livekit/participants"_s;
  service->gate.emplace();
  joinWithOtherRights();
  ASSERT_EQ(screen.notices.size(), 1);
  screen.notices.first().primary->run();
  settle();
  EXPECT_EQ(service->count(u"/meetings/m1/waiting-room/admit"_s), 1);
}

TEST_F(Attendance, WhoLosesHisRoleHearsNoMoreOfWhoWaitsAlsoWhileTheRosterIsOnItsWay) {
  letAnnWait("cohost");
  service->gated = u"/livekit/participants"_s;
  service->gate.emplace();
  enter();
  for (const bool helps : {true, false}) {
    participantEvent(roleChanged,
                     {{"liveKitIdentity", "me"}, {"newRole", helps ? "COHOST" : "PARTICIPANT"}});
    EXPECT_EQ(hearsOfAnn(), helps);
  }
}

// The service names him a moment after he is in the room.
TEST_F(Attendance, ACoHostWhoComesBackIsNotToldAgainWhoWaits) {
  letAnnWait("cohost");
  enter();
  ASSERT_TRUE(hearsOfAnn());
  screen.notices.clear();
  service->gated = u"/livekit/participants"_s;
  const auto named = service->gate.emplace();
  joinWithOtherRights();
  service->gate.reset();
  EXPECT_TRUE(hearsOfAnn());
  named.complete();
  EXPECT_TRUE(hearsOfAnn());
  EXPECT_TRUE(screen.notices.isEmpty());
}

}  // namespace
