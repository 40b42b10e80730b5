// What happens to somebody during a meeting: events of the service, requests, the space bar.
#include "data/models/chat.h"
#include "fake_service/channel_address.h"
#include "l10n/localization.h"
#include "providers/chat/chat_notifier.h"
#include "providers/devices/screen_sharing.h"
#include "providers/recording/local_recording_controller.h"
#include "providers/recording/recorders.h"
#include "providers/room_page/room_message.h"
#include "providers/room_session/hand_raise.h"
#include "providers/room_session/waiting_list.h"
#include "providers/signals/co_hosts.h"
#include "providers/signals/local_recording_room.h"
#include "providers/signals/recording_transition.h"
#include "providers/whiteboard/whiteboard_controller.h"
#include "room_page_test.h"
#include "services/realtime/ws_destinations.h"

using namespace room_page_test;
using enum data::WsEventType;

namespace {

TEST_F(Page, TheAnnouncedEndCountsDownByOneClock) {
  enter();
  meetingEvent(meetingExpiring,
               {{"minutesRemaining", 5}, {"secondsRemaining", nullptr}, {"reason", "DURATION"}});
  EXPECT_EQ(page->events.ending(), (RoomEvents::Ending{300, u"DURATION"_s}));
  EXPECT_EQ(screen.toasts, QStringList{u"This meeting ends in 5 minutes."_s});
  const auto banner = [&] { return endingText(l10n::texts(), *page->events.ending()); };
  EXPECT_EQ(banner(), QString());
  pass(241s);
  EXPECT_EQ(banner(), u"Meeting ends in 0:59 · Time limit reached"_s);
  pass(5min);
  EXPECT_EQ(page->events.ending()->secondsLeft, 0);

  meetingEvent(meetingExpiring, {{"secondsRemaining", 0}});
  EXPECT_TRUE(page->events.ending());
  meetingEvent(meetingExpiryCancelled, Json::object());
  EXPECT_FALSE(page->events.ending());
  meetingEvent(meetingExpiring, {{"secondsRemaining", 45}, {"minutesRemaining", 1}});
  EXPECT_EQ(screen.toasts.size(), 1) << "the banner says it already";
}

TEST_F(Page, MutingForAllNeverOpensAMicrophone) {
  enter();
  participantEvent(muteAllRequested, Json::object());
  EXPECT_FALSE(state().isMicrophoneEnabled());

  await(container.read(localMediaControlProvider)->setMicrophoneEnabled(true));
  ASSERT_TRUE(state().isMicrophoneEnabled());
  participantEvent(muteAllRequested, Json::object());
  EXPECT_FALSE(state().isMicrophoneEnabled());
}

TEST_F(Page, WhatIsToldAgainIsDoneAgain) {
  fake_service::StompServer server;
  const fake_service::ChannelAddress address(server);
  enter();
  const QString people = services::WsDestinations::meetingParticipants(u"m1"_s);
  ASSERT_TRUE(testing_kit::waitUntil([&] { return server.subscriptions().contains(people); }));
  for (int i = 0; i < 2; ++i) {
    await(container.read(localMediaControlProvider)->setMicrophoneEnabled(true));
    server.publish(people,
                   uR"({"type": "PARTICIPANT_EVENT", "eventType": "MUTE_ALL_REQUESTED"})"_s);
    EXPECT_TRUE(testing_kit::waitUntil([&] { return !state().isMicrophoneEnabled(); }));
  }
  EXPECT_TRUE(screen.toasts.contains(l10n::texts().room_hostMutedAll()));
}

TEST_F(Page, WhoWasMutedMayUnmuteOnlyWithPermission) {
  enter();
  const auto control = container.read(localMediaControlProvider);
  await(control->setMicrophoneEnabled(true));
  await(control->setCameraEnabled(true));
  const auto mute = [&](media::TrackSource source) {
    client->room->muteOwn(source);
    participantEvent(participantMuted, {{"liveKitIdentity", "me"}});
  };
  mute(media::TrackSource::camera);
  EXPECT_TRUE(state().isMicrophoneEnabled());
  EXPECT_TRUE(screen.notices.isEmpty());
  EXPECT_EQ(screen.toasts, QStringList{u"Your camera is turned off"_s});
  mute(media::TrackSource::microphone);
  ASSERT_EQ(screen.notices.size(), 1);
  ASSERT_TRUE(screen.notices.last().primary);
  screen.notices.last().primary->run();
  settle();
  EXPECT_TRUE(state().isMicrophoneEnabled());
  EXPECT_TRUE(screen.notices.isEmpty()) << "what it was about is done";

  client->room->permit({.sources = {media::TrackSource::camera}});
  kit::happened(container, mutedByHostProvider);
  EXPECT_FALSE(screen.notices.last().primary);
}

TEST_F(Page, RolesAndRecordersAreKnownToAllAndToldToThoseConcerned) {
  enter();
  participantEvent(roleChanged, {{"liveKitIdentity", "ann"}, {"newRole", "cohost"}});
  EXPECT_TRUE(container.read(coHostProvider).contains(u"ann"_s));
  EXPECT_TRUE(screen.toasts.isEmpty());
  participantEvent(roleChanged, {{"liveKitIdentity", "me"}, {"newRole", "COHOST"}});
  EXPECT_EQ(screen.toasts.last(), u"You are now a co-host"_s);

  client->room->join({.sid = u"PA_ann"_s, .identity = u"ann"_s});
  participantEvent(localRecordingStarted, {{"liveKitIdentity", "ann"}, {"participantName", "Ann"}});
  EXPECT_TRUE(screen.toasts.last().startsWith(u"Ann is recording"));
  EXPECT_EQ(screen.notices.last().text, u"Recording is on"_s);
  client->room->record(true);
  settle();
  EXPECT_EQ(screen.notices.size(), 1) << "it was said once";

  // Also before it is known who else may.
  for (const bool isKnown : {true, false}) {
    if (!isKnown) container.holder(localRecordingRoomProvider)->clear();
    screen.toasts.clear();
    participantEvent(localRecordingPermissionChanged,
                     {{"eventData", {{"canonicalId", "u:1"}, {"permitted", true}}}});
    ASSERT_EQ(screen.toasts.size(), 1);
    EXPECT_TRUE(screen.toasts.last().contains(u"allowed you to record"));
  }
}

// Her program may have been killed. The board is one that only she may change, as the host or as
// whoever opened it.
TEST_F(Page, WhatSomebodySaidHoldsWhileSheIsAwayForAMoment) {
  enter();
  const auto board = whiteboardNotifierProvider(u"m1"_s);
  struct Case {
    kit::Duration away;
    QList<bool> meanwhile, afterwards;
  };
  for (const auto& [who, metadata] :
       {std::pair(u"ann"_s, uR"({"role":"host"})"_s), std::pair(u"7-m1"_s, QString())}) {
    SCOPED_TRACE(who.toStdString());
    const auto come = [&] {
      client->room->join({.identity = who, .metadata = metadata});
      settle();
    };
    come();
    participantEvent(handRaised, {{"liveKitIdentity", who}});
    participantEvent(localRecordingStarted, {{"liveKitIdentity", who}});
    container.holder(board)->onSession(
        {.boardUuid = who, .state = u"open"_s, .allowAllDraw = false, .openedByChatId = u"u:7"_s});
    const auto seen = [&] {
      return QList<bool>{container.read(raisedHandsProvider).contains(who),
                         container.read(recordedOnDeviceProvider), container.read(board).isOpen()};
    };
    for (const auto& one : {Case{10s, {true, true, true}, {true, true, true}},
                            Case{16s, {false, false, false}, {false, false, true}}}) {
      client->room->leave(who);
      pass(one.away);
      EXPECT_EQ(seen(), one.meanwhile) << one.away.count();
      come();
      pass(10s);
      EXPECT_EQ(seen(), one.afterwards) << one.away.count();
    }
    client->room->leave(who);
  }
}

TEST_F(Page, ARecordingThatIsNotThereIsNotBelievedIn) {
  service->answer = [other = service->answer](const core::HttpRequest& call) {
    if (call.path != u"/meetings/m1/local-recording"_s) return other(call);
    return FakeSender::json(200,
                            {{"recording", {{{"livekitIdentity", "me"}, {"displayName", "Ada"}}}}});
  };
  enter();
  EXPECT_EQ(service->count(u"/meetings/m1/local-recording/stop"_s), 1)
      << "the program had been ended while it recorded";
  EXPECT_FALSE(container.read(recordedOnDeviceProvider));
  EXPECT_TRUE(screen.notices.isEmpty());

  container.holder(recordingTransitionProvider)->begin(RecordingTransition::starting);
  pass(30s);
  EXPECT_FALSE(container.read(recordingUiActiveProvider));
  EXPECT_TRUE(screen.toasts.isEmpty()) << "it may still begin";
}

// A host that records whatever it is told.
struct Recorder {
  Recorder() {
    channels.host.answer(
        u"mondara/local_recording"_s, [](QString method, QVariant) -> kit::Task<QVariant> {
          co_return method == u"prepare" ? QVariant(u"/videos/a.mp4"_s) : QVariant(QVariantMap());
        });
  }
  host::MethodChannels channels;
};

TEST_F(Page, WhoIsRecordedIsReceivedOnWhateverPageOfTheStageHeIs) {
  const Recorder host;
  container.set(host::messengerProvider, &host.channels.application);
  token["host"] = true;
  enter();
  receive(30);
  settle();
  const auto seen = [&] {
    return std::ranges::count_if(client->room->remoteParticipants(), [](const auto& person) {
      const auto* const camera = person.publication(media::TrackSource::camera);
      return camera && camera->subscribed;
    });
  };
  EXPECT_EQ(seen(), 0) << "the stage shows nobody";
  const auto recorder = container.holder(localRecordingControllerProvider);
  await(recorder->start(u"m1"_s, {}));
  pass(1s);
  EXPECT_EQ(seen(), 8) << "beside the own picture";
  const auto hidden = [&] { return client->calls().filter(u" nowhere"_s).size(); };
  EXPECT_EQ(hidden(), 0);
  await(recorder->stop());
  pass(1s);
  EXPECT_EQ(hidden(), 8) << "nobody sees them any more";
  container.set(host::messengerProvider, nullptr);
}

// Whoever looks for the meeting to come back reads no passing message.
TEST_F(Page, ARecordingThatEndsWithTheConnectionSaysSo) {
  using End = LocalRecordingController::End;
  for (const auto& [reason, end] :
       {std::pair(media::DisconnectReason::unknown, End::connectionLost),
        std::pair(media::DisconnectReason::roomDeleted, End::wanted)}) {
    const Recorder host;
    container.set(host::messengerProvider, &host.channels.application);
    token["host"] = true;
    enter();
    await(container.holder(localRecordingControllerProvider)->start(u"m1"_s, {}));
    client->room->end(reason);
    settle();
    const auto file = container.read(endedLocalRecordingProvider);
    ASSERT_TRUE(file);
    EXPECT_EQ(file->end, end);
    container.set(endedLocalRecordingProvider, std::nullopt);
    page.reset();
    await(session->disconnect());
    container.set(host::messengerProvider, nullptr);
  }
}

// Closing it would take away what others drew.
TEST_F(Page, ABoardThatCannotBeSavedClosesOnlyWhenTheUserKnows) {
  token["host"] = true;
  service->answer = [other = service->answer](const core::HttpRequest& call) {
    return call.path.contains(u"/whiteboards/"_s) ? FakeSender::json(503, Json::object())
                                                  : other(call);
  };
  enter();
  const auto board = container.holder(whiteboardNotifierProvider(u"m1"_s));
  board->onSession({.boardUuid = u"b1"_s, .state = u"open"_s});
  const auto closing = [&] { return container.read(whiteboardNotifierProvider(u"m1"_s)).closing; };
  for (const bool sure : {false, true}) {
    screen.sure = sure;
    board->close().detach();
    pass(10s);
    pass(10s);
    EXPECT_EQ(screen.asked, QStringList(1 + sure, u"unsaved board?"_s));
    EXPECT_EQ(closing(), sure ? WbClosing::running : WbClosing::unsaved);
  }
  // Another one is opened while he thinks.
  pass(10s);
  screen.meanwhile = [&] { board->onSession({.boardUuid = u"b2"_s, .state = u"open"_s}); };
  board->close().detach();
  pass(10s);
  pass(10s);
  EXPECT_EQ(screen.asked.size(), 3);
  EXPECT_EQ(closing(), WbClosing::no);
}

// A meeting that is to record itself on this device, while the service cannot take that down.
TEST_F(Page, RecordsByItselfAsSoonAsTheServiceCanOrSaysThatItCannot) {
  for (const int refusals : {1, 100}) {
    SCOPED_TRACE(refusals);
    screen.toasts.clear();
    const Recorder host;
    container.set(host::messengerProvider, &host.channels.application);
    token["host"] = true;
    int asked = 0;
    service->answer = [&, other = service->answer](const core::HttpRequest& call) {
      if (call.path.endsWith(u"/local-recording/start"_s) && asked++ < refusals)
        return FakeSender::json(503, Json::object());
      if (call.path != u"/meetings/m1"_s) return other(call);
      return FakeSender::json(
          200, runningMeeting({{"autoRecord", true}, {"recordingLocation", "LOCAL"}}));
    };
    enter();
    const auto recorder = container.holder(localRecordingControllerProvider);
    EXPECT_EQ(asked, 1);
    EXPECT_FALSE(recorder->isActive());
    pass(3s);
    EXPECT_EQ(recorder->isActive(), refusals == 1);
    pass(10s);
    const bool isTold =
        screen.toasts.contains(u"Couldn't change the recording. Please try again."_s);
    EXPECT_EQ(isTold, refusals > 1);
    EXPECT_EQ(asked, refusals == 1 ? 2 : 3);
    await(recorder->stop());
    page.reset();
    await(session->disconnect());
    container.set(host::messengerProvider, nullptr);
  }
}

TEST_F(Page, ManyChangesOfTheMeetingAreTwoQuestions) {
  enter();
  const auto before = service->count(u"/meetings/m1"_s);
  service->gate.emplace();
  for (int i = 0; i < 50; ++i) meetingEvent(meetingUpdated, Json::object());
  std::exchange(service->gate, std::nullopt)->complete();
  settle();
  EXPECT_EQ(service->count(u"/meetings/m1"_s) - before, 2);
  pass(2s);
  EXPECT_EQ(service->count(u"/meetings/m1"_s) - before, 3) << "it may have been told too early";
}

class Door : public Page {
 protected:
  Door() { token["host"] = true; }

