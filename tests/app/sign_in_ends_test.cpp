// Every end of a sign-in, wherever its user is just then.
#include "providers/account/account_service.h"
#include "providers/app/app_router.h"
#include "providers/app/sign_out.h"
#include "providers/chat/chat_drafts.h"
#include "providers/chat/chat_notifier.h"
#include "testing/meeting.h"
#include "ui/pages/auth/page_driver.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using kit::Json;

namespace {

const QString home = u"/home"_s, room = u"/room/m1"_s, preview = room + u"/preview"_s;

struct Case {
  const char* name;
  QString location;
  Json refusal;  // of every call from then on; none where the user signs out himself
  QString said;
  QString afterwards;  // when he has signed in again
};

class SignInEnds : public Meeting, public testing::WithParamInterface<Case> {
 protected:
  SignInEnds() {
    service->answer = [this](const core::HttpRequest& call) { return answerTo(call); };
  }
  core::HttpResponse answerTo(const core::HttpRequest& call) {
    const bool isOpen =
        call.path.startsWith(u"/public") || call.path.startsWith(u"/meetings/public");
    if (call.path == u"/auth/login")
      return FakeSender::json(200, account_test::sessionJson(u"ana"_s));
    if (!refusal_.is_null() && !isOpen) {
      if (call.path != u"/auth/refresh") namelessCalls_ += !isSignedIn(call);
      return FakeSender::json(401, refusal_);
    }
    if (call.path.endsWith(u"/livekit/token")) {
      auto facts = token;
      facts["accessToken"] = "token";
      return FakeSender::json(200, facts);
    }
    if (call.path.endsWith(u"/joinability")) return FakeSender::json(200, {{"canJoin", true}});
    if (call.path.endsWith(u"/join-readiness"))
      return FakeSender::json(200, {{"readiness", "WAITING"}});
    if (call.path == u"/meetings/public/m1" || call.path == u"/meetings/m1")
      return FakeSender::json(200, {{"meeting", meeting}});
    return FakeSender::json(200, Json::object());
  }
  static bool isSignedIn(const core::HttpRequest& call) {
    return std::ranges::any_of(call.headers, [](const auto& header) {
      return header.first.compare(u"authorization"_s, Qt::CaseInsensitive) == 0;
    });
  }
  void signIn() {
    await(container.holder(providers::authNotifierProvider)->login(u"ana"_s, u"secret"_s));
  }
  bool isAt(const QString& location) {
    return waitUntil(
        [&] { return container.read(providers::appRouterProvider)->location() == location; });
  }

  Json meeting{{"id", 1},
               {"meetingUuid", "m1"},
               {"title", "Stand-up"},
               {"hostUserId", 2},
               {"hostUsername", "ben"},
               {"meetingStatus", "STARTED"},
               {"scheduledStartTime", "2026-01-05T09:00:00Z"}};
  Json refusal_;
  int namelessCalls_ = 0;
};

TEST_P(SignInEnds, WithEverythingGivenBackAndAWayBack) {
  const auto& [name, location, refusal, said, afterwards] = GetParam();
  const auto router = container.read(providers::appRouterProvider);
  settle();
  signIn();
  PageDriver window(container, {1280, 800}, u"ShellTest/FrameWindow"_s);
  router->go(location);
  ASSERT_TRUE(isAt(location));
  const bool isInMeeting = location == room;
  if (isInMeeting) {
    ASSERT_TRUE(waitUntil([this] { return state().isConnected(); }));
    const auto chat = container.holder(providers::chatNotifierProvider(u"m1"_s));
    chat->send({.text = u"on its way"_s});
  }

  if (said.isEmpty()) {
    providers::signOut(container).detach();
  } else {
    refusal_ = refusal;
    container.read(core::apiClientProvider)->get(u"/plans"_s).detach();
    ASSERT_TRUE(window.shows(said));
    pass(std::chrono::minutes(1));  // What runs behind the dialog asks nothing.
    window.click(u"OK"_s);
  }
  EXPECT_TRUE(isAt(u"/login"_s));
  EXPECT_FALSE(state().isLive());
  EXPECT_EQ(namelessCalls_, 0);

  refusal_ = {};
  signIn();
  EXPECT_TRUE(isAt(afterwards)) << router->location().toStdString();
  EXPECT_EQ(providers::chatDraft(container, u"m1"_s, {}).text,
            isInMeeting ? u"on its way"_s : QString());
}

const QString passwordChanged =
    u"Your password was changed on another device, so this session has ended. Please sign in again "
    u"with your new password."_s;
const QString notValid =
    u"You've been signed out because this device's sign-in is no longer valid. Please sign in "
    u"again."_s;

INSTANTIATE_TEST_SUITE_P(
    Of, SignInEnds,
    testing::Values(
        Case{"ExpiredAtHome", home, Json::object(), notValid, home},
        Case{"ExpiredAtTheDoor", preview, Json::object(), notValid, preview},
        Case{"ExpiredWaiting", room + u"/waiting"_s, Json::object(), notValid, preview},
        Case{"ExpiredInTheMeeting", room, Json::object(), notValid, preview},
        Case{"RevokedInTheMeeting", room, {{"code", "TOKEN_UNUSABLE"}}, notValid, preview},
        Case{"EndedElsewhereInTheMeeting",
             room,
             {{"code", "SESSION_REVOKED"}},
             passwordChanged,
             preview},
        Case{"SignedOutInTheMeeting", room, {}, {}, home}),
    [](const auto& info) { return std::string(info.param.name); });

}  // namespace
