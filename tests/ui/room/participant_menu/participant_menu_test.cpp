#include "providers/devices/local_media_control.h"
#include "providers/meetings/meeting_details.h"
#include "providers/signals/co_hosts.h"
#include "testing/meeting.h"
#include "ui/room/participant_menu/participant_actions.h"
#include "ui/room/participant_menu/participant_menu_model.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Menu = ParticipantMenuModel;

class ParticipantMenuTest : public testing_kit::Meeting {
 protected:
  void enter(bool asHost, media::Participant other = {.identity = u"42-a"_s, .name = u"Ben"_s}) {
    token["host"] = asHost;
    join();
    client->room->join(other);
    settle();
    identity = other.identity;
    menu.setProperty("meetingId", u"m1"_s);
    menu.setProperty("identity", identity);
    menu.startWith(container);
  }
  QList<int> offered(bool usableOnly = false) const {
    QList<int> result;
    for (const auto& entry : menu.entries()) {
      const auto row = entry.toMap();
      if (row.contains(u"value"_s) && (!usableOnly || row[u"enabled"_s].toBool()))
        result += row[u"value"_s].toInt();
    }
    return result;
  }

  QString identity;
  Menu menu;
};

TEST_F(ParticipantMenuTest, AHostMayDoMoreThanAGuest) {
  enter(true);
  EXPECT_EQ(offered(),
            (QList<int>{Menu::ToggleTargetMic, Menu::ToggleTargetCamera, Menu::Chat,
                        Menu::TogglePin, Menu::MakeCoHost, Menu::AllowLocalRecording, Menu::Kick}));
  menu.setProperty("includeMediaItems", false);
  EXPECT_FALSE(offered().contains(Menu::ToggleTargetMic));
}

TEST_F(ParticipantMenuTest, AGuestMayChatAndPin) {
  enter(false);
  EXPECT_EQ(offered(), (QList<int>{Menu::Chat, Menu::TogglePin}));
}

TEST_F(ParticipantMenuTest, OffersTheChatWithThoseWhomTheUserMayWriteTo) {
  QString permission;
  service->answer = [&permission, others = service->answer](const core::HttpRequest& call) {
    if (!call.path.endsWith(u"/meetings/m1")) return others(call);
    return fake_service::FakeSender::json(200, {{"id", 1},
                                                {"meetingUuid", "m1"},
                                                {"title", "Sync"},
                                                {"hostUserId", 7},
                                                {"hostUsername", "ada"},
                                                {"meetingStatus", "STARTED"},
                                                {"chatPermission", permission}});
  };
  enter(false);
  const QString host = u"7-a"_s, coHost = u"8-a"_s, guest = u"guest-1"_s, phone = u"sip_1"_s;
  client->room->join({.identity = host, .metadata = uR"({"role":"host"})"_s});
  for (const auto& one : {coHost, guest, phone}) client->room->join({.identity = one});
  const auto coHosts = container.holder(providers::coHostProvider);
  coHosts->grant(coHost);
  settle();
  const auto offeredWith = [&] {
    QStringList people;
    for (const auto& one : {host, coHost, guest, phone}) {
      menu.setProperty("identity", one);
      if (offered().contains(Menu::Chat)) people += one;
    }
    return people;
  };
  const auto used = container.keep(providers::meetingDetailsNotifierProvider(u"m1"_s));
  const auto details = container.holder(providers::meetingDetailsNotifierProvider(u"m1"_s));
  const std::pair<QString, QStringList> cases[] = {{u"EVERYONE"_s, {host, coHost, guest}},
                                                   {u"HOSTS_ONLY"_s, {host, coHost}},
                                                   {u"GROUP_ONLY"_s, {}},
                                                   {u"NO_ONE"_s, {}}};
  for (const auto& [allowed, people] : cases) {
    permission = allowed;
    testing_kit::await(details->loadMeetingDetails());
    EXPECT_EQ(offeredWith(), people) << allowed.toStdString();
  }
  coHosts->grant(u"me"_s);
  EXPECT_EQ(offeredWith(), (QStringList{host, coHost, guest}));
}