  void wait(const QStringList& names) {
    Json people = Json::array();
    for (const auto& name : names)
      people.push_back({{"participantKey", u"g:"_s + name}, {"participantName", name}});
    service->answer = [people](const core::HttpRequest&) {
      return FakeSender::json(200, {{"waitingParticipants", people}});
    };
    await(container.holder(waitingRoomParticipantsNotifierProvider)->load());
  }
};

TEST_F(Door, WhoeverLetsPeopleInFromTheNoticesForgetsNobody) {
  enter();
  wait({u"Ann"_s});
  wait({u"Ann"_s, u"Ben"_s, QString(), u"Cy"_s});
  QStringList texts;
  while (!screen.notices.isEmpty() && texts.size() < 9) {
    const auto notice = screen.notices.takeFirst();
    texts += notice.text;
    notice.primary->run();
    settle();
  }
  EXPECT_EQ(texts, QStringList({u"Ann entered the waiting room"_s, u"Cy entered the waiting room"_s,
                                u"Someone is waiting to be admitted"_s,
                                u"Ben entered the waiting room"_s}));
}

TEST_F(Door, WhoIsNamedAndGoesLeavesTheOthersNamed) {
  enter();
  wait({u"Ann"_s});
  wait({u"Ann"_s, u"Ben"_s, u"Cy"_s});
  wait({u"Ann"_s, u"Ben"_s});
  EXPECT_EQ(screen.notices.last().text, u"Ben entered the waiting room"_s);
  wait({u"Ann"_s});
  EXPECT_EQ(screen.notices.last().text, u"Ann entered the waiting room"_s);
  const auto told = screen.notices.size();
  wait({u"Ann"_s});
  EXPECT_EQ(screen.notices.size(), told);
}

TEST_F(Door, PeopleAreToldBesideTheWindowWhileAnotherOneIsInFront) {
  enter();
  const auto desktop =
      std::static_pointer_cast<Notifications>(container.read(services::localNotificationsProvider));
  const auto attention = std::static_pointer_cast<Attention>(
      container.read(services::chatNotificationServiceProvider));
  wait({u"Ann"_s});
  EXPECT_EQ(desktop->shown, QStringList());
  EXPECT_EQ(screen.notices.size(), 1);
  attention->isHere = false;
  container.holder(roomViewProvider)->open(RoomPanel::participants);
  wait({u"Ann"_s, u"Ben"_s});
  EXPECT_EQ(screen.notices.size(), 1) << "the list in sight says it";
  EXPECT_EQ(desktop->shown, QStringList{u"Ben is waiting to be admitted. Tap to admit."_s});
  wait({u"Ann"_s, u"Ben"_s, u"Cy"_s, u"Dee"_s});
  EXPECT_EQ(desktop->shown.last(), u"4 people are waiting to be admitted. Tap to admit."_s);
  wait({u"Eve"_s, u"Ben"_s, u"Cy"_s, u"Dee"_s});
  EXPECT_EQ(desktop->shown.last(), u"Eve is waiting to be admitted. Tap to admit."_s)
      << "in Ann's place";
  EXPECT_TRUE(screen.notices.isEmpty()) << "Ann has gone";
  await(client->room->publish(await(client->openScreen({})),
                              {.source = media::TrackSource::screenShare}));
  settle();
  wait({u"Eve"_s, u"Ben"_s, u"Cy"_s, u"Gil"_s});
  EXPECT_EQ(desktop->shown.last(), u"4 people are waiting to be admitted. Tap to admit."_s)
      << "everybody reads it on the shared screen";

  container.holder(roomViewProvider)->setInSight(RoomPanel::participants, false);
  wait({u"Ben"_s, u"Fay"_s});
  EXPECT_EQ(screen.notices.size(), 1) << "the list is behind a full screen";
  container.holder(roomViewProvider)->setInSight(RoomPanel::participants, true);

  container.holder(roomViewProvider)->closeAll();
  services::openNotification(container, u"waiting:m1"_s);
  EXPECT_TRUE(container.read(roomViewProvider).isOpen(RoomPanel::participants));
  EXPECT_EQ(desktop->shown, QStringList()) << "it is taken back";
}

TEST_F(Page, NonsenseFromTheServiceChangesNothing) {
  enter();
  const auto before = screen.toasts;
  for (const auto& details : {Json("text"), Json(5), Json::array(), Json(nullptr)}) {
    page->events.meetingEvent({.type = meetingExpiring, .data = Json{{"eventData", details}}});
    page->events.participantEvent({.type = participantMuted, .data = Json{{"userId", details}}});
    page->events.participantEvent({.type = roleChanged, .data = Json{{"eventData", details}}});
  }
  page->events.participantEvent({.type = handRaised});
  EXPECT_EQ(screen.toasts, before);
  EXPECT_FALSE(page->events.ending());
}

TEST_F(Page, TheSpaceBarOpensTheMicrophoneOnlyWhileItIsHeld) {
  enter();
  using enum PushToTalk::Taken;
  auto& talk = page->pushToTalk;
  const auto isHeard = [&] {
    pass(1s);
    return state().isMicrophoneEnabled();
  };
  EXPECT_TRUE(talk.press());
  EXPECT_TRUE(isHeard());
  EXPECT_EQ(talk.release(), yes) << "the control has nothing of it";
  EXPECT_FALSE(isHeard());

  client->room->permit({.sources = {media::TrackSource::camera}});
  EXPECT_TRUE(talk.press());
  pass(250ms);
  EXPECT_EQ(talk.release(), asTap);
  EXPECT_TRUE(talk.press());
  talk.typeOn();
  EXPECT_FALSE(isHeard());
  EXPECT_EQ(talk.release(), asTap);
  EXPECT_EQ(screen.toasts, QStringList()) << "who types asks for nothing";
  EXPECT_TRUE(talk.press());
  EXPECT_FALSE(isHeard());
  EXPECT_EQ(screen.toasts, QStringList{u"The host has disabled participant audio."_s});
}

TEST_F(Page, ThePlannedHourCountsWhenTheMeetingHasBegunThen) {
  struct Case {
    std::chrono::minutes planned;
    bool isSeries, isPersonal;
    QString atFirst, later;
  };
  const Case cases[] = {{-10min, false, false, u"00:10:00"_s, u"01:12:05"_s},
                        {10min, false, false, u"00:00:00"_s, u"01:02:05"_s},
                        {-7 * 24h, true, false, u"00:00:00"_s, u"01:02:05"_s},
                        {-7 * 24h, false, true, u"00:00:00"_s, u"01:02:05"_s}};
  const auto others = service->answer;
  for (const auto& one : cases) {
    const QString begin = (clock->now() + one.planned).toUtc().toIso8601();
    service->answer = [=](const core::HttpRequest& call) {
      if (call.path != u"/meetings/m1"_s) return others(call);
      return FakeSender::json(200, runningMeeting({{"isRecurringRoom", one.isSeries},
                                                   {"isPersonal", one.isPersonal},
                                                   {"scheduledStartTime", begin},
                                                   {"scheduledEndTime", begin}}));
    };
    enter();
    EXPECT_EQ(page->elapsed(), one.atFirst);
    pass(3725s);
    EXPECT_EQ(page->elapsed(), one.later);
    page.reset();
    settle();
  }
}

TEST_F(Page, TheTimeRunsFromTheMeetingsStart) {
  enter();
  EXPECT_EQ(page->elapsed(), u"00:00:00"_s);
  pass(3725s);
  EXPECT_EQ(page->elapsed(), u"01:02:05"_s);
}

TEST_F(Page, ASharedScreenDoesNotShowWhatIsWrittenToOnePerson) {
  Json said = Json::array();
  service->answer = [&, others = service->answer](const core::HttpRequest& call) {
    return call.path.endsWith(u"/m1/chat") ? FakeSender::json(200, {{"messages", said}})
                                           : others(call);
  };
  const auto noticeOf = [&](const Json& recipient) {
    said.push_back({{"id", said.size() + 1},
                    {"content", "secret"},
                    {"senderChatId", "u:2"},
                    {"recipientChatId", recipient}});
    container.holder(chatNotifierProvider(u"m1"_s))->reload();
    pass(2s);
    return screen.toasts.isEmpty() ? QString() : screen.toasts.last();
  };
  noticeOf(nullptr);
  enter();
  EXPECT_EQ(noticeOf("u:1"), u"Participant · Message privately: secret"_s);
  await(container.read(screenSharingProvider)->setScreenShareEnabled(true));
  EXPECT_EQ(noticeOf("u:1"), u"Participant · Message privately: New messages"_s);
  EXPECT_EQ(noticeOf(nullptr), u"Participant: secret"_s);

  const auto chat = container.holder(chatNotifierProvider(u"m1"_s));
  chat->deleteMessage(2);
  chat->leave();
  EXPECT_EQ(screen.toasts.last(), u"Not sent"_s);
}

TEST(ChatNotice, SaysWhoWroteAndWhat) {
  const data::ChatAttachment photo{.mimeType = u"image/png"_s}, song{.mimeType = u"audio/ogg"_s};
  const std::pair<data::ChatMessageModel, QString> cases[] = {
      {{.senderName = u"Ann"_s, .content = u"hi @[Ben](u:2)\n there"_s}, u"Ann: hi @Ben there"_s},
      {{.senderName = u"Ann"_s, .content = QString(139, u'a') + u"👍🏽👍🏽"_s},
       u"Ann: "_s + QString(139, u'a') + u"👍🏽…"_s},
      {{.senderName = u"Ann"_s, .attachments = {photo}}, u"Ann: Photo"_s},
      {{.senderName = u"Ann"_s, .content = u"hi"_s, .attachments = {song, photo}},
       u"Ann: Audio · hi"_s},
      {{.senderName = {}, .recipientChatId = u"u:1"_s, .content = u" "_s},
       u"Participant · Message privately: New messages"_s}};
  for (const auto& [message, notice] : cases) EXPECT_EQ(chatNotice(message), notice);
}

}  // namespace
