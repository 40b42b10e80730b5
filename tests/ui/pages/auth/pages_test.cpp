#include "l10n/localization.h"
#include "page_driver.h"
#include "providers/account/account_service.h"
#include "providers/account/email_verification.h"
#include "providers/app/app_router.h"
#include "providers/joining/join_values.h"

using namespace testing_kit;
using namespace Qt::StringLiterals;

namespace {

class AuthPages : public account_test::Account {
 protected:
  void SetUp() override {
    start();
    router = container.read(providers::appRouterProvider);
  }
  QString location() const { return router->location(); }
  using Json = kit::Json;
  using FakeSender = fake_service::FakeSender;
  bool arrivesAt(const QString& place) {
    return waitUntil([&] { return location() == place; });
  }

  std::shared_ptr<router::Router> router;
};

void enterAccount(const PageDriver& page, const QString& name, const QString& password) {
  page.click(u"Enter your email or username"_s);
  for (const QString& text : {name, password}) {
    page.type(text);
    page.press(Qt::Key_Return);
  }
}

TEST_F(AuthPages, SigningInGoesOnAfterThePageIsGone) {
  const LogLines log;
  router->go(u"/login"_s);
  container.set(providers::pendingJoinProvider, providers::PendingJoin{u"a/b"_s, u"123"_s});
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"Remember me"_s));

  page.press(Qt::Key_Return);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(page.shows(u"Please enter your password"_s));
  EXPECT_EQ(service->count(u"/auth/login"_s), 0);

  page.click(u"Enter your email or username"_s);
  page.type(u" ana "_s);
  page.press(Qt::Key_Return);
  page.type(u"S3cret-word"_s);
  page.click(u"Remember me"_s);

  // While the service thinks, nothing is sent a second time.
  service->gate.emplace();
  page.press(Qt::Key_Return);
  page.press(Qt::Key_Return);
  page.press(Qt::Key_Space);
  deliverEvents();
  EXPECT_EQ(service->count(u"/auth/login"_s), 1);
  const auto gate = *std::exchange(service->gate, std::nullopt);
  gate.complete();

  EXPECT_TRUE(arrivesAt(u"/join/a%2Fb?pwd=MTIz"_s)) << location().toStdString();
  EXPECT_FALSE(page.find(u"Remember me"_s));
  EXPECT_EQ(container.read(providers::pendingJoinProvider), std::nullopt);
  EXPECT_TRUE(
      waitUntil([&] { return await(storage->getSavedLoginPassword()) == u"S3cret-word"_s; }));
  EXPECT_EQ(storage->getSavedLoginUsername(), u"ana"_s);
  EXPECT_FALSE(log.contain(u"S3cret-word"_s));
}

TEST_F(AuthPages, ARememberedNameWaitsForItsPassword) {
  storage->saveLoginUsername(u"ana"_s);
  router->go(u"/login"_s);
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"ana"_s));
  deliverEvents();
  page.type(u"secret"_s);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(arrivesAt(u"/home"_s));
  EXPECT_EQ(userName(), u"ana"_s);
}

TEST_F(AuthPages, WhatIsRememberedIsTicked) {
  storage->saveLoginUsername(u"ana"_s);
  await(storage->saveLoginPassword(u"old"_s));
  router->go(u"/login"_s);
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(waitUntil([&] { return page.find(u"ana"_s) && page.focusedText() == u"old"_s; }));
  page.click(u"Remember me"_s);  // not any more
  page.click(u"Sign in"_s);
  EXPECT_TRUE(arrivesAt(u"/home"_s));
  EXPECT_TRUE(waitUntil([&] { return await(storage->getSavedLoginPassword()) == QString(); }));
}

