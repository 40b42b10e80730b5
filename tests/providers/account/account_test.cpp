#include "providers/account/account_service.h"
#include "providers/account/email_verification.h"
#include "providers/joining/guest.h"

using namespace account_test;
using namespace testing_kit;
using providers::AuthState;

namespace {

core::HttpResponse refusalWith(int status, const char* code, const char* message) {
  return FakeSender::json(status, {{"code", code}, {"message", message}});
}

TEST_F(Account, AStoredSessionIsRestoredAndItsTokensRenewedOnceADay) {
  await(storage->saveTokens(tokenOf(u"ana"_s), u"refresh"_s));
  await(storage->saveUserData(userJson(u"ana"_s)));
  service->answer = [&](const core::HttpRequest& call) {
    if (call.path != u"/auth/refresh") return answerTo(call);
    return FakeSender::json(200, {{"data", {{"accessToken", tokenOf(u"renewed"_s)}}}});
  };
  start();
  EXPECT_EQ(userName(), u"ana"_s);
  ASSERT_TRUE(waitUntil([&] { return service->calls.size() == 2; }));
  deliverEvents();
  EXPECT_EQ(service->count(u"/users/profile"_s), 1);
  EXPECT_EQ(await(storage->getAccessToken()), tokenOf(u"renewed"_s));
  EXPECT_EQ(await(storage->getRefreshToken()), u"refresh"_s);

  container.invalidate(providers::authNotifierProvider);
  start();
  ASSERT_TRUE(waitUntil([&] { return service->calls.size() == 3; }));
  deliverEvents();
  EXPECT_EQ(service->count(u"/auth/refresh"_s), 1);
}

TEST_F(Account, AProgramThatNobodyRestartsRenewsItsTokensEveryDay) {
  service->answer = [&](const core::HttpRequest& call) {
    if (call.path != u"/auth/refresh") return answerTo(call);
    return FakeSender::json(200, {{"data", {{"accessToken", tokenOf(u"renewed"_s)}}}});
  };
  start();
  signIn(u"ana"_s);
  for (int day = 1; day <= 3; ++day) {
    clock->advance(std::chrono::hours(24));
    EXPECT_TRUE(waitUntil([&] { return service->count(u"/auth/refresh"_s) == day; }));
  }
}

TEST_F(Account, TokensWithoutAUserAreNoSession) {
  await(storage->saveTokens(tokenOf(u"ana"_s), u"refresh"_s));
  start();
  EXPECT_TRUE(state().isUnauthenticated());
  EXPECT_TRUE(service->calls.isEmpty());
}

TEST_F(Account, ARefusedSignInTellsWhyUntilTheErrorIsCleared) {
  start();
  refusal = refusalWith(401, "BAD", "Wrong password");
  signIn(u"ana"_s);
  EXPECT_EQ(state(), AuthState::failed(u"Wrong password"_s));
  account()->clearError();
  EXPECT_TRUE(state().isUnauthenticated());
}

TEST_F(Account, AnUnverifiedAddressWaitsForItsCode) {
  start();
  refusal = refusalWith(401, "EMAIL_NOT_VERIFIED", "Verify first");
  signIn(u"ana"_s);
  EXPECT_TRUE(state().isUnauthenticated());
  EXPECT_EQ(container.read(providers::emailAwaitingVerificationProvider), u"ana"_s);
}

TEST_F(Account, AFailureOfTheSignedInUserIsToldAndChangesNothing) {
  start();
  signIn(u"ana"_s);
  const auto before = state();
  refusal = refusalWith(500, "DOWN", "Try later");
  const auto same = [&](providers::AuthNotifier::Failure failure) {
    EXPECT_EQ(failure, u"Try later"_s);
    EXPECT_EQ(state(), before);
  };
  same(await(account()->updateUserProfile(u"A"_s, u"B"_s)));
  same(await(account()->refreshUserProfile()));
  same(await(account()->uploadAvatar("x", u"image/png"_s, u"a.png"_s)));
  same(await(account()->deleteAccount()));
  same(await(account()->changePassword(u"old"_s, u"new"_s)));
  same(await(account()->forgotPassword(u"ana@example.com"_s)));
  EXPECT_FALSE(container.read(core::passwordChangeInFlightProvider));
}

// Some services refuse with a success whose body says otherwise.
TEST_F(Account, ARefusalMayCallItselfASuccess) {
  const auto no = FakeSender::json(200, {{"success", false}, {"message", "Not this one"}});
  start();
  refusal = no;
  EXPECT_FALSE(await(account()->registerUser(u"ana"_s, u"secret"_s, u"secret"_s, {}, {}, {})));
  EXPECT_EQ(state().error(), u"Not this one"_s);
  refusal.reset();
  signIn(u"ana"_s);
  refusal = no;
  const std::function<kit::Task<providers::AuthNotifier::Failure>()> acts[] = {
      [&] { return account()->forgotPassword(u"ana@example.com"_s); },
      [&] { return account()->resetPassword(u"t1"_s, u"new"_s); },
      [&] { return account()->changePassword(u"old"_s, u"new"_s); },
      [&] { return account()->updateUserProfile(u"A"_s, u"B"_s); },
      [&] { return account()->deleteAccount(); }};
  for (const auto& act : acts) EXPECT_EQ(await(act()), u"Not this one"_s);
  EXPECT_EQ(userName(), u"ana"_s);
}

// The service ends the old session and says no more than that it is done.
TEST_F(Account, WhoChangesHisPasswordStaysSignedIn) {
  start();
  signIn(u"ana"_s);
  service->answer = [&](const core::HttpRequest& call) {
    if (call.path == u"/users/password") return FakeSender::json(200, {{"success", true}});
    auto session = sessionJson(u"ana"_s);
    session["data"]["refreshToken"] = std::get<Json>(call.body)["password"];
    return FakeSender::json(200, session);
  };
  EXPECT_EQ(await(account()->changePassword(u"old"_s, u"new"_s)), std::nullopt);
  EXPECT_EQ(await(storage->getRefreshToken()), u"new"_s);
  EXPECT_EQ(userName(), u"ana"_s);
}

TEST_F(Account, WhoDeletesTheAccountIsNotToldThatAnAdministratorDid) {
  const auto client = container.read(core::apiClientProvider);
  for (const bool isAnswered : {true, false}) {
    start();
    signIn(u"ana"_s);
    storage->saveLoginUsername(u"Ana"_s);
    await(storage->saveLoginPassword(u"secret"_s));
    service->answer = [&](const core::HttpRequest& call) {
      if (call.path == u"/plans")
        return refusalWith(401, "ACCOUNT_DISABLED", "This account has been disabled");
      if (call.method == "DELETE" && !isAnswered) throw core::HttpFailure(core::Trouble::offline);
      // Another call meets the deleted account before this answer is here.
      if (call.method == "DELETE") client->get(u"/plans"_s).detach();
      return answerTo(call);
    };
    EXPECT_EQ(await(account()->deleteAccount()).has_value(), !isAnswered);
    EXPECT_EQ(state().isUnauthenticated(), isAnswered);
    EXPECT_EQ(await(storage->getSavedLoginPassword()).value_or(QString()).isEmpty(), isAnswered);
    EXPECT_FALSE(container.read(core::sessionRevokedProvider));
  }
  EXPECT_THROW(await(client->get(u"/plans"_s)), core::ApiException);
  EXPECT_TRUE(container.read(core::sessionRevokedProvider));
  EXPECT_EQ(container.read(core::sessionEndedReasonProvider),
            core::SessionEndedReason::accountDeleted);
}

TEST_F(Account, TheFirstPasswordMayComeWithAName) {
  start();
  service->answer = [&](const core::HttpRequest& call) {
    if (call.path == u"/users/password") return FakeSender::json(200, {{"success", true}});
    auto session = sessionJson(u"ana"_s);
    session["data"]["user"]["passwordLoginEnabled"] = false;
    return FakeSender::json(200, session);
  };
  signIn(u"ana"_s);
  ASSERT_FALSE(state().user()->passwordLoginEnabled);
  EXPECT_EQ(await(account()->changePassword({}, u"new"_s, u"  "_s)), std::nullopt);
  EXPECT_TRUE(state().user()->passwordLoginEnabled);
  EXPECT_EQ(userName(), u"ana"_s) << "a name of blanks is none";
}

TEST_F(Account, ATicketSignsOutWhoeverIsThereEvenWhenItIsWorthless) {
  start();
  signIn(u"ben"_s);
  refusal = refusalWith(401, "USED", "This link has expired");
  await(account()->loginWithSsoTicket(u"old"_s));
  EXPECT_EQ(state().error(), u"This link has expired"_s);
  EXPECT_FALSE(await(storage->hasTokens()));
}

const kit::Cell<int> notes{"notes", 0};

TEST_F(Account, WhatBelongsToASessionEndsWithItWhicheverWayThatEnds) {
  const std::pair<const char*, std::function<void()>> ends[] = {
      {"signing out", [&] { await(account()->logout()); }},
      {"another sign-in", [&] { signIn(u"ben"_s); }},
      {"a ticket", [&] { await(account()->loginWithSsoTicket(u"t"_s)); }},
      {"deleting the account", [&] { await(account()->deleteAccount()); }},
  };
  start();
  for (const auto& [way, end] : ends) {
    SCOPED_TRACE(way);
    signIn(u"ana"_s);
    container.set(notes, 1);
    await(account()->refreshUserProfile());
    EXPECT_EQ(container.read(notes), 1) << "the same session goes on";
    end();
    EXPECT_EQ(container.read(notes), 0);
  }
}

// What one person chose on the device and did in this run, as the next one finds it.
TEST_F(Account, EveryChangeOfPersonBeginsAnew) {
  struct Step {
    const char* what;
    std::function<void()> comes;
    int finds;  // the number of the step whose choices are there, 0 for none
    bool goesOn = false;
  };
  const auto guest = [&](const QString& name) {
    return [&, name] { providers::enterAsGuest(container, u"meets "_s + name, name); };
  };
  const auto account = [&](const QString& name) { return [&, name] { signIn(name); }; };
  const auto leaves = [&] { await(this->account()->logout()); };
  const Step steps[] = {
      {"a guest", guest(u"Ada"_s), 0},
      {"the same guest", guest(u"Ada"_s), 1, true},
      {"another guest", guest(u"Bo"_s), 0},
      {"who signs in", account(u"ana"_s), 0},
      {"and out", leaves, 0},
      {"a guest of before", guest(u"Ada"_s), 0, true},  // nobody else has been there since
      {"another account", account(u"ben"_s), 0},
      {"the account of before", account(u"ana"_s), 4},
      {"out again", leaves, 0},
      {"the other one", account(u"ben"_s), 7},
  };
  start();
  int number = 0;
  for (const auto& [what, comes, finds, goesOn] : steps) {
    SCOPED_TRACE(what);
    comes();
    const int before = number++;
    EXPECT_EQ(storage->getString(u"display_prefs"_s).value_or(QString()),
              goesOn      ? QString::number(before)
              : finds > 0 ? QString::number(finds)
                          : QString());
    EXPECT_EQ(container.read(notes), goesOn ? before : 0);
    storage->setString(u"display_prefs"_s, QString::number(number));
    container.set(notes, number);
  }
}

TEST_F(Account, APasswordThatWasChangedWithoutAnAnswerHolds) {
  start();
  signIn(u"ana"_s);
  for (const bool isChanged : {true, false}) {
    await(storage->saveLoginPassword(u"old"_s));
    service->answer = [&](const core::HttpRequest& call) -> core::HttpResponse {
      if (call.path == u"/users/password") throw core::HttpFailure(core::Trouble::offline);
      if (call.path == u"/auth/login" && !isChanged)
        return refusalWith(401, "BAD", "Wrong password");
      return answerTo(call);
    };
    const auto failure = await(account()->changePassword(u"old"_s, u"new"_s));
    EXPECT_EQ(failure.has_value(), !isChanged);
    EXPECT_EQ(userName(), u"ana"_s);
    EXPECT_EQ(await(storage->getSavedLoginPassword()), isChanged ? u"new"_s : u"old"_s);
  }
}

// The first try has reached the service, or not; nobody was told.
TEST_F(Account, WhatWasDoneWithoutAnAnswerIsNotAskedForAgain) {
  const QString registering = u"/auth/register"_s, resetting = u"/auth/reset-password"_s;
  const auto register_ = [&] {
    return await(
               account()->registerUser(u"ana"_s, u"secret-1"_s, u"secret-1"_s, u"A"_s, u"B"_s, {}))
        .has_value();
  };
  const auto reset = [&] { return !await(account()->resetPassword(u"t1"_s, u"secret-2"_s)); };
  const std::pair<QString, std::function<bool()>> acts[] = {{registering, register_},
                                                            {resetting, reset}};
  start();
  for (const auto& [path, act] : acts)
    for (const bool isDone : {true, false}) {
      SCOPED_TRACE(path.toStdString() + (isDone ? " done" : " not done"));
      service->calls.clear();
      service->answer = [&](const core::HttpRequest& call) -> core::HttpResponse {
        if (call.path == path && service->count(path) == 1)
          throw core::HttpFailure(core::Trouble::offline);
        if (call.path == path && isDone) return refusalWith(409, "TAKEN", "This is not new");
        if (call.path == registering) return FakeSender::json(200, {{"success", true}});
        if (call.path == resetting + u"/validate"_s)
          return FakeSender::json(200, {{"valid", !isDone}});
        if (call.path == u"/auth/login")
          return refusalWith(401, isDone ? "EMAIL_NOT_VERIFIED" : "BAD", "No");
        return answerTo(call);
      };
      EXPECT_FALSE(act());
      EXPECT_TRUE(act());
      EXPECT_EQ(service->count(path), isDone ? 1 : 2);
      EXPECT_EQ(container.read(providers::emailAwaitingVerificationProvider).has_value(),
                isDone && path == registering);
    }
}

TEST_F(Account, NoPasswordOrTokenReachesTheLog) {
  LogLines log;
  start();
  signIn(u"ana"_s);
  await(account()->loginWithSsoTicket(u"ticket-1"_s));
  refusal = refusalWith(500, "DOWN", "Try later");
  signIn(u"ana"_s);
  EXPECT_TRUE(log.contain(u"Try later"_s));
  for (const auto& secret : {u"secret"_s, tokenOf(u"ana"_s), u"ana-refresh"_s, u"ticket-1"_s})
    EXPECT_FALSE(log.contain(secret)) << secret.toStdString();
}

}  // namespace
