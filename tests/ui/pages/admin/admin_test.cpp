// The administration against the stand-in service. No address of the program leads to its pages, so
// each is opened by itself.
#include "data/repositories/admin_repository.h"
#include "providers/account/auth_notifier.h"
#include "storage/storage_service.h"
#include "testing/standin.h"
#include "ui/pages/auth/page_driver.h"
#include "ui/widgets/toasts.h"
#include "ui/widgets/unsaved.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;
using kit::Json;

namespace {

class Admin : public testing::Test {
 protected:
  void SetUp() override {
    await(container.holder(providers::authNotifierProvider)
              ->login(u"admin@example.com"_s, u"palvora1"_s));
    ASSERT_TRUE(container.read(providers::authNotifierProvider).isAuthenticated());
  }
  PageDriver& open(const QString& page, QSize size = {1280, 800}) {
    driver.reset();
    driver = std::make_unique<PageDriver>(container, size, u"AdminWindow/AdminWindow"_s);
    driver->window().setProperty("page", page);
    return *driver;
  }
  void openMenuOf(const QString& row) {
    ASSERT_TRUE(driver->shows(row));
    rest();
    const auto* const cell = driver->find(row);
    for (auto* item = cell->parentItem(); item; item = item->parentItem())
      if (const auto* button = menuIn(item)) {
        // The explanation of the row above may lie over it.
        QTest::mouseMove(&driver->window(), button->mapToScene({9, 9}).toPoint());
        rest();
        return driver->clickOn(*button);
      }
    FAIL() << "no menu beside " << row.toStdString();
  }
  void choose(const QString& row, const QString& entry) {
    openMenuOf(row);
    driver->click(entry);
  }
  bool toasts(const QString& text) const {
    return waitUntil([&] { return ui::Toasts::instance().message() == text; });
  }
  std::shared_ptr<data::AdminRepository> admin() const {
    return container.read(data::adminRepositoryProvider);
  }
  Json userNamed(const QString& email) const {
    for (const auto& user : await(admin()->listUsers()))
      if (kit::textMember(user, "email") == email) return user;
    return {};
  }

  Standin service;
  kit::Container container{{kit::overrideWith(services::storageServiceProvider, [](kit::Ref) {
    return services::StorageService::inMemory();
  })}};
  std::unique_ptr<PageDriver> driver;
  QString menuName = u"Actions"_s;

