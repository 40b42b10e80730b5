#include "providers/account/account_service.h"
#include "ui/personal_room/personal_room_model.h"
#include "ui/personal_room/personal_room_settings_model.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using namespace testing_kit;
using fake_service::FakeSender;
using kit::Json;

namespace ui {
namespace {

const QString number = u"8412000012345678"_s;

class PersonalRoomTest : public account_test::Account {
 protected:
  PersonalRoomTest() {
    signIn(u"ana"_s);
    service->calls.clear();
  }

  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (call.path == refused) return FakeSender::json(409, {{"message", "Taken"}});
    if (call.path == u"/auth/login") {
      auto session = account_test::sessionJson(u"ana"_s);
      session["data"]["user"]["personalMeetingId"] = room["meetingUuid"];
      return FakeSender::json(200, session);
    }
    if (call.path == u"/users/profile") {
      auto user = account_test::userJson(u"ana"_s);
      user["personalMeetingId"] = room["meetingUuid"];
      return FakeSender::json(200, {{"user", user}});
    }
    if (call.path == u"/public/config")
      return FakeSender::json(200, {{"dialInNumbers", {"+49 30 555 010"}}});
    if (call.path.endsWith(u"/livekit/participants"_s))
      return FakeSender::json(200, {{"roster", people}});
    if (call.method == "PUT") room.update(std::get<Json>(call.body));
    if (call.path == u"/meetings/personal/meeting-id")
      room["meetingUuid"] = std::get<Json>(call.body)["meetingId"];
    return FakeSender::json(200, {{"meeting", room}});
  }
  // What was changed, in its order.
  QStringList changes() const {
    QStringList paths;
    for (const auto& call : service->calls)
      if (call.method == "PUT") paths += call.path;
    return paths;
  }

  Json room{{"id", 9},
            {"meetingUuid", number.toStdString()},
            {"title", "Ada's room"},
            {"hostUserId", 1},
            {"hostUsername", "ada"},
            {"meetingStatus", "SCHEDULED"},
            {"isPersonal", true},
            {"scheduledStartTime", "2026-03-01T10:00:00Z"},
            {"scheduledEndTime", "2026-03-01T11:00:00Z"}};
  Json people = Json::array();
  QString refused;
};

TEST_F(PersonalRoomTest, TellsWhetherSomebodyIsInThere) {
  room.update({{"meetingStatus", "STARTED"}, {"dialInEnabled", true}, {"dialInPin", "77"}});
  PersonalRoomModel model;
  model.startWith(container);
  ASSERT_TRUE(waitUntil([&] { return !model.loading() && !model.dialInNumbers().isEmpty(); }));
  EXPECT_EQ(model.number(), u"8412 0000 1234 5678"_s);
  EXPECT_EQ(model.phonePin(), u"77"_s);
  EXPECT_FALSE(model.occupied());
  people += {{"name", "Ben"}};
  clock->advance(10s);
  EXPECT_TRUE(waitUntil([&] { return model.occupied(); }));

  room.update({{"meetingStatus", "SCHEDULED"}, {"dialInPin", nullptr}});
  model.reload();
  EXPECT_TRUE(waitUntil([&] { return !model.occupied(); }));
  EXPECT_TRUE(model.dialInNumbers().isEmpty()) << "there is no PIN to call in with";
  deliverEvents();
  const auto calls = service->calls.size();
  clock->advance(1min);
  EXPECT_EQ(service->calls.size(), calls) << "nobody can be in a room that is closed";
}

TEST_F(PersonalRoomTest, TheSettingsBeginWithWhatTheServiceHasNow) {
  PersonalRoomModel page;
  page.startWith(container);
  ASSERT_TRUE(waitUntil([&] { return !page.loading(); }));
  room["waitingRoomEnabled"] = true;
  PersonalRoomSettingsModel form;
  form.startWith(container);
  ASSERT_TRUE(waitUntil([&] { return form.ready(); }));
  EXPECT_TRUE(form.waitingRoom()->as<bool>());
}

class RoomSettings : public PersonalRoomTest {
 protected:
  void SetUp() override {
    model.startWith(container);
    ASSERT_TRUE(waitUntil([&] { return model.ready(); }));
  }
  void save() {
    model.save();
    EXPECT_TRUE(waitUntil([&] { return !model.busy(); }));
  }
  PersonalRoomSettingsModel model;
};

TEST_F(RoomSettings, NothingWrongIsSent) {
  for (const auto& wrong : {u"0412000012345678"_s, u"841200001234567"_s, u"84120000123456789"_s}) {
    model.number()->setText(wrong);
    save();
    EXPECT_FALSE(model.number()->error().isEmpty()) << wrong.toStdString();
  }
  model.number()->setText(number);
  model.usesPasscode()->setValue(true);
  model.passcode()->setText(u" 12 "_s);
  save();
  EXPECT_FALSE(model.passcode()->error().isEmpty());
  EXPECT_TRUE(changes().isEmpty());

  model.usesPasscode()->setValue(false);
  save();
  EXPECT_EQ(changes(), QStringList{u"/meetings/"_s + number});
  EXPECT_FALSE(room.contains("meetingPassword")) << "a passcode that is off stays here";
}

TEST_F(RoomSettings, WhatIsChangedElsewhereMeanwhileStays) {
  room.update({{"isPasswordProtected", true}, {"waitingRoomEnabled", true}});
  model.muteOnEntry()->choose(true);
  model.participantChat()->choose(false);
  const auto chooseOtherwise = [&](bool on) {
    for (auto* choice : {model.hostVideo(), model.allowRename()}) choice->choose(on);
  };
  chooseOtherwise(false);
  refused = u"/meetings/"_s + number + u"/chat/permission"_s;
  save();
  EXPECT_EQ(room["hostVideoOn"], false);
  chooseOtherwise(true);
  refused.clear();
  save();
  for (const auto* setting : {"isPasswordProtected", "waitingRoomEnabled", "muteOnEntry",
                              "hostVideoOn", "allowParticipantRename"})
    EXPECT_EQ(room[setting], true) << setting;
}

TEST_F(RoomSettings, ASaveThatWentHalfWayGoesOnFromThere) {
  const QString next = u"9000111122223333"_s;
  model.number()->setText(u"9000 1111 2222 3333"_s);
  model.participantChat()->setValue(false);
  refused = u"/meetings/personal/meeting-id"_s;
  save();
  EXPECT_EQ(model.number()->error(), u"Taken"_s);
  EXPECT_TRUE(model.error().isEmpty());

  refused = u"/meetings/"_s + next;
  model.number()->setText(next);
  save();
  EXPECT_EQ(model.error(), u"Taken"_s);
  EXPECT_EQ(container.read(providers::personalMeetingIdProvider), next);

  refused.clear();
  service->calls.clear();
  save();
  EXPECT_EQ(changes(),
            (QStringList{u"/meetings/"_s + next, u"/meetings/"_s + next + u"/chat/permission"_s}));
  EXPECT_EQ(model.savedNumber(), next);
  EXPECT_EQ(room["chatPermission"], "NO_ONE");
}

}  // namespace
}  // namespace ui
