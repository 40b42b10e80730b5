#include <QClipboard>
#include <QGuiApplication>

#include "media/frames.h"
#include "providers/joining/join_values.h"
#include "providers/meetings/meeting_details.h"
#include "services/codes/qr_codes.h"
#include "testing/meeting.h"
#include "ui/meeting_share/invitation.h"
#include "ui/meeting_share/phone_pin.h"
#include "ui/meeting_share/share_dialog.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using testing_kit::rest;
using testing_kit::waitUntil;

namespace ui {
namespace {

QString copied() { return QGuiApplication::clipboard()->text(); }

data::MeetingModel meetingWith(const QString& passcode, const QString& pin) {
  data::MeetingModel meeting;
  meeting.meetingUuid = u"m1"_s;
  meeting.title = u"Review"_s;
  meeting.isPasswordProtected = true;
  meeting.meetingPassword = passcode;
  meeting.dialInEnabled = true;
  meeting.dialInPin = pin;
  return meeting;
}

TEST(MeetingShareText, SaysWhatIsNeededAndNoMore) {
  auto open = meetingWith(u"secret"_s, u"77"_s);
  open.isPasswordProtected = open.dialInEnabled = false;
  auto series = meetingWith({}, {});
  series.seriesPublicId = u"series"_s;
  const struct {
    const char* what;
    data::MeetingModel meeting;
    QStringList numbers;
    QString link, rest;
  } cases[] = {
      {"everything",
       meetingWith(u"a?é"_s, u"77"_s),
       {u"+49 1"_s, u"+1 2"_s},
       u"/join/m1?pwd=YT_DqQ"_s,
       u"Meeting ID: m1\nPassword: a?é\nDial-in: +49 1\nDial-in: +1 2\nPhone PIN: 77#"_s},
      {"no number to call",
       meetingWith(u"a"_s, u"77"_s),
       {},
       u"/join/m1?pwd=YQ"_s,
       u"Meeting ID: m1\nPassword: a"_s},
      {"no PIN, an empty passcode",
       series,
       {u"+49 1"_s},
       u"/join/series"_s,
       u"Meeting ID: series"_s},
      {"switched off but still stored", open, {u"+49 1"_s}, u"/join/m1"_s, u"Meeting ID: m1"_s}};
  for (const auto& one : cases) {
    const auto text = meetingShareText(l10n::texts(), one.meeting, one.numbers);
    EXPECT_EQ(text.section(u'\n', 0, 0), u"Review"_s) << one.what;
    EXPECT_TRUE(text.section(u'\n', 1, 1).endsWith(one.link)) << text.toStdString();
    EXPECT_EQ(text.section(u'\n', 2), one.rest) << one.what;
  }
}

class ShareDialogTest : public testing_kit::Meeting {
 protected:
  ShareDialogTest() {
    service->answer = [this](const core::HttpRequest& call) {
      if (call.path.endsWith(u"/participants"_s))
        return FakeSender::json(200, {{"participants", kit::Json::array()}});
      if (call.path.endsWith(u"/config"_s))
        return FakeSender::json(200, {{"dialInNumbers", {"+49 30 555 010"}}});
      return known ? FakeSender::json(200, meeting) : FakeSender::json(500, {});
    };
  }
  // What a scanner reads from the window.
  QStringList scanned() {
    return services::readQrCodes(media::VideoFrame::fromImage(
        driver->window().grabWindow().convertToFormat(QImage::Format_RGB32)));
  }
  // PALVORA_PICTURES names a folder for looking at what the tests see.
  void keepPicture(const QString& name) {
    const auto folder = qEnvironmentVariable("PALVORA_PICTURES");
    if (!folder.isEmpty()) driver->window().grabWindow().save(folder + u'/' + name + u".png"_s);
  }