TEST_F(AuthPages, WhatIsRememberedOfOnePersonIsNotAnothers) {
  storage->saveLoginUsername(u"ana"_s);
  await(storage->saveLoginPassword(u"old"_s));
  router->go(u"/login"_s);
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(waitUntil([&] { return page.find(u"ana"_s) && page.focusedText() == u"old"_s; }));
  EXPECT_FALSE(page.find(u"Show password"_s)) << "who did not type it does not see it";
  page.click(u"ana"_s);
  page.press(Qt::Key_End);
  page.type(u"s"_s);
  page.press(Qt::Key_Return);
  EXPECT_EQ(page.focusedText(), QString());
  page.type(u"hers"_s);
  EXPECT_TRUE(page.shows(u"Show password"_s));
  page.press(Qt::Key_Return);
  EXPECT_TRUE(arrivesAt(u"/home"_s));
  EXPECT_TRUE(waitUntil([&] { return await(storage->getSavedLoginPassword()) == QString(); }));
}

TEST_F(AuthPages, AMeetingWaitsForTheNextSignInOnly) {
  const PageDriver page(container, {1280, 800});
  for (const QString& place : {u"/join/m1"_s, u"/home"_s}) {
    router->go(u"/login"_s);
    if (place != u"/home"_s)
      container.set(providers::pendingJoinProvider, providers::PendingJoin{u"m1"_s, {}});
    router->go(u"/sso?ticket=t"_s);
    EXPECT_TRUE(arrivesAt(place)) << location().toStdString();
    await(account()->logout());
  }
}

TEST_F(AuthPages, AMeetingThatWaitedComesBeforeTheFirstPassword) {
  service->answer = [this](const core::HttpRequest& call) {
    if (call.path != u"/auth/login") return answerTo(call);
    auto session = account_test::sessionJson(u"ana"_s);
    session["data"]["user"]["passwordLoginEnabled"] = false;
    session["data"]["user"]["provisionedVia"] = "PORTAL_SSO";
    return FakeSender::json(200, session);
  };
  container.set(providers::pendingJoinProvider, providers::PendingJoin{u"m1"_s, {}});
  router->go(u"/login"_s);
  PageDriver page(container, {1280, 800});
  enterAccount(page, u"ana"_s, u"secret"_s);
  EXPECT_TRUE(arrivesAt(u"/join/m1"_s)) << location().toStdString();
}

TEST_F(AuthPages, ARefusalStandsOnThePage) {
  refusal = FakeSender::json(401, {{"message", "Wrong name or password"}});
  router->go(u"/login"_s);
  PageDriver page(container, {420, 800});
  enterAccount(page, u"ana"_s, u"wrong"_s);
  EXPECT_TRUE(page.shows(u"Wrong name or password"_s));
  EXPECT_TRUE(page.find(u"ana"_s));
  EXPECT_EQ(location(), u"/login"_s);

  // It has been read by who comes back from elsewhere.
  page.click(u"Forgot password?"_s);
  ASSERT_TRUE(arrivesAt(u"/forgot-password"_s));
  router->pop();
  ASSERT_TRUE(page.shows(u"ana"_s));
  EXPECT_TRUE(waitUntil([&] { return !page.find(u"Wrong name or password"_s); }));

  const auto error = [&] { return container.read(providers::authNotifierProvider).error(); };
  signIn(u"ana"_s);
  ASSERT_TRUE(error());
  page.click(u"Sign up"_s);
  ASSERT_TRUE(arrivesAt(u"/register"_s));
  EXPECT_TRUE(waitUntil([&] { return !error(); }))
      << "it would seem to speak of what is tried here";
}

TEST_F(AuthPages, SayInThePersonsLanguageThatNobodyAnswered) {
  service->answer = [](const core::HttpRequest&) -> core::HttpResponse {
    throw core::HttpFailure(core::Trouble::offline);
  };
  router->go(u"/login"_s);
  PageDriver page(container, {420, 800});
  enterAccount(page, u"ana"_s, u"secret"_s);
  EXPECT_TRUE(page.shows(u"No internet connection"_s));
  l10n::Localization::instance().setChosenLanguage(u"fr"_s);
  EXPECT_TRUE(page.shows(l10n::lookupAppLocalizations(u"fr"_s).meeting_serviceUnreachable()));
  l10n::Localization::instance().setChosenLanguage(u"en"_s);
}

