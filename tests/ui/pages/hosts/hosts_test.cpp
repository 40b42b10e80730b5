#include "providers/account/account_service.h"
#include "providers/app/app_router.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/widgets/toasts.h"

using namespace testing_kit;
using account_test::Json;
using fake_service::FakeSender;
using namespace Qt::StringLiterals;

namespace {

// An organisation with eleven hosts: one more than a page holds.
class HostPages : public account_test::Account {
 protected:
  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (call.path == u"/auth/login") {
      auto session = account_test::sessionJson(u"ana"_s);
      session["data"]["user"]["role"] = "OWNER";
      return FakeSender::json(200, session);
    }
    if (call.path == u"/admin/hosts") {
      if (silent) return FakeSender::json(500, {{"message", ""}});
      Json page = Json::array();
      const int number = pageOf(call);
      if (number == missingPage) return FakeSender::json(500, {{"message", "Not now"}});
      for (int i = 10 * number; i < std::min(hosts, 10 * number + 10); ++i)
        page.push_back({{"id", firstId + i},
                        {"name", "Host " + std::to_string(i)},
                        {"email", "host" + std::to_string(i) + "@example.com"},
                        {"status", "ACTIVE"}});
      return FakeSender::json(200, {{"hosts", page}, {"totalElements", hosts}});
    }
    if (call.method == "DELETE") --hosts;
    if (call.path == u"/admin/users/invite") ++hosts;
    return Account::answerTo(call);
  }
  void open() {
    start();
    signIn(u"ana"_s);
    container.read(providers::appRouterProvider)->go(u"/host-management"_s);
  }
  static int pageOf(const core::HttpRequest& call) {
    for (const auto& [name, value] : call.query)
      if (name == u"page") return value.toInt();
    return -1;
  }

  std::int64_t firstId = 1;
  int hosts = 11;
  int missingPage = -1;
  bool silent = false;
};

TEST_F(HostPages, TheLastPageThatEmptiesLeadsToTheOneBefore) {
  open();
  PageDriver page(container, {1280, 900});
  ASSERT_TRUE(page.shows(u"Showing: 1 to 10 of 11"_s));
  page.click(u"Next"_s);
  ASSERT_TRUE(page.shows(u"Host 10"_s));
  page.click(u"Action"_s);
  page.click(u"Delete host"_s);
  ASSERT_TRUE(page.shows(u"Delete this host's account?"_s));
  EXPECT_EQ(hosts, 11) << "it is asked first";
  ASSERT_TRUE(waitUntil([&] {
    page.press(Qt::Key_Tab);
    return page.focusedText() == u"Delete host"_s;
  }));
  page.press(Qt::Key_Return);
  EXPECT_TRUE(page.shows(u"Showing: 1 to 10 of 10"_s));
}

TEST_F(HostPages, NobodyDeletesOrBlocksHimself) {
  hosts = 1;  // the first one
  open();
  PageDriver page(container, {1280, 900});
  page.click(u"Action"_s);
  page.click(u"Delete host"_s);
  page.click(u"Edit host"_s);
  ASSERT_TRUE(page.shows(u"Full Name"_s));
  EXPECT_FALSE(page.find(u"Blocked"_s));
}

TEST_F(HostPages, ThePasswordOfTheHostInTheRowIsReset) {
  firstId = 4503599627370497;  // as where ids are made from the time
  hosts = 1;
  open();
  PageDriver page(container, {1280, 900});
  page.click(u"Action"_s);
  page.click(u"Edit host"_s);
  page.click(u"Send password reset"_s);
  const auto reset = u"/admin/users/%1/password-reset"_s.arg(firstId);
  EXPECT_TRUE(waitUntil([&] { return service->count(reset) == 1; }));
}

