// Nobody is heard or seen who has not asked for it since he was last switched off, and what the
// buttons say is what the room holds: whatever happens, in whatever order.
#include <random>

#include "providers/devices/device_button.h"
#include "services/media/meeting.h"

using namespace devices_test;

namespace {

class OwnDevices : public devices_test::Meeting {
 public:
  // For the things below.
  using Meeting::client, Meeting::switching, Meeting::plug, Meeting::pass;

  bool isOnAir(Source source) const {
    const auto own = track(source);
    return own && !own->isMuted() && own->isCapturing();
  }
  DeviceButton button(Source source) const { return container.read(deviceButtonProvider(source)); }

  void enter() {
    asked = {{Source::camera, true}, {Source::microphone, true}};
    join(true, true);
    isForbidden = isCut = false;
  }
  void press(Source source) {
    const bool on =
        !(source == Source::camera ? control->camera->isWanted() : control->microphone->isWanted());
    asked[source] = on && !isForbidden;
    kit::spawn(source == Source::camera ? control->setCameraEnabled(on)
                                        : control->setMicrophoneEnabled(on),
               u"[test] a press"_s);
  }
  // By a host.
  void mute(Source source, bool muted) {
    if (!track(source) || isCut) return;
    if (muted) asked[source] = false;
    client->room->muteOwn(source, muted);
  }
  void permit(bool allowed) {
    if (isCut) return;
    isForbidden = !allowed;
    if (!allowed) asked = {};
    client->room->permit({.canPublish = allowed});
  }
  void cut(bool lost) {
    if (std::exchange(isCut, lost) == lost) return;
    if (lost)
      client->room->loseConnection();
    else
      client->room->regainConnection();
  }
  void lose(Source source, bool byOutage) {
    if (const auto* const own = client->room->localParticipant().publication(source))
      client->room->withdraw(u"me"_s, own->sid, byOutage);
  }

  std::map<Source, bool> asked;  // since he was last switched off
  bool isForbidden = false, isCut = false;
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
    {"the right is taken", [](OwnDevices& t, Source) { t.permit(false); }},
    {"the right is given", [](OwnDevices& t, Source) { t.permit(true); }},
    {"the line is cut", [](OwnDevices& t, Source) { t.cut(true); }},
    {"the line is back", [](OwnDevices& t, Source) { t.cut(false); }},
    {"joined anew",
     [](OwnDevices& t, Source one) {
       t.cut(true);
       t.lose(one, true);
       t.client->room->joinAnew();
       t.isCut = false;  // the service lets him stay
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
     [](OwnDevices& t, Source) {
       t.plug({mic(u"mic"_s), camera(u"cam"_s)});
     }},
    {"some seconds pass", [](OwnDevices& t, Source) { t.pass(4s); }},
};

TEST_F(OwnDevices, AreOnTheAirOnlyWhenAskedFor) {
  for (const bool isHost : {false, true}) {
    token["host"] = isHost;
    enter();
    std::mt19937 order(1);
    QStringList story{isHost ? u"as a host"_s : u"as a participant"_s};
    for (int step = 0; step < 3000; ++step) {
      if (!state().isLive()) enter();
      const Thing& thing = things[order() % std::size(things)];
      const Source source = order() % 2 ? Source::camera : Source::microphone;
      story +=
          QString::fromLatin1(thing.name) + (source == Source::camera ? u" (camera)"_s : u""_s);
      thing.happens(*this, source);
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
      if (step % 8 || isCut) continue;
      pass(2min);
      story += u"two minutes pass"_s;
      check(true);
    }
    await(session->disconnect());
  }
}

}  // namespace
