#include <QSignalSpy>

#include "absent_people_model.h"
#include "participants_model.h"
#include "providers/room_session/waiting_list.h"
#include "providers/signals/co_hosts.h"
#include "testing/meeting.h"
#include "ui/devices/room_media_switches.h"
#include "ui/room/participant_menu/participant_menu_model.h"
#include "ui/widgets/toasts.h"
#include "waiting_people_model.h"

using namespace Qt::StringLiterals;
using fake_service::FakeSender;

namespace ui {
namespace {

using media::TrackSource;
using enum ParticipantMediaAction;

class PanelTest : public testing_kit::Meeting {
 protected:
  void enter(int others, bool host = false) {
    token["host"] = host;
    join();
    for (int i = 1; i <= others; ++i) {
      const QString id = QString::number(i);
      client->room->join({.sid = u"PA_"_s + id, .identity = id, .name = u"Person "_s + id});
      client->room->offer(id, {.sid = u"mic"_s + id, .source = TrackSource::microphone});
    }
    settle();
    model.setProperty("meetingId", u"m1"_s);
    model.startWith(container);
    settle();
  }
  const PanelPerson& row(int index) { return model.people()->rows()[index]; }

  ParticipantsModel model;
};

TEST_F(PanelTest, OneOfThreeHundredChangesAlone) {
  enter(300);
  ASSERT_EQ(model.people()->rowCount({}), 301);
  QSignalSpy changes(model.people(), &QAbstractItemModel::dataChanged);
  QSignalSpy rebuilt(model.people(), &QAbstractItemModel::rowsInserted);
  client->room->speak({u"200"_s});
  settle();
  ASSERT_EQ(changes.count(), 1);
  EXPECT_EQ(changes[0][0].toModelIndex().row(), 200);
  EXPECT_EQ(rebuilt.count(), 0);
}

TEST(PanelPerson, OffersWhatTheUserMayDo) {
  struct Case {
    bool isLocal, asHost, on, allowed;
    ParticipantMediaAction expected;
  };
  for (const auto& one : {Case{true, false, true, false, toggleSelf},
                          {true, false, false, true, toggleSelf},
                          {true, false, false, false, none},
                          {false, true, true, false, turnOff},
                          {false, true, false, true, requestOn},
                          {false, true, false, false, none},
                          {false, false, true, true, none}}) {
    media::Participant person{.identity = u"x"_s, .isLocal = one.isLocal};
    person.permissions.canPublish = one.allowed;
    person.publications = {{.source = TrackSource::microphone, .muted = !one.on}};
    const auto row = describePerson(
        person,
        {.actsAsHost = one.asHost, .microphone = {.on = one.on, .allowed = one.on || one.allowed}});
    EXPECT_EQ(row.microphoneAction, one.expected)
        << one.isLocal << one.asHost << one.on << one.allowed;
    EXPECT_EQ(row.microphoneTip.isEmpty(), one.expected == none);
  }
}

// Telephones and other programs name their tracks as they like, and a film that is shared is no
// voice.
TEST(PanelPerson, SaysOfDevicesWhatIsSeenAndHeard) {
  using enum media::TrackKind;
  using enum TrackSource;
  struct Case {
    std::vector<media::Publication> sent;
    bool speaks, films;
  };
  for (const auto& one :
       {Case{{{.kind = audio}, {.kind = video}}, true, true},
        {{{.kind = audio, .source = screenShareAudio}, {.kind = video, .source = screenShare}}},
        {{{.kind = video, .source = camera, .muted = true}, {.kind = video, .source = camera}},
         false,
         true}}) {
    const auto row = describePerson({.identity = u"x"_s, .publications = one.sent}, {});
    EXPECT_EQ(row.microphoneOn, one.speaks) << one.sent.size();
    EXPECT_EQ(row.cameraOn, one.films) << one.sent.size();
  }
}

// The bar, the small window and the settings have the same button.
TEST_F(PanelTest, SaysOfTheUserWhatEveryOtherPlaceSays) {
  enter(0);
  RoomMediaSwitches button;
  button.startWith(container);
  ParticipantMenuModel menu;
  menu.setProperty("meetingId", u"m1"_s);
  menu.setProperty("identity", u"me"_s);
  menu.startWith(container);
  const auto expectAll = [&](bool on, const char* when) {
    settle();
    EXPECT_EQ(button.isMicrophoneOn(), on) << when;
    EXPECT_EQ(row(0).microphoneOn, on) << when;
    EXPECT_EQ(menu.entries().first().toMap()[u"text"_s],
              on ? u"Mute my audio"_s : u"Unmute my audio"_s)
        << when;
  };
  const auto press = [&] { model.pressMicrophone(row(0).identity); };
  expectAll(false, "at the beginning");
  const auto opened = client->holdNext(u"openMicrophone"_s);
  press();
  expectAll(true, "while it opens");
  opened.complete();
  expectAll(true, "on the air");
  const auto* const own = client->room->localParticipant().publication(TrackSource::microphone);
  client->room->withdraw(u"me"_s, own->sid);
  expectAll(true, "gone, and back in a moment");
  press();
  expectAll(false, "pressed meanwhile");
  client->room->loseConnection();
  press();
  expectAll(true, "pressed in an outage");
}

TEST_F(PanelTest, FollowsRolesAndPermissionsWhileItIsOpen) {
  enter(1);
  EXPECT_EQ(row(0).microphoneAction, toggleSelf);
  client->room->permit({.canPublish = false});
  settle();
  EXPECT_EQ(row(0).microphoneAction, none);
  container.holder(providers::coHostProvider)->grant(u"1"_s);
  container.holder(providers::coHostProvider)->grant(u"me"_s);
  settle();
  EXPECT_EQ(row(1).badge, u"Co-host"_s);
  EXPECT_TRUE(model.actsAsHost());
  EXPECT_EQ(row(1).microphoneAction, turnOff);
}

TEST_F(PanelTest, WhoCouldNotBeLetInWaitsAgainAndTheHostIsTold) {
  enter(0, true);
  bool refuses = true;
  service->answer = [&](const core::HttpRequest& call) {
    if (call.path.endsWith(u"/admit"_s) && refuses) return FakeSender::json(500, {});
    return FakeSender::json(
        200, {{"waitingParticipants", {{{"participantKey", "g:1"}, {"participantName", "Kim"}}}}});
  };
  testing_kit::await(
      container.holder(providers::waitingRoomParticipantsNotifierProvider)->start(u"m1"_s));
  WaitingPeopleModel waiting;
  waiting.startWith(container);
  ASSERT_EQ(waiting.people()->rowCount(), 1);
  hideAppToast();
  const auto gate = service->gate.emplace();
  waiting.admit(u"g:1"_s);
  EXPECT_EQ(waiting.people()->rowCount(), 0);
  gate.complete();
  settle();
  EXPECT_EQ(waiting.people()->rowCount(), 1);
  EXPECT_TRUE(Toasts::instance().isVisible());
  refuses = false;
  waiting.admit(u"g:1"_s);
  settle();
  EXPECT_EQ(waiting.people()->rowCount(), 0);
}

}  // namespace
}  // namespace ui