TEST_F(AuthPages, EscapeLeadsBackUnlessSomethingWouldBeLost) {
  router->go(u"/login"_s);
  PageDriver page(container, {1280, 800});
  for (const auto& place : {u"/forgot-password"_s, u"/register"_s}) {
    ASSERT_TRUE(page.shows(u"Remember me"_s));
    router->push(place).detach();
    ASSERT_TRUE(waitUntil([&] { return !page.find(u"Remember me"_s); }));
    ASSERT_TRUE(waitUntil([&] {
      const auto* item = page.window().activeFocusItem();
      return item && item->inherits("QQuickTextInput");
    }));
    page.press(Qt::Key_Escape);
    EXPECT_TRUE(arrivesAt(u"/login"_s)) << place.toStdString();
  }
  router->push(u"/register"_s).detach();
  ASSERT_TRUE(page.shows(u"Confirm Password"_s));
  page.type(u"Ada King"_s);
  ASSERT_TRUE(page.shows(u"Ada King"_s));
  page.press(Qt::Key_Escape);
  EXPECT_TRUE(page.shows(u"Discard changes?"_s));
  EXPECT_EQ(location(), u"/register"_s);
}

// Refuses addresses whose code has not come yet.
class NewAddress : public AuthPages {
 protected:
  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (call.path == u"/auth/verify-email") {
      const bool isRight = !verified && std::get<Json>(call.body)["code"] == "123456";
      verified = verified || isRight;
      if (std::exchange(answerIsLost, false)) throw core::HttpFailure(core::Trouble::offline);
      return isRight ? FakeSender::json(200, Json::object())
                     : FakeSender::json(400, {{"code", "INVALID_CODE"}});
    }
    if (call.path == u"/auth/register" && !taken)
      return FakeSender::json(200,
                              {{"success", true}, {"verificationEmailSent", "ada@example.com"}});
    if (call.path == u"/auth/register")
      return FakeSender::json(409, {{"message", "The address is taken"}});
    if (call.path == u"/auth/login" && !verified)
      return FakeSender::json(401, {{"code", "EMAIL_NOT_VERIFIED"}});
    return Account::answerTo(call);
  }
  void fillIn(PageDriver& page) {
    ASSERT_TRUE(page.shows(u"Confirm Password"_s));
    for (const auto& text :
         {u"Ada King"_s, u"Kings"_s, u"ada@example.com"_s, u"S3cret-word"_s, u"S3cret-word"_s}) {
      page.type(text);
      page.press(Qt::Key_Return);
    }
  }
  bool verified = false;
  bool answerIsLost = false;
  bool taken = true;
};

// The same code sent again is refused then, right or wrong: the sign-in shows which it was.
TEST_F(NewAddress, IsKnownToBeVerifiedAlthoughTheAnswerWasLost) {
  taken = false;
  for (const auto& [code, end] : {std::pair(u"654321"_s, u"/login"_s), {u"١٢٣٤٥٦"_s, u"/home"_s}}) {
    answerIsLost = true;
    router->go(u"/register"_s);
    PageDriver page(container, {1280, 800});
    fillIn(page);
    ASSERT_TRUE(page.shows(u"Verify Email"_s));
    page.compose({}, code);
    page.press(Qt::Key_Return);
    ASSERT_TRUE(page.shows(u"Couldn't verify the OTP. Please try again."_s));
    page.press(Qt::Key_Return);
    EXPECT_TRUE(arrivesAt(end)) << location().toStdString();
  }
}

