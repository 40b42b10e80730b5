// Every way out of a meeting.
#include <QThreadPool>

#include "data/repositories/meeting_repository.h"
#include "providers/app/link_intake.h"
#include "providers/chat/chat_drafts.h"
#include "providers/chat/chat_notifier.h"
#include "providers/devices/screen_sharing.h"
#include "providers/meetings/meeting_details.h"
#include "providers/shared_media/shared_media_controller.h"
#include "providers/signals/co_hosts.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "room_page_test.h"

using namespace room_page_test;

namespace {

Json meeting(const char* status) {
  return {{"id", 1},
          {"meetingUuid", "m1"},
          {"title", "Standup"},
          {"hostUserId", 7},
          {"hostUsername", "ada"},
          {"meetingStatus", status},
          {"scheduledStartTime", "2026-01-05T09:00:00Z"},
          {"scheduledEndTime", "2026-01-05T10:00:00Z"}};
}

class Leave : public Page {
 protected:
  Leave() {
    const auto others = service->answer;
    service->answer = [this, others](const core::HttpRequest& call) {
      if (call.path == u"/meetings/m1/participants"_s) return FakeSender::json(200, Json::object());
      if (!call.path.startsWith(u"/meetings/m1"_s) || call.path.contains(u"/livekit/") ||
          call.path.contains(u"recording"))
        return others(call);
      if (call.method != "GET" && !canEnd) return FakeSender::json(500, Json::object());
      return FakeSender::json(200, meeting(call.method == "GET" ? "STARTED" : "ENDED"));
    };
  }
  void enterAsHost() {
    token["host"] = true;
    enter();
    ASSERT_TRUE(page->context.isMeetingStarted());
  }
  void leave() {
    page->leaving.leave().detach();
    settle();
  }
  bool isOut() const {
    return state().isDisconnected() && hasLeft() && location() == u"/guest-join";
  }
  bool mustWaitAgain() const { return service->count(u"/meetings/m1/waiting-room/leave"_s) > 0; }