 private:
  QQuickItem* menuIn(QQuickItem* item) const {
    if (!item->isVisible()) return nullptr;
    if (item->inherits("QQuickAbstractButton") && item->property("text") == menuName) return item;
    for (auto* child : item->childItems())
      if (auto* found = menuIn(child)) return found;
    return nullptr;
  }
};

TEST_F(Admin, HomeLeadsToEverySection) {
  auto& page = open(u"Admin/AdminHomePage"_s);
  EXPECT_TRUE(page.shows(u"Back to Palvora"_s));
  const std::pair<QString, QString> sections[] = {
      {u"Dashboard"_s, u"Meeting activity"_s},    {u"Users"_s, u"Invite user"_s},
      {u"Invitations"_s, u"Nothing to show"_s},   {u"SSO Clients"_s, u"Staff portal"_s},
      {u"SSO Audit Log"_s, u"TICKET_CONSUMED"_s}, {u"System Settings"_s, u"supportEmail"_s},
      {u"App Updates"_s, u"Latest version"_s}};
  for (const auto& [name, content] : sections) {
    page.click(name);
    EXPECT_TRUE(page.shows(content)) << name.toStdString();
  }
}

TEST_F(Admin, TheDashboardShowsWhatTheServiceTells) {
  service.post(u"/faults"_s,
               {{"path", "/admin/analytics"},
                {"status", 200},
                {"body",
                 {{"meetingsRan", 12},
                  {"averageParticipants", 3.25},
                  {"points", {{{"date", "2026-03-02"}, {"created", 4}, {"ran", -1}}}}}}});
  service.post(u"/faults"_s, {{"path", "/admin/service-health"},
                              {"status", 200},
                              {"body", {{"status", "DOWN"}, {"uptimeSeconds", 5400}}}});
  auto& page = open(u"Admin/AdminHomePage"_s);
  for (const QString& text : {u"12 sessions"_s, u"3.3"_s, u"Mar 2"_s, u"DEGRADED"_s, u"1h 30m"_s})
    EXPECT_TRUE(page.shows(text)) << text.toStdString();
  // What is not told.
  EXPECT_TRUE(page.find(u"–"_s));
}

TEST_F(Admin, AFailedSectionCanBeTriedAgain) {
  service.post(
      u"/faults"_s,
      {{"path", "/platform/sso-audit"}, {"status", 503}, {"body", {{"message", "Not now"}}}});
  auto& page = open(u"Admin/AdminAuditPage"_s);
  ASSERT_TRUE(page.shows(u"Not now"_s));
  service.reset();
  page.click(u"Retry"_s);
  EXPECT_TRUE(page.shows(u"TICKET_CONSUMED"_s));
}

TEST_F(Admin, UsersAreFoundBlockedAndPromoted) {
  auto& page = open(u"Admin/AdminUsersPage"_s);
  ASSERT_TRUE(page.shows(u"Ines Carvalho"_s));
  EXPECT_TRUE(page.shows(u"1–7 of 7"_s));
  choose(u"Ines Carvalho"_s, u"Deactivate"_s);
  EXPECT_TRUE(page.shows(u"Inactive"_s));
  EXPECT_EQ(kit::textMember(userNamed(u"ines@example.com"_s), "status"), u"BLOCKED"_s);
  choose(u"Ines Carvalho"_s, u"Make admin"_s);
  EXPECT_TRUE(waitUntil(
      [&] { return kit::textMember(userNamed(u"ines@example.com"_s), "role") == u"OWNER"_s; }));

  rest();
  page.click(u"Search users (min 2 chars)"_s);
  page.type(u"yuki"_s);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(page.shows(u"1–1 of 1"_s));
  EXPECT_TRUE(page.find(u"Yuki Tanabe"_s));
}

TEST_F(Admin, InvitationsAreSentOnceAndRevoked) {
  open(u"Admin/AdminHomePage"_s).click(u"Invitations"_s);
  driver->click(u"Invite user"_s);
  ASSERT_TRUE(driver->shows(u"Invite a user"_s));
  rest();
  driver->press(Qt::Key_Return);
  driver->press(Qt::Key_Return);
  EXPECT_TRUE(driver->shows(u"Required"_s));
  driver->type(u"Lena"_s);
  driver->press(Qt::Key_Return);
  driver->type(u"lena@example.org"_s);
  driver->press(Qt::Key_Return);
  driver->press(Qt::Key_Return);
  EXPECT_TRUE(toasts(u"Invitation sent to lena@example.org"_s));
  EXPECT_EQ(service.callsTo(u"/admin/users/invite"_s), 1);

  choose(u"Lena"_s, u"Re-invite"_s);
  EXPECT_TRUE(toasts(u"Invitation re-sent"_s));
  choose(u"Lena"_s, u"Revoke"_s);
  ASSERT_TRUE(driver->shows(u"Revoke the invitation for lena@example.org?"_s));
  rest();
  driver->click(u"Revoke"_s);
  EXPECT_TRUE(driver->shows(u"Revoked"_s));
}

TEST_F(Admin, AClientForSingleSignOnIsAddedChangedAndRemoved) {
  auto& page = open(u"Admin/AdminSsoClientsPage"_s);
  page.click(u"Add client"_s);
  ASSERT_TRUE(page.shows(u"Client key"_s));
  rest();
  for (const QString& text : {u"intranet"_s, u"Intranet"_s, u""_s, u""_s}) {
    page.type(text);
    page.press(Qt::Key_Return);
  }
  EXPECT_TRUE(page.shows(u"No secret configured"_s));

  choose(u"Intranet"_s, u"Edit client"_s);
  ASSERT_TRUE(page.shows(u"Secret: NONE"_s));
  rest();
  // From the name on: the key stays what it is.
  page.type(u" 2"_s);
  page.press(Qt::Key_Return);
  page.press(Qt::Key_Return);
  page.type(u" s3cret "_s);
  page.press(Qt::Key_Return);
  ASSERT_TRUE(page.shows(u"Intranet 2"_s));
  EXPECT_TRUE(waitUntil([&] { return !page.find(u"No secret configured"_s); }));

  choose(u"Intranet 2"_s, u"Delete"_s);
  ASSERT_TRUE(page.shows(u"Remove the SSO client \"Intranet 2\"?"_s));
  rest();
  page.click(u"Delete"_s);
  EXPECT_TRUE(waitUntil([&] { return !page.find(u"Intranet 2"_s); }));
  EXPECT_TRUE(page.find(u"Staff portal"_s));
}

TEST_F(Admin, SettingsAreSavedAndPasswordsStayHidden) {
  auto& page = open(u"Admin/AdminSettingsPage"_s);
  ASSERT_TRUE(page.shows(u"mail.example.com"_s));
  rest();
  page.click(u"mail.example.com"_s);
  ASSERT_TRUE(waitUntil([&] { return page.focusedText() == u"mail.example.com"_s; }));
  page.press(Qt::Key_End);
  page.type(u".org"_s);
  service.post(u"/faults"_s, {{"path", "/platform/settings"},
                              {"status", 500},
                              {"times", 1},
                              {"body", {{"message", "Not today"}}}});
  page.press(Qt::Key_Return);
  EXPECT_TRUE(toasts(u"Not today"_s));
  EXPECT_TRUE(page.shows(u"mail.example.com.org"_s));
  // Loaded anew before it can be saved.
  EXPECT_TRUE(waitUntil([&] {
    page.press(Qt::Key_Return);
    return ui::Toasts::instance().message() == u"Settings saved"_s;
  }));
  const auto saved = await(admin()->getSettings());
  EXPECT_EQ(saved[u"smtpHost"_s], u"mail.example.com.org"_s);
  // Only what was changed is sent: an empty password would replace the real one.
  const QString sent = kit::toJsonText(service.get(u"/requests"_s));
  EXPECT_TRUE(sent.contains(u"mail.example.com.org"));
  EXPECT_FALSE(sent.contains(u"smtpPassword"));
}

TEST_F(Admin, ATestMessageThatIsNotSentIsAFailure) {
  auto& page = open(u"Admin/AdminSettingsPage"_s, {420, 1200});
  ASSERT_TRUE(page.shows(u"Send test email"_s));
  page.click(u"Send test email"_s);
  EXPECT_TRUE(page.shows(u"Required"_s));
  page.type(u"ana@example.com"_s);
  service.post(u"/faults"_s, {{"path", "/platform/settings/test-email"},
                              {"status", 200},
                              {"times", 1},
                              {"body", {{"success", "true"}, {"message", "No mail server"}}}});
  page.click(u"Send test email"_s);
  EXPECT_TRUE(page.shows(u"No mail server"_s));
  page.click(u"Send test email"_s);
  EXPECT_TRUE(toasts(u"A test message went to ana@example.com"_s));
}

TEST_F(Admin, AnotherSectionTakesNoTypedTextAwayUnasked) {
  auto& page = open(u"Admin/AdminHomePage"_s);
  page.click(u"System Settings"_s);
  ASSERT_TRUE(page.shows(u"mail.example.com"_s));
  rest();
  page.click(u"mail.example.com"_s);
  ASSERT_TRUE(waitUntil([&] { return page.focusedText() == u"mail.example.com"_s; }));
  page.type(u"x"_s);
  EXPECT_TRUE(ui::Unsaved::any());
  page.click(u"App Updates"_s);
  ASSERT_TRUE(page.shows(u"Discard changes?"_s));
  EXPECT_FALSE(page.find(u"Latest version"_s));
  rest();
  page.click(u"Discard"_s);
  EXPECT_TRUE(page.shows(u"Latest version"_s));
  EXPECT_TRUE(waitUntil([] { return !ui::Unsaved::any(); }));
}

TEST_F(Admin, UpdatesAreSetForOnePlatformAndKeepTheOthers) {
  await(admin()->updateAppUpdates({{u"ios"_s, {{u"latestVersion"_s, u"7"_s}}}}));
  auto& page = open(u"Admin/AdminHomePage"_s);
  page.click(u"App Updates"_s);
  // Below its name.
  ASSERT_TRUE(page.shows(u"Latest version"_s));
  rest();
  const auto place = page.find(u"Latest version"_s)->mapToScene({20, 50}).toPoint();
  testing_kit::clickAt(page.window(), place);
  page.type(u"2.1"_s);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(toasts(u"App update settings saved"_s));
  const auto saved = await(admin()->getAppUpdates());
  EXPECT_EQ(saved[u"ios"_s][u"latestVersion"_s], u"7"_s);
  EXPECT_EQ(saved[u"android"_s].values().count(u"2.1"_s), 1);
}

TEST_F(Admin, HostsAreRemovedAfterAQuestionAndTheirInvitationsRevoked) {
  await(admin()->inviteUser(u"Lena"_s, u"lena@example.org"_s));
  menuName = u"Action"_s;
  auto& page = open(u"Hosts/HostManagementPage"_s, {1280, 1000});
  choose(u"piet@example.com"_s, u"Delete host"_s);
  ASSERT_TRUE(page.shows(u"Delete this host's account?"_s));
  rest();
  page.press(Qt::Key_Escape);
  rest();
  EXPECT_EQ(kit::textMember(userNamed(u"piet@example.com"_s), "status"), u"ACTIVE"_s);
  choose(u"piet@example.com"_s, u"Delete host"_s);
  ASSERT_TRUE(page.shows(u"Delete this host's account?"_s));
  rest();
  page.click(u"Delete host"_s);
  EXPECT_TRUE(toasts(u"piet@example.com deleted"_s));

  choose(u"Lena"_s, u"Revoke invitation"_s);
  ASSERT_TRUE(page.shows(u"Revoke this invitation?"_s));
  rest();
  page.click(u"Revoke invitation"_s);
  EXPECT_TRUE(toasts(u"Invitation to lena@example.org revoked"_s));
  EXPECT_TRUE(waitUntil([&] { return !page.find(u"Lena"_s); }));
}

}  // namespace