TEST_F(NewAddress, IsVerifiedOnTheWay) {
  storage->saveLoginUsername(u"ana"_s);
  await(storage->saveLoginPassword(u"secret"_s));
  router->go(u"/login"_s);
  PageDriver page(container, {1280, 800});
  page.click(u"Sign in"_s);
  ASSERT_TRUE(page.shows(u"Resend OTP in 1:00"_s));
  clock->advance(std::chrono::seconds(59));
  EXPECT_TRUE(page.shows(u"Resend OTP in 0:01"_s));
  clock->advance(std::chrono::seconds(1));
  page.click(u"Resend OTP"_s);
  EXPECT_TRUE(page.shows(u"A new OTP has been sent to your email."_s));
  page.type(u"12x34 5678"_s);
  EXPECT_EQ(page.focusedText(), u"123456"_s);
  for (const auto key : {Qt::Key_Left, Qt::Key_Left, Qt::Key_Backspace, Qt::Key_Backspace})
    page.press(key);
  for (const auto& digit : {u"٣"_s, u"٤"_s}) page.compose({}, digit);
  EXPECT_EQ(page.focusedText(), u"123456"_s) << "they belong where he types them";
  page.press(Qt::Key_End);
  page.press(Qt::Key_Backspace);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(page.shows(u"Invalid OTP"_s));
  page.type(u"6"_s);
  page.press(Qt::Key_Return);
  page.click(u"OK"_s);
  EXPECT_TRUE(arrivesAt(u"/home"_s)) << location().toStdString();
}

// Whose account waits for its code, and whose is refused, is nobody else's business.
TEST_F(NewAddress, ThatWasGivenUpLeavesNothingOnOtherPages) {
  router->go(u"/login"_s);
  PageDriver page(container, {1280, 800});
  ASSERT_TRUE(page.shows(u"Remember me"_s));
  router->push(u"/register"_s).detach();
  fillIn(page);
  ASSERT_TRUE(page.shows(u"The address is taken"_s));

  service->gate.emplace();
  page.press(Qt::Key_Return);
  router->pop();
  std::exchange(service->gate, std::nullopt)->complete();
  ASSERT_TRUE(page.shows(u"Remember me"_s));
  deliverEvents();
  EXPECT_FALSE(page.find(u"The address is taken"_s));

  container.set(providers::emailAwaitingVerificationProvider, u"ada@example.com"_s);
  refusal = FakeSender::json(401, {{"message", "Wrong name or password"}});
  verified = true;
  enterAccount(page, u"bo"_s, u"wrong"_s);
  EXPECT_TRUE(page.shows(u"Wrong name or password"_s));
  EXPECT_FALSE(page.find(u"Verify Email"_s));
}

TEST_F(NewAddress, GivesWayToALinkFromOutside) {
  taken = false;
  router->go(u"/register"_s);
  PageDriver page(container, {1280, 800});
  fillIn(page);
  ASSERT_TRUE(page.shows(u"Verify Email"_s));
  router->go(u"/join/123456789"_s);
  ASSERT_TRUE(page.shows(u"Join Meeting"_s));
  deliverEvents();
  EXPECT_EQ(location(), u"/join/123456789"_s);
}

TEST_F(AuthPages, FieldsKeepTheirTextBetweenWideAndNarrow) {
  router->go(u"/register"_s);
  PageDriver page(container, {1280, 800});
  page.click(u"Name"_s);
  page.type(u"Ada King"_s);
  page.window().resize(420, 800);
  ASSERT_TRUE(page.shows(u"Confirm Password"_s));
  EXPECT_TRUE(page.shows(u"Ada King"_s));
  EXPECT_EQ(page.focusedText(), u"Ada King"_s);
}

// Answers invitations without a body that could be read.
class Invited : public AuthPages {
 protected:
  core::HttpResponse answerTo(const core::HttpRequest& call) override {
    if (call.path == u"/auth/invitation-info")
      return FakeSender::json(200, {{"valid", !isUsed}, {"email", "lina@example.com"}});
    if (call.path == u"/auth/accept-invite") accepted = std::get<Json>(call.body);
    if (call.path == u"/auth/accept-invite" && losesAnswers) {
      isUsed = true;
      throw core::HttpFailure(core::Trouble::offline);
    }
    if (call.path == u"/auth/accept-invite" || call.path == u"/auth/invitation-decline")
      return {200, {{u"content-type"_s, u"application/json"_s}}, "done"};
    return Account::answerTo(call);
  }
  Json accepted;
  bool losesAnswers = false, isUsed = false;
};

