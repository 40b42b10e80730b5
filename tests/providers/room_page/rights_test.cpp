// Every road to an act, and who may take it.
#include "providers/rights/rights.h"
#include "providers/chat/chat_notifier.h"
#include "providers/devices/device_switching.h"
#include "providers/devices/screen_sharing.h"
#include "providers/meetings/meeting_details.h"
#include "providers/recording/cloud_recording.h"
#include "providers/recording/local_recording_controller.h"
#include "providers/room_session/host_ring_provider.h"
#include "providers/room_session/waiting_list.h"
#include "providers/shared_media/shared_media_controller.h"
#include "providers/signals/co_hosts.h"
#include "room_page_test.h"

using namespace room_page_test;
using media::TrackSource;
using enum data::WsEventType;

namespace {

// Who somebody is when he sees the way, and when he takes it.
enum Who { participant, forbidden, coHost, formerCoHost, host };

class Rights : public Page {
 public:
  // For the roads below.
  using Page::container, Page::page, Page::participantEvent, Page::pass, Page::session, Page::state;

  Rights() {
    service->answer = [this, other = service->answer](const core::HttpRequest& call) {
      if (call.path == u"/meetings/m1") return FakeSender::json(200, {{"meeting", meeting}});
      if (call.path == u"/meetings/m1/waiting-room") return FakeSender::json(200, waiting);
      if (call.path.endsWith(u"/attachments")) return FakeSender::json(200, {{"objectKey", "a"}});
      return other(call);
    };
    channels.host.answer(u"mondara/local_recording"_s, [](QString method, QVariant) {
      return answerRecorder(std::move(method));
    });
    container.set(host::messengerProvider, &channels.application);
  }
  ~Rights() override { container.set(host::messengerProvider, nullptr); }

  static kit::Task<QVariant> answerRecorder(QString method) {
    co_return method == u"prepare" ? QVariant(u"/videos/a.mp4"_s) : QVariant(QVariantMap());
  }

  void enterAs(Who who) {
    token["host"] = who == host;
    allow(true);
    enter();
    if (who == coHost || who == formerCoHost) setRole(u"COHOST"_s);
  }
  void become(Who who) {
    if (who == forbidden) forbid();
    if (who == formerCoHost) setRole(u"PARTICIPANT"_s);
  }
  void setRole(const QString& role) {
    participantEvent(roleChanged, {{"liveKitIdentity", "me"}, {"newRole", role}});
  }
  void allow(bool all) {
    meeting["participantScreenShareOn"] = all;
    meeting["allowParticipantRename"] = all;
    meeting["chatPermission"] = all ? "EVERYONE" : "NO_ONE";
  }
  void forbid() {
    allow(false);
    client->room->permit({.canPublish = false});
    meetingEvent(meetingUpdated, Json::object());
  }
  void leave() {
    page.reset();
    await(session->disconnect());
    container.set(preMeetingPreferencesProvider, {});
    container.invalidate(meetingDetailsNotifierProvider(u"m1"_s));
    screen.notices.clear();
    pass(1min);  // who asks without a pause is not heard
  }

  // Whether the service was asked for something that ends so.
  bool asked(const QString& path) const {
    return std::ranges::any_of(service->calls,
                               [&](const auto& call) { return call.path.endsWith(path); });
  }
  template <typename P>
  auto holder(const P& provider) {
    kept.push_back(container.keep(provider));
    return container.holder(provider);
  }
  std::shared_ptr<LocalMediaControl> devices() { return container.read(localMediaControlProvider); }
  std::shared_ptr<ChatNotifier> chat() { return holder(chatNotifierProvider(u"m1"_s)); }
  std::shared_ptr<LocalRecordingController> recorder() {
    return container.holder(localRecordingControllerProvider);
  }
  std::function<void()> beAsked(const QByteArray& kind) {
    client->room->join({.sid = u"PA_9"_s, .identity = u"ann"_s, .name = u"Ann"_s});
    client->room->send(u"ann"_s, u"request"_s, R"({"t":"req","k":")" + kind + R"("})");
    settle();
    return lastOffer();
  }
  // What a notice offers can be pressed later.
  std::function<void()> lastOffer() const { return screen.notices.last().primary->run; }