  bool canEnd = true;
};

TEST_F(Leave, TheButtonAsksOnlyTheHostOfARunningMeeting) {
  enter();
  leave();
  EXPECT_TRUE(screen.asked.isEmpty());
  EXPECT_TRUE(isOut());
  EXPECT_FALSE(mustWaitAgain());
  EXPECT_EQ(called(u"stop microphone"_s), called(u"openMicrophone"_s));
}

TEST_F(Leave, TheHostStaysWhenTheMeetingCannotBeEnded) {
  enterAsHost();
  screen.hostAction = std::optional<HostLeaveAction>();
  leave();
  EXPECT_FALSE(isOut()) << "he closed the menu";

  screen.hostAction = HostLeaveAction::endMeeting;
  canEnd = false;
  leave();
  EXPECT_TRUE(state().isConnected());
  EXPECT_EQ(screen.toasts, QStringList{u"Unable to end meeting right now."_s});

  canEnd = true;
  leave();
  EXPECT_EQ(screen.asked.size(), 3) << "he is still asked";
  EXPECT_TRUE(isOut());
}

// The service may be slow, and it may refuse.
TEST_F(Leave, WhoEndsTheMeetingForAllIsOffTheAirAtOnce) {
  container.set(preMeetingPreferencesProvider, {.cameraEnabled = true, .micEnabled = true});
  const auto opening = client->holdNext(u"openCamera"_s);
  enterAsHost();
  await(container.read(screenSharingProvider)->setScreenShareEnabled(true));
  const auto isOnAir = [this] {
    return client->capturing(media::TrackKind::audio) + client->capturing(media::TrackKind::video);
  };
  EXPECT_EQ(isOnAir(), 2) << "and the camera opens";
  screen.hostAction = HostLeaveAction::endMeeting;
  canEnd = false;
  service->gate.emplace();
  service->gated = u"/end"_s;
  leave();
  opening.complete();
  settle();
  EXPECT_EQ(isOnAir(), 0);
  EXPECT_TRUE(state().isConnected());
  std::exchange(service->gate, std::nullopt)->complete();
  settle();
  EXPECT_EQ(screen.toasts, QStringList{u"Unable to end meeting right now."_s});
  EXPECT_TRUE(screen.told.isEmpty()) << "he has ended it all himself";
  EXPECT_EQ(isOnAir(), 0);
}

TEST_F(Leave, TheBoardIsSavedBeforeTheMeetingEnds) {
  for (const auto& [isSilent, isClosed] : {std::pair(false, false), {true, false}, {true, true}}) {
    SCOPED_TRACE(testing::Message() << isSilent << isClosed);
    enterAsHost();
    const auto board = container.holder(whiteboardNotifierProvider(u"m1"_s));
    board->onSession({.boardUuid = u"b1"_s, .state = u"open"_s});
    settle();
    board->addText(u"Plan B"_s, {0.5, 0.5});
    const auto film = sharedMediaNotifierProvider(u"m1"_s);
    const auto watched = container.keep(film);
    container.holder(film)->onSession(
        {.provider = u"file"_s, .sourceId = u"plan.mp4"_s, .state = u"playing"_s});
    screen.hostAction = HostLeaveAction::endMeeting;
    if (isSilent) service->gate.emplace();
    service->gated = u"/live"_s;
    service->calls.clear();
    screen.asked.clear();
    leave();
    leave();
    EXPECT_EQ(screen.asked.size(), 1) << "he has decided";
    if (isClosed) page.reset();
    for (int i = 0; i < 100 && (isClosed || !isOut()); ++i) {
      QThreadPool::globalInstance()->waitForDone();
      pass(isSilent ? 100ms : 0ms);
    }
    if (!isClosed) EXPECT_TRUE(isOut()) << "nobody is held up";
    const auto place = [&](const QString& end) {
      return std::ranges::find_if(service->calls,
                                  [&](const auto& call) {
                                    return call.method != "GET" && call.path.endsWith(end);
                                  }) -
             service->calls.begin();
    };
    EXPECT_LT(place(u"/end"_s), service->calls.size());
    EXPECT_FALSE(container.read(film).session) << "the next visitors would see it";
    if (!isSilent) EXPECT_LT(place(u"/snapshot"_s), place(u"/end"_s));
    page.reset();
  }
}

TEST_F(Leave, WhatCouldNotBeSentAnyMoreIsSaid) {
  enter();
  const auto chat = container.holder(chatNotifierProvider(u"m1"_s));
  const auto others = service->answer;
  service->answer = [others](const core::HttpRequest& call) {
    const auto* const form = std::get_if<core::FormData>(&call.body);
    return form && form->files.at(0).fileName == u"film.mov"
               ? core::HttpResponse{413, {}, "<html>Request Entity Too Large</html>"}
               : others(call);
  };
  await(chat->sendFiles({{.name = u"refused.pdf"_s}, {.name = u"film.mov"_s}}, {}));
  EXPECT_EQ(screen.toasts, (QStringList{u"Couldn't upload attachment: refused.pdf"_s,
                                        u"Too large to upload: film.mov"_s}));
  screen.toasts.clear();
  service->gate.emplace();
  chat->sendFiles({{.name = u"slow.pdf"_s}}, {.text = u"the plan"_s}).detach();
  service->gate.reset();
  chat->send({.text = u"see you"_s});
  leave();
  page.reset();
  EXPECT_TRUE(isOut());
  EXPECT_EQ(screen.toasts, (QStringList{u"Couldn't upload attachment: slow.pdf"_s,
                                        u"Not sent: the plan see you"_s}));
}

// Whoever is let in again finds it in the field.
TEST_F(Leave, AWaitingRoomThatWasSwitchedOnMeanwhileTakesNoWordsAway) {
  enter();
  keepChatDraft(container, u"m1"_s, u"u:2"_s, {.text = u"half a"_s});
  container.holder(chatNotifierProvider(u"m1"_s))->send({.text = u"on its way"_s});
  refuse(403, {{"waitingRoom", true}});
  client->room->end(media::DisconnectReason::signalClose);
  pass(1min);
  EXPECT_EQ(location(), u"/room/m1/waiting"_s);
  page.reset();
  EXPECT_EQ(screen.toasts.size(), 1);
  EXPECT_THAT(screen.toasts.value(0).toStdString(), testing::HasSubstr("on its way"));
  EXPECT_THAT(screen.toasts.value(0).toStdString(), testing::HasSubstr("half a"));
  EXPECT_EQ(chatDraft(container, u"m1"_s, {}).text, u"on its way"_s);
}

TEST_F(Leave, BackClosesThePanelFirstAndThenAsks) {
  enter();
  container.holder(roomViewProvider)->open(RoomPanel::chat);
  page->leaving.goBack().detach();
  settle();
  EXPECT_TRUE(container.read(roomViewProvider).docked.isEmpty());
  EXPECT_TRUE(screen.asked.isEmpty());

  screen.sure = false;
  page->leaving.goBack().detach();
  settle();
  EXPECT_EQ(screen.asked, QStringList{u"leave?"_s});
  EXPECT_TRUE(state().isConnected());

  const auto view = container.holder(roomViewProvider);
  view->open(RoomPanel::chat);
  view->setWide(false);
  page->leaving.goBack().detach();
  settle();
  EXPECT_EQ(screen.asked.size(), 2) << "the panel is out of sight";
}

TEST_F(Leave, TheRouterCannotTakeAnybodyOutOfAMeetingUnasked) {
  enter();
  const auto router = container.read(appRouterProvider);
  router->go(u"/landing"_s);
  router->go(u"/landing"_s);
  settle();
  EXPECT_EQ(location(), u"/room/m1"_s);
  EXPECT_EQ(screen.asked.size(), 1) << "the second call does not ask again";

  page.reset();
  settle();
  screen.sure = true;
  container.holder(roomReentryGuardProvider)->allowRejoin(u"m1"_s);
  enter();
  router->go(u"/landing"_s);
  settle();
  EXPECT_TRUE(isOut());
  EXPECT_TRUE(mustWaitAgain());
}

TEST_F(Leave, ALinkFromOutsideLeadsOnOnceTheUserHasLeft) {
  container.set(joinValuesProvider(u"m1"_s), {.seriesId = u"7311400025"_s});
  enter();
  container.holder(roomViewProvider)->open(RoomPanel::chat);
  const auto links = container.read(linkIntakeProvider);
  for (const auto& link : {u"mondara://join/m1"_s, u"mondara://join/7311400025"_s}) {
    screen.isSmall = true;
    links->handle(link);
    settle();
    EXPECT_FALSE(screen.isSmall) << "he wants to see the meeting";
    EXPECT_TRUE(screen.asked.isEmpty()) << "he is there already";
  }

  screen.sure = false;
  links->handle(u"mondara://join/222333444"_s);
  settle();
  EXPECT_EQ(screen.asked, QStringList{u"leave?"_s});
  EXPECT_EQ(location(), u"/room/m1"_s);

  screen.sure = true;
  links->handle(u"mondara://join/555666777"_s);
  settle();
  EXPECT_TRUE(state().isDisconnected());
  EXPECT_EQ(location(), u"/join/555666777"_s);
}

// The last meeting often ends while the next one's link asks. Also when he ends it himself: the
// room is closed before the service answers.
TEST_F(Leave, ALinkFromOutsideLeadsOnWhenTheMeetingEndsMeanwhile) {
  using enum media::DisconnectReason;
  for (const auto& [isHost, end, said] :
       {std::tuple(false, roomDeleted, QStringList()),
        {true, roomDeleted, {}},
        {false, participantRemoved, {u"You were removed from the meeting by the host."_s}}}) {
    SCOPED_TRACE(testing::Message() << isHost << static_cast<int>(end));
    token["host"] = isHost;
    container.holder(roomReentryGuardProvider)->allowRejoin(u"m1"_s);
    enter();
    screen.hostAction = HostLeaveAction::endMeeting;
    service->gate.emplace();
    service->gated = u"/end"_s;
    container.read(linkIntakeProvider)->handle(u"mondara://join/555666777"_s);
    settle();
    EXPECT_EQ(location(), u"/room/m1"_s);
    client->room->end(end);
    pass(3s);
    EXPECT_EQ(location(), u"/join/555666777"_s);
    EXPECT_EQ(screen.toasts, said);
    page.reset();
    service->gate->complete();
    service->gate.reset();
    settle();
  }
}

// There may be nobody else to let her in again.
TEST_F(Leave, WhoLeadsTheMeetingDoesNotWaitAgain) {
  enter();
  container.holder(coHostProvider)->grant(u"me"_s);
  screen.sure = true;
  page->leaving.goBack().detach();
  settle();
  EXPECT_TRUE(isOut());
  EXPECT_FALSE(mustWaitAgain());
}

// A call can be accepted while the connection is being made, or brought back.
TEST_F(Leave, ACallLeadsToItsMeetingOnceTheUserHasLeft) {
  service->gated = u"/livekit/token"_s;
  service->gate.emplace();
  enter();
  const auto call = [&](const char* location) {
    container.set(wantedElsewhereProvider, QString::fromLatin1(location));
    container.read(appRouterProvider)->go(QString::fromLatin1(location));
    container.set(wantedElsewhereProvider, std::nullopt);
    settle();
  };
  ASSERT_TRUE(state().isConnecting());
  call("/room/m1/preview");
  EXPECT_EQ(location(), u"/room/m1"_s) << "he is on his way there";
  std::exchange(service->gate, std::nullopt)->complete();
  settle();
  ASSERT_TRUE(state().isConnected());
  call("/room/m1/preview");
  EXPECT_TRUE(screen.asked.isEmpty()) << "he is there already";

  refuse(503, Json::object());
  client->room->end(media::DisconnectReason::connectionTimeout);
  settle();
  ASSERT_TRUE(container.read(roomReconnectControllerProvider).isTrying());
  call("/room/m1/preview");
  EXPECT_EQ(location(), u"/room/m1"_s) << "he comes back by himself";
  refusal.reset();
  pass(30s);
  ASSERT_TRUE(state().isConnected());
  screen.sure = true;
  call("/room/m2/preview");
  EXPECT_TRUE(state().isDisconnected());
  EXPECT_EQ(location(), u"/room/m2/preview"_s);
}

TEST_F(Leave, NothingRunsOnWhenThePageIsClosedInTheMiddleOfTheJoin) {
  service->gate.emplace();
  enter();
  EXPECT_TRUE(state().isConnecting());
  page.reset();
  service->gate->complete();
  service->gate.reset();
  settle();
  pass(2min);
  EXPECT_TRUE(state().isDisconnected());
  EXPECT_EQ(client->room, nullptr);
}

TEST_F(Leave, WhoTurnsBackAtTheDoorSaysSoOnce) {
  refuse(503, Json::object());
  enter();
  page->leaving.goBack().detach();
  settle();
  page.reset();
  settle();
  EXPECT_EQ(service->count(u"/meetings/m1/waiting-room/leave"_s), 1);
}

// He goes on with his other device, or comes back when his line does. Nobody may be left to let him
// in again.
TEST_F(Leave, WhoIsOutWithoutHavingLeftNeedNotWaitAgain) {
  using enum media::DisconnectReason;
  for (const auto& end : {std::optional(duplicateIdentity), {signalClose}, {}}) {
    if (!end) refuse(409, {{"message", "already_joined"}});
    enter();
    if (end) client->room->end(*end);
    page->leaving.goBack().detach();
    settle();
    EXPECT_TRUE(isOut());
    page.reset();
    settle();
    EXPECT_FALSE(mustWaitAgain()) << static_cast<int>(end.value_or(unknown));
  }
}

TEST_F(Leave, AnEndedSignInEndsTheMeetingUnasked) {
  enter();
  ASSERT_TRUE(state().isConnected());
  page->leaving.signedOut();
  settle();
  EXPECT_TRUE(state().isDisconnected());
  EXPECT_TRUE(hasLeft());
  pass(2min);
  EXPECT_TRUE(state().isDisconnected()) << "nobody is taken back in";
  container.read(appRouterProvider)->go(u"/login"_s);
  settle();
  EXPECT_EQ(location(), u"/login"_s);
  EXPECT_TRUE(screen.asked.isEmpty());
}

}  // namespace