TEST_F(Invited, HasTheAccountAlsoWhenNoAnswerToldSo) {
  losesAnswers = true;
  PageDriver page(container, {1280, 800});
  router->go(u"/accept-invite?token=t1"_s);
  ASSERT_TRUE(page.shows(u"Invited as lina@example.com"_s));
  for (const auto& text : {u"lina"_s, u"S3cret-word"_s, u"S3cret-word"_s}) {
    page.type(text);
    page.press(Qt::Key_Return);
  }
  ASSERT_TRUE(page.shows(u"No internet connection"_s));
  page.click(u"Create account"_s);
  EXPECT_TRUE(page.shows(u"Account created! Please sign in."_s));
  EXPECT_EQ(service->count(u"/auth/accept-invite"_s), 1);
}

TEST_F(Invited, GetsAnAccountOrSaysNo) {
  PageDriver page(container, {1280, 800});
  router->go(u"/accept-invite?token=t1"_s);
  ASSERT_TRUE(page.shows(u"Invited as lina@example.com"_s));
  for (const auto& text : {u" li "_s, u"S3cret-word"_s, u"S3cret-word"_s}) {
    page.type(text);
    page.press(Qt::Key_Return);
  }
  EXPECT_TRUE(page.shows(u"Username must be at least 3 characters"_s));
  page.press(Qt::Key_Home);
  page.type(u" lu"_s);
  page.press(Qt::Key_Return);
  page.press(Qt::Key_Return);
  page.press(Qt::Key_Return);
  EXPECT_TRUE(page.shows(u"Account created! Please sign in."_s));
  EXPECT_EQ(accepted, Json({{"token", "t1"}, {"username", "lu li"}, {"password", "S3cret-word"}}));

  router->go(u"/decline-invite?token=t2"_s);
  page.click(u"Decline invitation"_s);
  EXPECT_TRUE(page.shows(u"Invitation declined"_s));
  // Another link starts the page anew.
  router->go(u"/decline-invite?token=t3"_s);
  EXPECT_TRUE(page.shows(u"Decline this invitation?"_s));
  page.click(u"Decline invitation"_s);
  page.click(u"Back to Login"_s);
  EXPECT_TRUE(arrivesAt(u"/login"_s));
}

TEST_F(AuthPages, LinksWithoutATokenAskNobody) {
  PageDriver page(container, {1280, 800});
  const std::pair<QString, QString> cases[] = {
      {u"/reset-password"_s, u"This reset link is invalid or has expired. Request a new one."_s},
      {u"/accept-invite?token="_s, u"This invitation link is invalid or has expired."_s},
      {u"/sso"_s, u"This sign-in link is invalid or has expired."_s}};
  const auto before = service->calls.size();
  for (const auto& [place, text] : cases) {
    router->go(place);
    EXPECT_TRUE(page.shows(text)) << place.toStdString();
  }
  for (const auto& call : service->calls.sliced(before)) EXPECT_EQ(call.path, u"/public/config"_s);
}

TEST_F(AuthPages, ATicketSignsInAndLeadsHome) {
  const LogLines log;
  PageDriver page(container, {1280, 800});
  router->go(u"/sso?ticket=t-4711"_s);
  EXPECT_TRUE(arrivesAt(u"/home"_s));
  EXPECT_FALSE(log.contain(u"t-4711"_s));
}

TEST_F(AuthPages, ATicketAsksBeforeItReplacesSomebody) {
  signIn(u"ben"_s);
  PageDriver page(container, {1280, 800});
  const QString question =
      u"You are signed in as ben@example.com. This link signs you out first."_s;
  router->go(u"/sso?ticket=t1"_s);
  ASSERT_TRUE(page.shows(question));
  rest();
  page.press(Qt::Key_Return);  // who is typing answers nothing
  page.click(u"Cancel"_s);
  EXPECT_TRUE(arrivesAt(u"/home"_s));
  EXPECT_EQ(userName(), u"ben"_s);
  rest();
  router->go(u"/sso?ticket=t2"_s);
  ASSERT_TRUE(page.shows(question));
  page.click(u"Sign in"_s);
  EXPECT_TRUE(waitUntil([&] { return userName() == u"ana"_s; }));
  EXPECT_TRUE(arrivesAt(u"/home"_s));
}

}  // namespace