  Json meeting = runningMeeting();
  Json waiting{{"waitingParticipants", {{{"participantKey", "g:1"}, {"participantName", "Dee"}}}}};
  host::MethodChannels channels;
  std::vector<kit::Subscription> kept;
  qsizetype written = 0;  // messages in the chat before the step
};

using Step = std::function<void()>;

struct Road {
  const char* name;
  bool isForHosts;
  // Finds the way while it is open, and answers with the step itself.
  std::function<Step(Rights&)> find;
  std::function<bool(Rights&)> isTaken;
};

// Who may not is told so, which no road lets fall through.
void go(kit::Task<> task) { kit::spawn(std::move(task), u"[test] a step"_s); }

const auto speaks = [](Rights& t) { return t.state().isMicrophoneEnabled(); };
const auto films = [](Rights& t) { return t.state().isCameraEnabled(); };
const auto writes = [](Rights& t) { return t.chat()->state().messages.size() > t.written; };
const auto calls = [](const char* path) {
  return [path = QString::fromLatin1(path)](Rights& t) { return t.asked(path); };
};

const Road roads[] = {
    {"the microphone's button", false,
     [](Rights& t) { return [&] { go(t.devices()->setMicrophoneEnabled(true)); }; }, speaks},
    {"the small window's microphone", false,
     [](Rights& t) { return [&] { go(t.devices()->toggleMicrophone()); }; }, speaks},
    {"the space bar", false,
     [](Rights& t) {
       return [&] {
         t.page->pushToTalk.press();
         t.pass(1s);
       };
     },
     speaks},
    {"The host muted your microphone: Unmute", false,
     [](Rights& t) {
       kit::happened(t.container, mutedByHostProvider);
       return t.lastOffer();
     },
     speaks},
    {"Ann asked you to unmute: Unmute", false, [](Rights& t) { return t.beAsked("audio"); },
     speaks},
    {"Ann asked you to start your video: Start", false,
     [](Rights& t) { return t.beAsked("video"); }, films},
    {"the camera's button", false,
     [](Rights& t) { return [&] { go(t.devices()->setCameraEnabled(true)); }; }, films},
    {"the small window's camera", false,
     [](Rights& t) { return [&] { go(t.devices()->toggleCamera()); }; }, films},
    {"sharing the screen", false,
     [](Rights& t) {
       return [&] {
         go(t.container.read(screenSharingProvider)->setScreenShareEnabled(true, u"w1"_s));
       };
     },
     [](Rights& t) { return t.state().isScreenShareEnabled(); }},
    {"another name", false,
     [](Rights& t) { return [&] { go(t.session->updateDisplayName(u"Eve"_s)); }; },
     calls("/rename")},
    {"a message", false, [](Rights& t) { return [&] { t.chat()->send({.text = u"hi"_s}); }; },
     writes},
    {"a file", false,
     [](Rights& t) { return [&] { go(t.chat()->sendFiles({{.name = u"a"_s}}, {})); }; }, writes},
    {"a recording on this device", true,
     [](Rights& t) { return [&] { go(t.recorder()->start(u"m1"_s, {})); }; },
     calls("/local-recording/start")},
    {"a recording in the cloud", true,
     [](Rights& t) { return [&] { changeCloudRecording(t.container, u"m1"_s, true).detach(); }; },
     calls("/recording/start")},
    {"Dee waits: Admit", true,
     [](Rights& t) {
       return [list = t.holder(waitingRoomParticipantsNotifierProvider)] {
         go(list->admit(u"g:1"_s));
       };
     },
     calls("/waiting-room/admit")},
    {"ringing somebody", true,
     [](Rights& t) {
       return [ringing = t.holder(ringHostProvider(u"m1"_s))] { go(ringing->ring(u"u:9"_s)); };
     },
     calls("/ring")},
    {"pinning a message", true, [](Rights& t) { return [&] { go(t.chat()->togglePin(7, true)); }; },
     calls("/pin")},
};

TEST_F(Rights, EveryRoadAsksWhenItIsTaken) {
  const std::pair<Who, const char*> people[] = {{participant, "a participant"},
                                                {forbidden, "one who may nothing"},
                                                {coHost, "a co-host"},
                                                {formerCoHost, "a former co-host"},
                                                {host, "the host"}};
  for (const auto& road : roads)
    for (const auto& [who, name] : people) {
      SCOPED_TRACE(road.name + std::string(", taken by ") + name);
      enterAs(who);
      const Step step = road.find(*this);
      settle();
      become(who);
      service->calls.clear();
      written = chat()->state().messages.size();
      step();
      settle();
      EXPECT_EQ(road.isTaken(*this),
                road.isForHosts ? who == coHost || who == host : who != forbidden);
      leave();
    }
}

// The host forbids it while a device is still being opened or its track is on the way.
TEST_F(Rights, WhatIsForbiddenMeanwhileDoesNotGoOnAir) {
  struct Wait {
    const char* call;
    std::function<kit::Task<>(Rights&)> act;
  };
  const auto microphone = [](Rights& t) { return t.devices()->setMicrophoneEnabled(true); };
  const auto camera = [](Rights& t) { return t.devices()->setCameraEnabled(true); };
  const auto screen = [](Rights& t) {
    return t.container.read(screenSharingProvider)->setScreenShareEnabled(true, u"w1"_s);
  };
  const Wait waits[] = {
      {"openMicrophone", microphone}, {"openCamera", camera}, {"openScreen", screen},
      {"publish", microphone},        {"publish", camera},    {"publish", screen}};
  for (const auto& wait : waits) {
    SCOPED_TRACE(wait.call);
    enterAs(participant);
    const auto held = client->holdNext(QString::fromLatin1(wait.call));
    go(wait.act(*this));
    settle();
    forbid();
    held.complete();
    settle();
    EXPECT_FALSE(speaks(*this) || films(*this) || state().isScreenShareEnabled());
    EXPECT_TRUE(this->screen.notices.isEmpty() && this->screen.toasts.isEmpty());
    EXPECT_EQ(client->capturing(media::TrackKind::audio), 0);
    EXPECT_EQ(client->capturing(media::TrackKind::video), 0);
    client->room->permit({});
    pass(1min);
    EXPECT_EQ(client->capturing(media::TrackKind::audio), 0) << "nothing comes back by itself";
    leave();
  }
}

TEST_F(Rights, ADeviceThatIsForbiddenCanBeChosenForLater) {
  enterAs(participant);
  await(devices()->setMicrophoneEnabled(true));
  forbid();
  const auto switching = container.read(deviceSwitchingProvider);
  EXPECT_THROW(await(switching->switchMicrophoneDevice(u"other"_s)), NotAllowed);
  client->room->permit({});
  await(devices()->setMicrophoneEnabled(true));
  EXPECT_EQ(client->calls().filter(u"openMicrophone"_s).last(), u"openMicrophone other"_s);
}

TEST_F(Rights, ABanSaysWhatItEnds) {
  enterAs(participant);
  await(container.read(screenSharingProvider)->setScreenShareEnabled(true, u"w1"_s));
  await(devices()->setMicrophoneEnabled(true));
  await(devices()->setCameraEnabled(true));
  for (int i = 0; i < 2; ++i) {
    forbid();
    EXPECT_FALSE(state().isScreenShareEnabled());
    EXPECT_EQ(screen.told, QStringList{u"Your screen is no longer shared"_s});
    ASSERT_EQ(screen.notices.size(), 1);
    EXPECT_EQ(screen.notices.first().text, u"The host muted your microphone"_s);
    EXPECT_FALSE(screen.notices.first().primary);
    EXPECT_EQ(screen.toasts, QStringList{u"The host has disabled participant video."_s});
    client->room->permit({});
  }
}

TEST_F(Rights, WhoIsMutedAndForbiddenToSpeakAtOnceReadsIt) {
  enterAs(participant);
  await(devices()->setMicrophoneEnabled(true));
  client->room->muteOwn(TrackSource::microphone);
  forbid();
  ASSERT_EQ(screen.notices.size(), 1);
  EXPECT_EQ(screen.notices.first().text, u"The host muted your microphone"_s);
}

// Of two who share at the same moment one stays, in both programs the same.
TEST_F(Rights, OnlyOneOfTwoSharesThatBeginTogetherStays) {
  struct Case {
    QString other;
    kit::Duration later;
    bool stays;
  };
  for (const auto& one :
       {Case{u"ann"_s, 0s, false}, Case{u"zoe"_s, 0s, true}, Case{u"ann"_s, 1min, true}}) {
    SCOPED_TRACE(one.other.toStdString());
    enterAs(participant);
    client->room->join({.sid = u"PA_1"_s, .identity = one.other, .name = u"Somebody"_s});
    await(container.read(screenSharingProvider)->setScreenShareEnabled(true, u"w1"_s));
    pass(one.later);
    client->room->offer(
        one.other,
        {.sid = u"screen"_s, .kind = media::TrackKind::video, .source = TrackSource::screenShare});
    settle();
    EXPECT_EQ(state().isScreenShareEnabled(), one.stays);
    leave();
  }
}

TEST_F(Rights, WhoLosesTheRightWhileHeRecordsHasHisFileFinished) {
  enterAs(formerCoHost);
  await(recorder()->start(u"m1"_s, {}));
  EXPECT_TRUE(recorder()->isActive());
  become(formerCoHost);
  EXPECT_FALSE(recorder()->isActive());
  EXPECT_TRUE(asked(u"/local-recording/stop"_s));
}

}  // namespace
