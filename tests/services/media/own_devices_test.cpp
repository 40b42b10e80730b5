// Nobody is heard or seen who has not asked for it since he was last switched off, and what the
// buttons say is what the room holds: whatever happens, in whatever order, on the whole way into a
// meeting, out of it and back.
#include <random>

#include "providers/devices/device_button.h"
#include "services/media/meeting.h"

using namespace devices_test;

namespace {

class OwnDevices : public devices_test::Meeting {
 public:
  // For the things below.
  using Meeting::client, Meeting::switching, Meeting::plug, Meeting::pass, Meeting::session,
      Meeting::clock, Meeting::state, Meeting::settle;

  bool isThere() const { return state().isConnected(); }
  bool isOnAir(Source source) const {
    const auto own = isThere() ? track(source) : nullptr;
    return own && !own->isMuted() && own->isCapturing();
  }
  DeviceButton button(Source source) const { return container.read(deviceButtonProvider(source)); }
  kit::Task<> toggle(Source source) {
    return source == Source::camera ? control->toggleCamera() : control->toggleMicrophone();
  }

  void enter() {
    asked = {{Source::camera, true}, {Source::microphone, true}};
    join(true, true);
    isForbidden = false;
    seen = clock->steadyNow();
  }
  void press(Source source) {
    asked[source] = !button(source).on && !isForbidden;
    seen = clock->steadyNow();
    kit::spawn(toggle(source), u"[test] a press"_s);
  }
  // By a host.
  void mute(Source source, bool muted) {
    if (!isThere() || !track(source)) return;
    if (muted) asked[source] = false;
    client->room->muteOwn(source, muted);
  }
  // The service tells it, also whom the media room has lost.
  void muteAll() {
    asked[Source::microphone] = false;
    control->microphone->overrule();
  }
  void permit(bool allowed) {
    if (!isThere()) return;
    isForbidden = !allowed;
    if (!allowed) asked = {};
    client->room->permit({.canPublish = allowed});
  }
  void cut(bool lost) {
    if (lost && isThere()) return client->room->loseConnection();
    if (lost || !state().isReconnecting()) return;
    judgeAbsence();
    client->room->regainConnection();
  }
  void lose(Source source, bool byOutage) {
    if (!state().isLive()) return;
    if (const auto* const own = client->room->localParticipant().publication(source))
      client->room->withdraw(u"me"_s, own->sid, byOutage);
  }
  // The service stops him on his way back, until he has done what it asks for.
  void isStopped(int status, kit::Json why, std::function<kit::Task<>()> goOn) {
    refusal = FakeSender::json(status, std::move(why));
    comeBack();
    refusal.reset();
    await(goOn());
    isForbidden = false;
  }
  // Longer than the program itself tries to bring him back.
  void judgeAbsence() {
    if (clock->steadyNow() - seen > 84s) asked = {};
  }
  void comeBack() {
    judgeAbsence();
    if (state().isLive())
      cut(true), client->room->joinAnew();
    else
      kit::spawn(session->reconnectToLastMeeting(), u"[test] back"_s), isForbidden = false;
    settle();
  }