TEST_F(HostPages, APageThatDoesNotComeIsNotTheOneBefore) {
  open();
  PageDriver page(container, {1280, 900});
  ASSERT_TRUE(page.shows(u"Host 0"_s));
  missingPage = 1;
  page.click(u"Next"_s);
  EXPECT_TRUE(page.shows(u"Not now"_s));
  EXPECT_FALSE(page.find(u"Host 0"_s));
  missingPage = -1;
  page.click(u"Retry"_s);
  EXPECT_TRUE(page.shows(u"Host 10"_s));
  EXPECT_TRUE(page.shows(u"Showing: 11 to 11 of 11"_s));
}

TEST_F(HostPages, AHostIsInvitedInTheWordsForHosts) {
  open();
  PageDriver page(container, {1280, 900});
  ASSERT_TRUE(page.shows(u"Host 0"_s));
  page.click(u"Send Host Invitation"_s);
  ASSERT_TRUE(page.shows(u"Host Email Address"_s));
  testing_kit::rest();
  page.press(Qt::Key_Return);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(page.shows(u"Enter the host's name"_s));
  EXPECT_TRUE(page.shows(u"Enter a valid email address"_s));
  if (const auto folder = qEnvironmentVariable("PALVORA_PICTURES"); !folder.isEmpty())
    page.window().grabWindow().save(folder + u"/invite-host.png"_s);
}

TEST_F(HostPages, ShowWhoWasInvitedByADialogThatIsClosedAlready) {
  open();
  PageDriver page(container, {1280, 900});
  ASSERT_TRUE(page.shows(u"Showing: 1 to 10 of 11"_s));
  page.click(u"Send Host Invitation"_s);
  ASSERT_TRUE(page.shows(u"Host Email Address"_s));
  testing_kit::rest();
  page.type(u"Bea"_s);
  page.press(Qt::Key_Tab);
  page.type(u"bea@example.org"_s);
  const auto gate = service->gate.emplace();
  page.press(Qt::Key_Return);
  ASSERT_TRUE(waitUntil([&] { return service->count(u"/admin/users/invite"_s) == 1; }));
  service->gate.reset();
  page.press(Qt::Key_Escape);
  page.click(u"Discard"_s);
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Host Email Address"_s); }));
  gate.complete();
  EXPECT_TRUE(page.shows(u"Showing: 1 to 10 of 12"_s));
}

// The page lives on behind others.
TEST_F(HostPages, AreReadAgainWhenTheyComeBackAndWhenTheyAreSearchedOnceMore) {
  silent = true;
  start();
  signIn(u"ana"_s);
  const auto router = container.read(providers::appRouterProvider);
  router->go(u"/host-management"_s);
  PageDriver page(container, {1280, 900});
  EXPECT_TRUE(page.shows(u"An error occurred"_s)) << "a failure without words is one, too";
  silent = false;
  page.click(u"Retry"_s);
  ASSERT_TRUE(page.shows(u"Showing: 1 to 10 of 11"_s));
  router->go(u"/home"_s);
  ASSERT_TRUE(waitUntil([&] { return !page.find(u"Host 0"_s); }));
  hosts = 12;
  router->go(u"/host-management"_s);
  EXPECT_TRUE(page.shows(u"Showing: 1 to 10 of 12"_s));
  hosts = 13;
  page.click(u"Search"_s);
  EXPECT_TRUE(page.shows(u"Showing: 1 to 10 of 13"_s));
  silent = true;
  page.click(u"Search"_s);
  EXPECT_TRUE(waitUntil([] { return ui::Toasts::instance().message() == u"An error occurred"_s; }));
  EXPECT_TRUE(page.find(u"Host 0"_s));
}

// Whoever halves the window takes a column away.
TEST_F(HostPages, TheWindowMayTakeAnySizeAgainAndAgain) {
  open();
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"Showing: 1 to 10 of 11"_s));
  for (int i = 0; i < 8; ++i)
    for (const QSize size : {QSize(1280, 400), QSize(420, 800), QSize(420, 400), QSize(1280, 800)}) {
      page.window().resize(size);
      rest();
    }
  EXPECT_TRUE(page.shows(u"Host 9"_s));
}

}  // namespace
