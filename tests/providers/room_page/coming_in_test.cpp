// The way into a meeting, what keeps people out, and how a lost room comes back.
#include "l10n/localization.h"
#include "providers/devices/screen_sharing.h"
#include "providers/joining/guest.h"
#include "providers/room_page/room_message.h"
#include "room_page_test.h"

using namespace room_page_test;
using enum data::WsEventType;

namespace {

TEST_F(Page, JoinsWithWhatTheGuestEnteredAndForgetsItAfterwards) {
  container.set(joinValuesProvider(u"m1"_s), {.guestName = u"Ben"_s, .passcode = u"secret"_s});
  enter();
  ASSERT_TRUE(state().isConnected());
  const auto asked = std::ranges::find_if(
      service->calls, [](const auto& call) { return call.path.endsWith(u"/livekit/token"); });
  const auto& body = std::get<Json>(asked->body);
  EXPECT_EQ(kit::textMember(body, "meetingPassword"), u"secret"_s);
  EXPECT_EQ(kit::textMember(body, "participantName"), u"Ben"_s);

  page.reset();
  settle();
  EXPECT_TRUE(state().isDisconnected());
  EXPECT_EQ(container.read(joinValuesProvider(u"m1"_s)), JoinValues());
}

TEST_F(Page, TheWaitingRoomGoesOnWithTheGuestsName) {
  container.set(joinValuesProvider(u"m1"_s), {.guestName = u"Ben"_s});
  refuse(403, {{"waitingRoom", true}});
  enter();
  page.reset();
  settle();
  EXPECT_EQ(container.read(joinValuesProvider(u"m1"_s)).guestName, u"Ben"_s);
}

// While the media room of the next session is being made, nobody can enter it yet.
TEST_F(Page, WhoeverWentAwayFromTheDoorWaitsForTheNextSessionThere) {
  enter();
  client->room->end(media::DisconnectReason::signalClose);
  refuse(403, {{"waitingRoom", true}});
  pass(5s);
  ASSERT_EQ(location(), u"/room/m1/waiting"_s);
  page.reset();
  settle();
  refuse(409, {{"message", "Room has not been created yet"}});
  enter();
  pass(3s);
  EXPECT_EQ(location(), u"/room/m1/waiting"_s);
  EXPECT_TRUE(screen.toasts.isEmpty());
}

TEST_F(Page, JoinsWithThePasscodeThatItAskedFor) {
  refuse(403, {{"message", "Invalid meeting password"}});
  screen.passcode = std::optional(u"1234"_s);
  screen.meanwhile = [this] { refusal.reset(); };
  enter();
  EXPECT_TRUE(state().isConnected());
  EXPECT_EQ(container.read(joinValuesProvider(u"m1"_s)).passcode, u"1234"_s);
}

TEST_F(Page, TakesThePlaceOfTheOtherDeviceOnlyWhenAsked) {
  refuse(409, {{"message", "already_joined"}, {"deviceLabel", "web"}});
  enter();
  ASSERT_EQ(screen.asked.size(), 1);
  EXPECT_TRUE(screen.asked[0].contains(u"a web browser"));
  EXPECT_EQ(location(), u"/room/m1"_s);

  page.reset();
  settle();
  screen.sure = false;
  enter();
  EXPECT_TRUE(hasLeft());
  EXPECT_EQ(location(), u"/guest-join"_s);
}

// A call that is accepted meanwhile closes the question, and leads to its own meeting.
TEST_F(Page, AQuestionThatIsLeftIsNotAnswered) {
  const Json refusals[] = {{{"message", "already_joined"}, {"deviceLabel", "web"}},
                           {{"message", "Invalid meeting password"}}};
  screen.goesAway = true;
  screen.meanwhile = [this] { container.read(appRouterProvider)->go(u"/join/222333444"_s); };
  for (const auto& body : refusals) {
    refuse(body.contains("deviceLabel") ? 409 : 403, body);
    enter();
    EXPECT_EQ(location(), u"/join/222333444"_s);
    page.reset();
    settle();
    EXPECT_EQ(service->count(u"/meetings/m1/waiting-room/leave"_s),
              body.contains("deviceLabel") ? 0 : 1)
        << "the host's list names who still wants to come in";
  }
  EXPECT_EQ(screen.asked.size(), 2);
}

TEST_F(Page, WhoCannotEnterIsTriedForAMinute) {
  refuse(503, Json::object());
  enter();
  wait(50s);
  const auto status = container.read(roomReconnectControllerProvider);
  EXPECT_EQ(status.phase, RoomReconnectPhase::reconnecting);
  const bool wasInside = page->flow.connectedAt().has_value();
  EXPECT_EQ(roomMessage(l10n::texts(), state(), status, {}, wasInside).title, u"Joining room..."_s);
  service->gate.emplace();
  wait(15s);
  EXPECT_TRUE(state().isConnecting());
  std::exchange(service->gate, std::nullopt)->complete();
  settle();
  EXPECT_TRUE(state().isError());
  EXPECT_EQ(reconnecting(), RoomReconnectPhase::exhausted) << "the last attempt begins no new ones";
}

TEST_F(Page, ALostRoomIsBroughtBackAndAnEndedOneIsNot) {
  enter();
  client->room->end(media::DisconnectReason::signalClose);
  EXPECT_EQ(reconnecting(), RoomReconnectPhase::reconnecting);
  pass(5s);
  EXPECT_TRUE(state().isConnected());
  EXPECT_EQ(reconnecting(), RoomReconnectPhase::idle);

  container.set(meetingEndReasonProvider, MeetingEndReason::hostAlone);
  client->room->end(media::DisconnectReason::roomDeleted);
  settle();
  EXPECT_EQ(reconnecting(), RoomReconnectPhase::idle);
  EXPECT_EQ(location(), u"/guest-join"_s);
  EXPECT_TRUE(screen.toasts.last().contains(u"nobody else joined"));
}

// A short way back changes nothing, a long one ends in silence, and what is pressed on the way
// holds.
TEST_F(Page, WhoComesBackIsOnTheAirOnlyWhenHeExpectsIt) {
  struct Case {
    const char* meanwhile;
    std::function<void()> happens;
    bool speaks, films, isTold;
  };
  const auto control = container.read(localMediaControlProvider);
  const auto press = [&](bool speaks, bool films) {
    await(control->setMicrophoneEnabled(speaks));
    await(control->setCameraEnabled(films));
  };
  const Case cases[] = {
      {"a tunnel", [&] { wait(50s); }, true, true, false},
      {"he turns both off", [&] { press(false, false); }, false, false, false},
      {"a host mutes him",
       [&] {
         participantEvent(participantMuted, {{"liveKitIdentity", "me"}});
       },
       false, true, false},
      {"a host mutes all", [&] { participantEvent(muteAllRequested, Json::object()); }, false, true,
       false},
      {"he is given up", [&] { wait(61s); }, false, false, true},
      {"he rejoins after that, and speaks",
       [&] {
         wait(70s);
         await(page->flow.rejoin());
         press(true, false);
         wait(50s);
       },
       true, false, false},
      {"an hour in another program", [&] { pass(1h); }, false, false, true},
      {"his computer sleeps", [&] { clock->sleep(1h); }, false, false, true},
      {"a host lets nobody in unasked",
       [&] {
         refuse(403, {{"message", "waiting_room_required"}, {"waitingRoom", true}});
         wait(10s);
       },
       false, false, true},
  };
  for (const auto& [meanwhile, happens, speaks, films, isTold] : cases) {
    SCOPED_TRACE(meanwhile);
    container.set(preMeetingPreferencesProvider, {.cameraEnabled = true, .micEnabled = true});
    enter();
    refuse(503, Json::object());
    client->room->end(media::DisconnectReason::signalClose);
    pass(1s);
    happens();
    refusal.reset();
    if (location() == u"/room/m1/waiting"_s) {
      page.reset();
      enter();
    }
    page->activated();
    wait(10s);
    ASSERT_TRUE(state().isConnected());
    EXPECT_EQ(state().isMicrophoneEnabled(), speaks);
    EXPECT_EQ(state().isCameraEnabled(), films);
    EXPECT_EQ(screen.told.count(l10n::texts().room_quietAfterAbsence()), isTold);
    page.reset();
    screen.told.clear();
    screen.notices.clear();
    settle();
  }
}

// He looks at the page that says so, or comes back to it.
TEST_F(Page, WhoWasNotInsideYetHasNotBeenAway) {
  const std::pair<int, Json> refusals[] = {{402, {{"metricKey", "meeting.participants.max"}}},
                                           {503, Json::object()}};
  for (const auto& [status, body] : refusals) {
    SCOPED_TRACE(status);
    container.set(preMeetingPreferencesProvider, {.cameraEnabled = true, .micEnabled = true});
    refuse(status, body);
    enter();
    wait(100s);
    refusal.reset();
    await(page->flow.rejoin());
    EXPECT_TRUE(state().isMicrophoneEnabled() && state().isCameraEnabled());
    EXPECT_TRUE(screen.told.isEmpty());
    page.reset();
    settle();
  }
}

TEST_F(Page, WhoReadsThatHeCannotComeInIsNotBroughtInLater) {
  const std::pair<Json, QString> refusals[] = {
      {{{"metricKey", "tenant.hosts.max"}, {"message", "No"}}, u"No"_s},
      {{{"metricKey", "meeting.participants.max"}},
       u"This meeting is full. Try again when someone has left."_s}};
  for (const auto& [body, text] : refusals) {
    refuse(503, Json::object());
    enter();
    pass(3s);
    ASSERT_EQ(reconnecting(), RoomReconnectPhase::reconnecting);
    refuse(402, body);
    await(page->flow.rejoin());
    const auto status = container.read(roomReconnectControllerProvider);
    EXPECT_EQ(roomMessage(l10n::texts(), state(), status, {}, false).text, text);
    refusal.reset();
    wait(20s);
    EXPECT_FALSE(state().isLive());
    page.reset();
    settle();
  }
}

// Another name typed from now on is another person, who must not find what this one has.
TEST_F(Page, AGuestWhoHasBeenInsideKeepsHisNameWhereverHeHasToldIt) {
  const auto storage = container.read(services::storageServiceProvider);
  settle();
  for (const auto& first : {u"m1"_s, u"m2"_s}) {
    for (const auto& meeting : {first, u"m1"_s}) enterAsGuest(container, meeting, u"Jan"_s);
    const QString jan = storage->getOrCreateGuestParticipantId();
    refusal.reset();
    enter();
    ASSERT_TRUE(state().isConnected());
    refuse(403, {{"message", "waiting_room_required"}, {"waitingRoom", true}});
    client->room->end(media::DisconnectReason::signalClose);
    pass(10s);
    EXPECT_EQ(location(), u"/room/m1/waiting"_s);
    page.reset();
    enterAsGuest(container, first, u"Eve"_s);
    EXPECT_NE(storage->getOrCreateGuestParticipantId(), jan) << first.toStdString();
  }
}

TEST_F(Page, WhoWasDisplacedByAnotherDeviceStaysAwayUntilHeSaysOtherwise) {
  enter();
  const int joined = called(u"connect"_s);
  client->room->end(media::DisconnectReason::duplicateIdentity);
  pass(30s);
  page->flow.returned();
  pass(30s);
  EXPECT_EQ(called(u"connect"_s), joined);
  EXPECT_EQ(reconnecting(), RoomReconnectPhase::idle);
  await(page->flow.rejoin());
  EXPECT_TRUE(state().isConnected());

  // The other device had slept while the user chose this one.
  await(session->disconnect());
  page->flow.retryWithTakeover().detach();
  settle();
  for (const bool isBack : {true, false}) {
    client->room->end(media::DisconnectReason::duplicateIdentity);
    pass(30s);
    EXPECT_EQ(state().isConnected(), isBack);
  }
}

TEST_F(Page, WhoSharedWhenTheRoomWasLostLearnsThatNobodySeesItAnyMore) {
  enter();
  const auto sharing = container.read(screenSharingProvider);
  for (const bool isShared : {false, true}) {
    await(sharing->setScreenShareEnabled(isShared));
    client->room->end(media::DisconnectReason::signalClose);
    EXPECT_EQ(client->capturing(media::TrackKind::video), 0);
    EXPECT_TRUE(screen.told.isEmpty()) << "he is not back yet";
    pass(5s);
    ASSERT_TRUE(state().isConnected());
    EXPECT_FALSE(state().isScreenShareEnabled());
    EXPECT_EQ(screen.told.size(), isShared ? 1 : 0);
  }

  await(sharing->setScreenShareEnabled(true));
  await(sharing->setScreenShareEnabled(false));
  client->room->end(media::DisconnectReason::signalClose);
  pass(5s);
  EXPECT_EQ(screen.told.size(), 1) << "he has ended this one himself";

  // The next outage comes while the share is on its way back from the last one.
  await(sharing->setScreenShareEnabled(true));
  const auto returning = client->holdNext(u"publish"_s);
  client->room->withdraw(
      u"me"_s, state().localParticipant()->publication(media::TrackSource::screenShare)->sid, true);
  client->room->end(media::DisconnectReason::signalClose);
  returning.complete();
  pass(5s);
  EXPECT_EQ(std::exchange(screen.told, {}).size(), 2);

  await(sharing->setScreenShareEnabled(true));
  client->room->carriesMedia = false;
  pass(6s);
  clock->sleep(1h);
  pass(2s);
  EXPECT_FALSE(state().isScreenShareEnabled());
  EXPECT_EQ(screen.told.size(), 1);
  await(sharing->setScreenShareEnabled(true));
  pass(4s);
  EXPECT_TRUE(state().isScreenShareEnabled()) << "he is there again";
}

TEST_F(Page, APageThatOpensInPlaceOfAnotherKeepsItsMeeting) {
  enter();
  auto old = std::move(page);
  page = std::make_unique<RoomPage>(container, screen, u"m2"_s);
  old.reset();
  settle();
  EXPECT_TRUE(state().isConnected());
  EXPECT_EQ(service->count(u"/meetings/m2/livekit/token"_s), 1);
}

}  // namespace