  bool known = true;
  kit::Json meeting{{"id", 1},
                    {"meetingUuid", "m1"},
                    {"title", "Design review"},
                    {"seriesPublicId", "2c1f8b0e-7d34-4c0a-9b53-6f1c2a9d7e10"},
                    {"hostUserId", 1},
                    {"hostUsername", "ada"},
                    {"scheduledStartTime", "2026-03-01T10:00:00Z"},
                    {"scheduledEndTime", "2026-03-01T11:00:00Z"},
                    {"meetingStatus", "STARTED"},
                    {"isPasswordProtected", true},
                    {"meetingPassword", "473118"},
                    {"dialInEnabled", true},
                    {"dialInPin", "90210"}};
  std::optional<PageDriver> driver;
};

TEST_F(ShareDialogTest, FollowsTheMeetingAndItsCodeLeadsThere) {
  const struct {
    QString name, language;
    QSize window;
  } cases[] = {{u"wide"_s, u"en"_s, {1440, 900}},    {u"narrow"_s, u"en"_s, {400, 800}},
               {u"low"_s, u"en"_s, {360, 560}},      {u"small"_s, u"en"_s, {900, 600}},
               {u"small-ar"_s, u"ar"_s, {900, 600}}, {u"wide-ar"_s, u"ar"_s, {1440, 900}},
               {u"narrow-ar"_s, u"ar"_s, {400, 800}}};
  for (const auto& one : cases) {
    l10n::Localization::instance().setChosenLanguage(one.language);
    driver.emplace(container, one.window, u"InviteWindow/InviteWindow"_s);
    showShareMeetingDialog(u"m1"_s);
    settle();
    EXPECT_TRUE(waitUntil([&] {
      const auto codes = scanned();
      return codes.size() == 1 &&
             codes[0].endsWith(u"/join/2c1f8b0e-7d34-4c0a-9b53-6f1c2a9d7e10?pwd=NDczMTE4"_s);
    })) << one.name.toStdString();
    EXPECT_TRUE(driver->shows(u"Design review"_s));
    rest();
    keepPicture(one.name);
    const auto* const done = driver->find(l10n::texts().commonDone());
    ASSERT_TRUE(done) << one.name.toStdString();
    EXPECT_LE(done->mapToScene({0, done->height()}).y(), one.window.height() - 16)
        << one.name.toStdString();
    driver.reset();
  }
  l10n::Localization::instance().setChosenLanguage(u"en"_s);
}

TEST_F(ShareDialogTest, APinWithoutAnAnswerIsLookedFor) {
  const struct {
    const char* what;
    std::optional<int> status;
    bool isRenewed;
    QString said;
    bool mayBeNew;
  } cases[] = {{"replaced", {}, true, u"New phone PIN created"_s, true},
               {"not replaced", {}, false, u"Couldn't create a new PIN. Try again."_s, true},
               {"refused", 403, false, u"Couldn't create a new PIN. Try again."_s, false}};
  for (const auto& one : cases) {
    service->answer = [&](const core::HttpRequest& call) {
      if (!call.path.endsWith(u"/regenerate"_s)) return FakeSender::json(200, meeting);
      if (one.isRenewed) meeting["dialInPin"] = "11111";
      if (one.status) return FakeSender::json(*one.status, kit::Json::object());
      throw core::HttpFailure(core::Trouble::offline);
    };
    driver.emplace(container, QSize(900, 600), u"InviteWindow/InviteWindow"_s);
    meeting["dialInPin"] = "90210";
    auto renewing = confirmAndRegenerateDialInPin(container, meetingWith({}, u"90210"_s));
    ASSERT_TRUE(driver->shows(u"Replace PIN"_s));
    rest();
    driver->click(u"Replace PIN"_s);
    EXPECT_EQ(testing_kit::await(std::move(renewing)), one.mayBeNew) << one.what;
    EXPECT_EQ(Toasts::instance().message(), one.said) << one.what;
    driver.reset();
  }
}

TEST_F(ShareDialogTest, AGuestPassesOnThePasscodeHeTypedUntilTheMeetingTellsItsOwn) {
  container.set(providers::joinValuesProvider(u"m1"_s), {.passcode = u"typed"_s});
  const auto details = providers::meetingDetailsNotifierProvider(u"m1"_s);
  const auto kept = container.keep(details);
  const auto passcode = [&](const kit::Json& told) {
    meeting["meetingPassword"] = told;
    container.holder(details)->loadMeetingDetails().detach();
    settle();
    return invitationToOpenMeeting(container, u"m1"_s).passcode;
  };
  EXPECT_EQ(passcode(nullptr), u"typed"_s);
  EXPECT_EQ(passcode("473118"), u"473118"_s);
}

TEST_F(ShareDialogTest, CopiesTheInvitationAndStaysOpenUntilDone) {
  known = false;
  container.set(providers::joinValuesProvider(u"m1"_s), {.passcode = u"typed"_s});
  driver.emplace(container, QSize(1440, 900), u"InviteWindow/InviteWindow"_s);
  showShareMeetingDialog(u"m1"_s);
  settle();
  driver->click(u"Copy"_s);
  EXPECT_TRUE(driver->shows(u"Copied"_s));
  EXPECT_EQ(copied(), u"m1"_s);
  keepPicture(u"copied"_s);
  driver->click(u"Share"_s);
  EXPECT_TRUE(driver->shows(u"Invitation copied to clipboard"_s));
  EXPECT_TRUE(copied().startsWith(u"Meeting\n"_s)) << copied().toStdString();
  EXPECT_TRUE(copied().endsWith(u"?pwd=dHlwZWQ\nMeeting ID: m1\nPassword: typed"_s));
  driver->click(u"Done"_s);
  EXPECT_TRUE(waitUntil([&] { return !driver->find(u"Done"_s); }));
}

}  // namespace
}  // namespace ui
