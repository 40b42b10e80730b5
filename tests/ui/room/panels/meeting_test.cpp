#include <QClipboard>
#include <QGuiApplication>

#include "meeting_info_model.h"
#include "meeting_option_model.h"
#include "providers/app/server_config_provider.h"
#include "providers/joining/join_values.h"
#include "providers/meetings/meeting_details.h"
#include "testing/meeting.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using fake_service::FakeSender;

namespace ui {
namespace {

class MeetingPanelTest : public testing_kit::Meeting {
 protected:
  MeetingPanelTest() {
    service->answer = [this](const core::HttpRequest& call) {
      if (call.path.endsWith(u"/participants"_s))
        return FakeSender::json(200, {{"participants", kit::Json::array()}});
      if (call.path.endsWith(u"/config"_s))
        return FakeSender::json(200, {{"dialInNumbers", {"+49 1", "+1 2"}}});
      if (call.method == "PUT") {
        if (refuses) return FakeSender::json(500, {});
        meeting.update(std::get<kit::Json>(call.body));
      }
      return FakeSender::json(200, meeting);
    };
  }
  kit::Subscription open() {
    auto kept = container.keep(providers::meetingDetailsNotifierProvider(u"m1"_s));
    container.read(providers::meetingDetailsNotifierProvider(u"m1"_s));
    container.read(providers::dialInNumbersProvider);
    settle();
    return kept;
  }

  kit::Json meeting{{"id", 1},
                    {"meetingUuid", "m1"},
                    {"title", " Review "},
                    {"hostUserId", 1},
                    {"hostUsername", "ada"},
                    {"hostFirstName", "Ada"},
                    {"hostLastName", "Quill"},
                    {"scheduledStartTime", "2026-03-01T10:00:00Z"},
                    {"scheduledEndTime", "2026-03-01T11:00:00Z"},
                    {"meetingStatus", "STARTED"},
                    {"seriesPublicId", "series"},
                    {"dialInEnabled", true},
                    {"dialInPin", "77"}};
  bool refuses = false;
};

TEST_F(MeetingPanelTest, TheInvitationHasWhatIsKnown) {
  container.set(providers::joinValuesProvider(u"m1"_s), {.passcode = u"typed"_s});
  const auto kept = open();
  const auto copied = [&](const QString& meetingId) {
    MeetingInfoModel model;
    model.setProperty("meetingId", meetingId);
    model.startWith(container);
    model.copyAll();
    return QGuiApplication::clipboard()->text();
  };
  EXPECT_EQ(copied(u"m1"_s).section(u"\nInvite link"_s, 0, 0),
            u"Review\nMeeting ID: series\nPasscode: typed\nDial-in: +49 1\nDial-in: +1 2\n"
            "Phone PIN: 77#"_s);
  EXPECT_TRUE(copied(u"m1"_s).endsWith(u"\nHost: Ada Quill"_s));
  // Nothing is known of another one but its id.
  const QString bare = copied(u"other"_s);
  EXPECT_EQ(bare.count(u'\n'), 2) << bare.toStdString();
}

TEST_F(MeetingPanelTest, OptionsChangeOneAfterTheOtherAndAFailureKeepsTheMeeting) {
  meeting.update({{"isPasswordProtected", true}, {"meetingPassword", ""}});  // which it hides
  MeetingOptionModel model;
  model.setProperty("meetingId", u"m1"_s);
  model.startWith(container);
  const auto kept = open();
  const auto of = [&](int row, const char* role) {
    const auto& rows = *model.permissions()->rows();
    return rows.data(rows.index(row, 0), rows.roleNames().key(role)).toBool();
  };
  const auto isOn = [&](int row) { return of(row, "value"); };
  ASSERT_TRUE(model.isLoaded());
  EXPECT_EQ(model.doors()->rows()->rowCount(), 2);
  ASSERT_TRUE(isOn(2));

  service->calls.clear();
  meeting.update({{"title", "Moved"}, {"hostVideoOn", false}});  // elsewhere
  const auto gate = service->gate.emplace();
  model.permissions()->turn(2, false);
  model.permissions()->turn(1, false);
  model.doors()->turn(0, true);
  EXPECT_EQ(service->calls.size(), 1) << "each sends the whole meeting";
  service->gate.reset();
  gate.complete();
  settle();
  QList<kit::Json> sent;
  for (const auto& call : service->calls)
    if (call.method == "PUT") sent += std::get<kit::Json>(call.body);
  EXPECT_EQ(sent.size(), 3);
  for (const auto& changes : sent)
    EXPECT_FALSE(changes.contains("meetingPassword")) << "it would be gone";
  EXPECT_EQ(meeting["title"], "Moved");
  EXPECT_EQ(meeting["hostVideoOn"], false);
  EXPECT_FALSE(isOn(2));
  EXPECT_FALSE(isOn(1));
  EXPECT_EQ(meeting["waitingRoomEnabled"], true);
  EXPECT_EQ(meeting["participantScreenShareOn"], false);

  refuses = true;
  hideAppToast();
  model.permissions()->turn(1, true);
  settle();
  EXPECT_TRUE(model.isLoaded());
  EXPECT_FALSE(isOn(1));
  EXPECT_EQ(Toasts::instance().message(), u"Couldn't update meeting settings."_s);
  EXPECT_TRUE(container.read(providers::meetingDetailsNotifierProvider(u"m1"_s)).hasData());
}

}  // namespace
}  // namespace ui