TEST_F(ParticipantMenuTest, TheHostHimselfCannotBeMadeCoHost) {
  enter(true, {.identity = u"42-a"_s, .metadata = uR"({"role":"host"})"_s});
  EXPECT_FALSE(offered().contains(Menu::MakeCoHost));
  EXPECT_FALSE(offered().contains(Menu::AllowLocalRecording));
  EXPECT_TRUE(offered().contains(Menu::Kick));
}

TEST_F(ParticipantMenuTest, MutingSomebodySaysHowItWent) {
  enter(true);
  client->room->offer(
      identity,
      {.sid = u"mic"_s, .kind = media::TrackKind::audio, .source = media::TrackSource::microphone});
  settle();
  menu.choose(Menu::ToggleTargetMic);
  settle();
  EXPECT_EQ(Toasts::instance().message(), u"Ben has been muted"_s);

  service->answer = [](const core::HttpRequest&) {
    return fake_service::FakeSender::json(403, {{"message", "no"}});
  };
  menu.choose(Menu::ToggleTargetMic);
  settle();
  EXPECT_EQ(Toasts::instance().message(), u"Failed to mute Ben"_s);
}

TEST_F(ParticipantMenuTest, WhoMaySpeakNowhereIsNotAsked) {
  media::Participant silent{.identity = u"42-a"_s, .name = u"Ben"_s};
  silent.permissions.canPublish = false;
  enter(true, silent);
  client->calls().clear();
  menu.choose(Menu::ToggleTargetMic);
  settle();
  EXPECT_EQ(called(u"sendData"_s), 0);
}

TEST_F(ParticipantMenuTest, OnesOwnMenuFollowsWhatIsAllowed) {
  enter(false);
  menu.setProperty("identity", u"me"_s);
  EXPECT_TRUE(offered(true).contains(Menu::ToggleMic));
  client->room->permit({.canPublish = false});
  settle();
  EXPECT_TRUE(offered().contains(Menu::ToggleMic));
  EXPECT_FALSE(offered(true).contains(Menu::ToggleMic));
  EXPECT_FALSE(offered().contains(Menu::EditProfilePicture));  // nobody is signed in
}

TEST_F(ParticipantMenuTest, AnOpenMenuDoesWhatItSays) {
  enter(false);
  menu.setProperty("identity", u"me"_s);
  const auto control = container.read(providers::localMediaControlProvider);
  testing_kit::await(control->setMicrophoneEnabled(true));
  menu.entries();
  testing_kit::await(control->setMicrophoneEnabled(false));  // the host was faster
  menu.choose(Menu::ToggleMic);
  settle();
  EXPECT_FALSE(state().isMicrophoneEnabled());
}

TEST_F(ParticipantMenuTest, ANewNameIsAskedForAndTold) {
  enter(false);
  QPointer<ModalRequest> question;
  const auto asked =
      QObject::connect(&Modals::instance(), &Modals::requested, [&](ModalRequest* request) {
        request->claim();
        question = request;
      });
  for (const bool answers : {false, true}) {
    container.read(participantActionsProvider)->rename(u"Ann"_s).detach();
    settle();
    ASSERT_TRUE(question);
    service->calls.clear();
    question->finish(answers ? QVariant(u"Beatrix"_s) : QVariant());
    question->release();
    settle();
    ASSERT_EQ(service->calls.size(), answers ? 1 : 0);
  }
  QObject::disconnect(asked);
  EXPECT_TRUE(service->calls[0].path.contains(u"/me"_s));
  EXPECT_EQ(std::get<kit::Json>(service->calls[0].body), kit::Json({{"name", "Beatrix"}}));
}

TEST_F(ParticipantMenuTest, WhoHasLeftHasNoMenu) {
  enter(true);
  client->room->leave(identity);
  settle();
  EXPECT_TRUE(menu.entries().isEmpty());
  menu.choose(Menu::Kick);
}

}  // namespace
}  // namespace ui