  std::map<Source, bool> asked;  // since he was last switched off
  bool isForbidden = false;
  kit::Instant seen;
};

struct Thing {
  const char* name;
  std::function<void(OwnDevices&, Source)> happens;
};

const Thing things[] = {
    {"a press", [](OwnDevices& t, Source one) { t.press(one); }},
    {"a second press", [](OwnDevices& t, Source one) { t.press(one), t.press(one); }},
    {"a host mutes", [](OwnDevices& t, Source one) { t.mute(one, true); }},
    {"a host unmutes", [](OwnDevices& t, Source one) { t.mute(one, false); }},
    {"a host mutes all", [](OwnDevices& t, Source) { t.muteAll(); }},
    {"the right is taken", [](OwnDevices& t, Source) { t.permit(false); }},
    {"the right is given", [](OwnDevices& t, Source) { t.permit(true); }},
    {"the line is cut", [](OwnDevices& t, Source) { t.cut(true); }},
    {"the line is back", [](OwnDevices& t, Source) { t.cut(false); }},
    {"joined anew",
     [](OwnDevices& t, Source one) {
       t.cut(true);
       t.lose(one, true);
       t.comeBack();
     }},
    {"the room is lost",
     [](OwnDevices& t, Source) {
       if (t.state().isLive()) t.client->room->end(media::DisconnectReason::signalClose);
       t.isForbidden = false;
     }},
    {"he comes back", [](OwnDevices& t, Source) { t.comeBack(); }},
    {"he waits to be let in",
     [](OwnDevices& t, Source) {
       t.isStopped(403, {{"message", "waiting_room_required"}, {"waitingRoom", true}}, [&] {
         t.asked = {};
         return t.session->connect(u"m1"_s, u"Ada"_s, std::nullopt);
       });
     }},
    {"he types the passcode",
     [](OwnDevices& t, Source) {
       t.isStopped(403, {{"message", "passcode_required"}},
                   [&] { return t.session->retryJoinWithPasscode(u"1234"_s); });
     }},
    {"he joins here and not on his phone",
     [](OwnDevices& t, Source) {
       t.isStopped(409, {{"message", "already_joined"}, {"deviceLabel", "ios"}},
                   [&] { return t.session->retryJoinWithTakeover(); });
     }},
    {"a minute passes", [](OwnDevices& t, Source) { t.pass(1min); }},
    {"three minutes pass", [](OwnDevices& t, Source) { t.pass(3min); }},
    {"the computer sleeps for an hour",
     [](OwnDevices& t, Source) {
       if (t.isThere()) t.asked = {};
       t.clock->sleep(1h);
       t.pass(2s);
     }},
    {"the device is taken away", [](OwnDevices& t, Source one) { t.lose(one, false); }},
    {"the next device fails",
     [](OwnDevices& t, Source one) {
       t.client->failNext(one == Source::camera ? u"openCamera"_s : u"openMicrophone"_s, u"busy"_s);
     }},
    {"another device is chosen",
     [](OwnDevices& t, Source one) {
       const auto id = QString::number(t.client->calls().size());
       kit::spawn(one == Source::camera ? t.switching->switchCameraDevice(id)
                                        : t.switching->switchMicrophoneDevice(id),
                  u"[test] a choice"_s);
     }},
    {"devices come and go",
     [](OwnDevices& t, Source) { t.plug({mic(u"mic"_s), camera(u"cam"_s)}); }},
    {"some seconds pass", [](OwnDevices& t, Source) { t.pass(4s); }},
};

TEST_F(OwnDevices, AreOnTheAirOnlyWhenAskedFor) {
  for (const bool isHost : {false, true}) {
    token["host"] = isHost;
    enter();
    std::mt19937 order(1);
    QStringList story{isHost ? u"as a host"_s : u"as a participant"_s};
    for (int step = 0; step < 3000; ++step) {
      if (step % 40 == 0) {
        await(session->disconnect());
        enter();
        story += u"by the preview"_s;
      }
      const Thing& thing = things[order() % std::size(things)];
      const Source source = order() % 2 ? Source::camera : Source::microphone;
      story +=
          QString::fromLatin1(thing.name) + (source == Source::camera ? u" (camera)"_s : u""_s);
      thing.happens(*this, source);
      if (isThere()) seen = clock->steadyNow();
      const auto check = [&](bool isSettled) {
        for (const Source one : {Source::camera, Source::microphone}) {
          const bool live = isOnAir(one), on = button(one).on;
          ASSERT_TRUE(!live || (asked[one] && on))
              << story.mid(story.size() - 12).join(u", "_s).toStdString();
          if (isSettled)
            ASSERT_EQ(live, on) << story.mid(story.size() - 12).join(u", "_s).toStdString();
        }
      };
      check(false);
      settle();
      check(false);
      if (step % 8 || !isThere()) continue;
      pass(2min);
      story += u"two minutes pass"_s;
      if (isThere()) seen = clock->steadyNow();
      check(true);
    }
    await(session->disconnect());
  }
}

// Wherever it is pressed, and whatever is under way: the button shows it at once, and it holds.
TEST_F(OwnDevices, EveryPressShowsAndCounts) {
  struct Case {
    const char* during;
    std::function<std::function<void()>(Source)> begin;  // gives how it ends
  };
  const auto opens = [](Source one) {
    return one == Source::camera ? u"openCamera"_s : u"openMicrophone"_s;
  };
  const Case cases[] = {
      {"nothing", [](Source) { return [] {}; }},
      {"an outage",
       [&](Source) {
         cut(true);
         return [&] { cut(false); };
       }},
      {"a change of the device",
       [&](Source one) {
         const auto opened = client->holdNext(opens(one));
         things[std::size(things) - 3].happens(*this, one);
         settle();
         return [opened]() mutable { opened.complete(); };
       }},
      {"a lost room",
       [&](Source) {
         client->room->end(media::DisconnectReason::signalClose);
         return [&] { comeBack(); };
       }},
      {"the device's absence",
       [&](Source one) {
         lose(one, false);
         return [] {};
       }},
  };
  for (const auto& [during, begin] : cases) {
    for (const Source one : {Source::camera, Source::microphone}) {
      for (const int presses : {0, 1, 2, 3}) {
        SCOPED_TRACE(std::string(during) +
                     (one == Source::camera ? ", camera, " : ", microphone, ") +
                     std::to_string(presses));
        enter();
        // Each press that turns it off counts as one, so that a double click does not undo it.
        const int turnedOff = button(one).turnedOff + 2 * ((presses + 1) / 2);
        const auto end = begin(one);
        EXPECT_TRUE(button(one).on);
        for (int i = 0; i < presses; ++i) {
          press(one);
          settle();
          EXPECT_EQ(button(one).on, i % 2 == 1);
        }
        end();
        pass(10s);
        EXPECT_EQ(isOnAir(one), presses % 2 == 0);
        EXPECT_EQ(button(one), (DeviceButton{.on = presses % 2 == 0, .turnedOff = turnedOff}));
        await(session->disconnect());
      }
    }
  }
}

// The media client takes a while to notice it.
TEST_F(OwnDevices, APressHoldsAlsoWhileTheLineIsCutUnnoticed) {
  join(false, false);
  for (const Source one : {Source::camera, Source::microphone}) {
    client->failNext(u"publish"_s, u"track publication timed out"_s);
    press(one);
    settle();
    EXPECT_TRUE(button(one).on);
    EXPECT_FALSE(isOnAir(one));
    pass(10s);
    EXPECT_TRUE(isOnAir(one));
  }
}

TEST_F(OwnDevices, APressThatStaysWithoutEffectIsToldInTheEnd) {
  join(false, false);
  for (const Source one : {Source::camera, Source::microphone}) {
    for (int i = 0; i < 3; ++i) client->failNext(u"publish"_s, u"track publication timed out"_s);
    press(one);
    pass(4s);
    EXPECT_TRUE(button(one).on);
    EXPECT_NE(container.read(notTurnedOnProvider).what, one);
    for (int i = 0; i < 3; ++i) pass(5s);
    EXPECT_FALSE(button(one).on);
    EXPECT_EQ(container.read(notTurnedOnProvider).what, one);
  }
}

// By a key of the keyboard. It is for one device only.
TEST_F(OwnDevices, WhatReplacesAMicrophoneThatTheSystemMutesIsOff) {
  const auto plugIn = [&](std::vector<Device> microphones) {
    microphones.front().isDefault = true;
    microphones.push_back(camera(u"cam"_s));
    plug(std::move(microphones));
  };
  const auto loseRoom = [&] { client->room->end(media::DisconnectReason::signalClose); };
  struct Case {
    const char* what;
    std::function<void()> happens;
    bool isHeard = false;  // once it is unmuted, if it is still there
  };
  const Case cases[] = {
      {"nothing", [] {}, true},
      {"its battery is empty", [&] { plugIn({mic(u"inner"_s)}); }},
      {"another one is chosen",
       [&] { kit::spawn(switching->switchMicrophoneDevice(u"inner"_s), u"[test] a choice"_s); }},
      {"the room is lost for a moment", [&] { loseRoom(), comeBack(); }, true},
      {"its battery is empty while the room is lost",
       [&] { loseRoom(), plugIn({mic(u"inner"_s)}), comeBack(); }},
      {"it does not open when he is back",
       [&] {
         loseRoom();
         for (int i = 0; i < 2; ++i) client->failNext(u"openMicrophone"_s, u"busy"_s);
         comeBack();
         pass(1s);
       }},
  };
  Device muted = mic(u"mic"_s);
  muted.muted = true;

  // He waits to be let in.
  plugIn({mic(u"inner"_s), mic(u"mic"_s)});
  container.set(preMeetingPreferencesProvider, {.micEnabled = true, .micDeviceId = u"mic"_s});
  plugIn({mic(u"inner"_s), muted});
  plugIn({mic(u"inner"_s)});
  await(session->connect(u"m1"_s, u"Ada"_s, std::nullopt));
  pass(1s);
  EXPECT_FALSE(isOnAir(Source::microphone));

  for (const auto& [what, happens, isHeard] : cases) {
    SCOPED_TRACE(what);
    container.set(explicitDeviceChoiceProvider, {});
    plugIn({mic(u"inner"_s), mic(u"mic"_s)});
    enter();
    plugIn({mic(u"inner"_s), muted});
    EXPECT_FALSE(button(Source::microphone).on);
    happens();
    plugIn({mic(u"inner"_s), mic(u"mic"_s)});
    pass(10s);
    EXPECT_EQ(isOnAir(Source::microphone), isHeard);
    EXPECT_EQ(button(Source::microphone).on, isHeard);
    await(session->disconnect());
  }
}

}  // namespace
