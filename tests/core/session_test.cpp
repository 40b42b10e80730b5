#include "core/session_flags.h"
#include "core/utils/server_time.h"
#include "fake_service/fake_sender.h"
#include "testing/testing.h"

using namespace core;
using namespace testing_kit;
using namespace std::chrono_literals;
using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using kit::Json;

namespace {

// The service accepts one access token at a time and gives a new one for the refresh token.
class Session : public testing::Test {
 protected:
  Session() {
    service->answer = [this](const HttpRequest& call) { return answerTo(call); };
    storage = container.read(services::storageServiceProvider);
    client = container.read(apiClientProvider);
  }

  QString tokenFor(kit::Duration life, int number = 0) const {
    const auto expiry = (clock->now() + life).micros() / 1'000'000;
    const Json claims{{"exp", expiry}, {"n", number}};
    return u"head."_s +
           QString::fromLatin1(kit::toJsonBytes(claims).toBase64(QByteArray::Base64UrlEncoding |
                                                                 QByteArray::OmitTrailingEquals)) +
           u".sign"_s;
  }

  HttpResponse answerTo(const HttpRequest& call) {
    if (call.path == u"/auth/refresh") {
      if (refreshStatus != 200) return FakeSender::json(refreshStatus, Json::object());
      accepted = tokenFor(1h, ++renewals);
      return FakeSender::json(200,
                              {{"data", {{"accessToken", accepted}, {"refreshToken", "next"}}}});
    }
    if (bearerOf(call) == accepted) return FakeSender::json(200, {{"path", call.path}});
    return FakeSender::json(401, refusal);
  }

  static QString bearerOf(const HttpRequest& call) {
    for (const auto& [name, value] : call.headers)
      if (name.compare(u"authorization"_s, Qt::CaseInsensitive) == 0)
        return value.sliced(QStringView(u"Bearer ").size());
    return {};
  }

  QString failureOf(kit::Task<Response<Json>> call) {
    try {
      await(std::move(call));
    } catch (const ApiException& error) {
      return error.message();
    }
    return u"no failure"_s;
  }

  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  std::shared_ptr<FakeSender> service = std::make_shared<FakeSender>();
  QString accepted;
  int refreshStatus = 200;
  int renewals = 0;
  Json refusal = Json::object();
  kit::Container container{[this] {
    auto overrides = FakeSender::overrides(service);
    overrides.push_back(kit::overrideWith(
        kit::clockProvider, [this](kit::Ref) -> std::shared_ptr<kit::Clock> { return clock; }));
    return overrides;
  }()};
  std::shared_ptr<services::StorageService> storage;
  std::shared_ptr<ApiClient> client;
};

TEST_F(Session, TwentyCallsWithAnExpiredTokenCauseOneRenewal) {
  // Expired by our clock, by the service's alone, and about to expire.
  for (const auto life : {-1s, 10s}) {
    const int before = renewals;
    await(storage->saveTokens(tokenFor(life), u"refresh"_s));
    service->gate.emplace();
    std::vector<kit::Task<Response<Json>>> calls;
    for (int i = 0; i < 20; ++i) calls.push_back(client->get(u"/meetings/%1"_s.arg(i)));
    deliverEvents();
    service->gate->complete();
    service->gate.reset();
    for (int i = 0; i < 20; ++i)
      EXPECT_EQ(await(std::move(calls[i])).data["path"].get<QString>(), u"/meetings/%1"_s.arg(i));
    EXPECT_EQ(renewals, before + 1);
  }
  EXPECT_EQ(await(storage->getRefreshToken()), u"next"_s);
}

TEST_F(Session, ATokensAgeIsToldByTheServicesClock) {
  await(storage->saveTokens(tokenFor(1h), u"refresh"_s));
  updateServerClockOffset((clock->now() + 2h).millis(), *clock);
  await(client->get(u"/meetings"_s));
  updateServerClockOffset(clock->now().millis(), *clock);
  EXPECT_EQ(renewals, 1);
}

TEST_F(Session, AllWhoAskForNewTokensShareOneRenewal) {
  await(storage->saveTokens(tokenFor(-1s), u"refresh"_s));
  service->gate.emplace();
  auto daily = client->renewSession();
  auto call = client->get(u"/plans"_s);
  deliverEvents();
  std::exchange(service->gate, std::nullopt)->complete();
  await(std::move(daily));
  EXPECT_EQ(await(std::move(call)).status, 200);
  EXPECT_EQ(renewals, 1);
}

TEST_F(Session, WhoIsOfflineIsToldSo) {
  await(storage->saveTokens(tokenFor(-1s), u"refresh"_s));
  service->answer = [](const HttpRequest&) -> HttpResponse { throw HttpFailure(Trouble::offline); };
  LogLines log;
  EXPECT_EQ(failureOf(client->get(u"/plans"_s)), u"No internet connection"_s);
  EXPECT_TRUE(log.contain(u"could not be renewed: No internet connection"_s));
  EXPECT_TRUE(await(storage->hasTokens()));
}

TEST_F(Session, ARefusalThatArrivesAfterTheRenewalIsTriedAgain) {
  await(storage->saveTokens(tokenFor(10s), u"refresh"_s));
  const kit::Completer<> slow;
  service->gate = slow;
  auto late = client->get(u"/late"_s);
  service->gate.reset();
  await(client->get(u"/quick"_s));
  slow.complete();
  EXPECT_EQ(await(std::move(late)).status, 200);
  EXPECT_EQ(renewals, 1);
}

TEST_F(Session, ARenewalThatEndsAfterSignOutChangesNothing) {
  for (const int status : {200, 401}) {
    refreshStatus = status;
    await(storage->saveTokens(tokenFor(-1s), u"refresh"_s));
    service->gate.emplace();
    auto call = client->get(u"/users/profile"_s);
    await(storage->clearTokens());
    await(storage->saveTokens(u"other"_s, u"other-refresh"_s));
    service->gate->complete();
    service->gate.reset();
    EXPECT_EQ(failureOf(std::move(call)), u"Request was cancelled"_s);
    EXPECT_EQ(await(storage->getAccessToken()), u"other"_s);
    EXPECT_EQ(await(storage->getRefreshToken()), u"other-refresh"_s);
    EXPECT_FALSE(container.read(sessionRevokedProvider));
  }
}

TEST_F(Session, ALateRefusalOfAnOldSessionLeavesTheNewOneAlone) {
  refusal = {{"code", "SESSION_REVOKED"}};
  await(storage->saveTokens(tokenFor(1h), u"refresh"_s));
  service->gate.emplace();
  auto call = client->get(u"/users/profile"_s);
  await(storage->clearTokens());
  await(storage->saveTokens(u"new"_s, u"new-refresh"_s));
  service->gate->complete();
  EXPECT_NE(failureOf(std::move(call)), u"no failure"_s);
  EXPECT_EQ(await(storage->getAccessToken()), u"new"_s);
  EXPECT_FALSE(container.read(sessionRevokedProvider));
}

TEST_F(Session, OnlyARefusedRenewalEndsTheSession) {
  const auto saying = [](int status, const QString& type, const QByteArray& body) {
    return HttpResponse{status, {{u"content-type"_s, type}}, body};
  };
  const auto ours = [](int status) { return FakeSender::json(status, Json::object()); };
  const std::pair<HttpResponse, bool> answers[] = {
      {ours(503), false},
      {ours(429), false},
      {ours(400), true},
      {ours(401), true},
      {ours(403), true},
      {ours(410), true},
      {FakeSender::json(200, {{"success", false}}), true},
      {FakeSender::json(404, {{"code", "ACCOUNT_DISABLED"}}), true},
      // What stands before the service, as while that starts anew.
      {ours(404), false},
      {saying(404, u"text/plain"_s, "404 page not found"), false},
      {saying(400, u"text/plain"_s, "Bad Request"), false},
      {saying(403, u"text/html"_s, "<html></html>"), false},
      {{302}, false},
      {{401}, true}};
  for (const auto& [answer, ends] : answers) {
    await(storage->saveTokens(tokenFor(-1s), u"refresh"_s));
    container.set(sessionRevokedProvider, false);
    service->answer = [answer](const HttpRequest&) { return answer; };
    EXPECT_EQ(failureOf(client->get(u"/plans"_s)), u"Request was cancelled"_s);
    EXPECT_EQ(container.read(sessionRevokedProvider), ends) << answer.status;
    EXPECT_EQ(await(storage->hasTokens()), !ends) << answer.status;
  }
  EXPECT_EQ(container.read(sessionEndedReasonProvider), SessionEndedReason::tokenUnusable);
}

TEST_F(Session, NobodyIsANamelessGuestBeforeHeIsToldOfTheEnd) {
  refusal = {{"code", "TOKEN_UNUSABLE"}};
  await(storage->saveTokens(tokenFor(1h), u"refresh"_s));
  failureOf(client->get(u"/plans"_s));
  const auto before = service->calls.size();
  EXPECT_EQ(failureOf(client->post(u"/meetings/m1/livekit/token"_s)),
            u"You are not authorized. Please log in again."_s);
  EXPECT_EQ(service->calls.size(), before);
  failureOf(client->post(u"/auth/login"_s));
  EXPECT_EQ(service->calls.size(), before + 1);
}

TEST_F(Session, TheServiceEndsTheSessionWithAReason) {
  struct Case {
    const char* code;
    bool changingPassword;
    std::optional<SessionEndedReason> reason;
  };
  const Case cases[] = {
      {"SESSION_REVOKED", true, std::nullopt},
      {"SESSION_REVOKED", false, SessionEndedReason::passwordChanged},
      {"TOKEN_UNUSABLE", true, SessionEndedReason::tokenUnusable},
      {"ACCOUNT_DISABLED", false, SessionEndedReason::accountDisabled},
  };
  for (const auto& row : cases) {
    container.set(sessionRevokedProvider, false);
    container.set(passwordChangeInFlightProvider, row.changingPassword);
    await(storage->saveTokens(tokenFor(1h), u"refresh"_s));
    refusal = {{"code", row.code}};
    failureOf(client->get(u"/plans"_s));
    EXPECT_EQ(container.read(sessionRevokedProvider), row.reason.has_value()) << row.code;
    EXPECT_EQ(await(storage->hasTokens()), !row.reason) << row.code;
    if (row.reason) {
      EXPECT_EQ(container.read(sessionEndedReasonProvider), *row.reason);
    }
  }
}

TEST_F(Session, ARefusedTokenIsRenewedOnceWhateverTheClocksSay) {
  await(storage->saveTokens(tokenFor(5min), u"refresh"_s));
  EXPECT_EQ(await(client->get(u"/plans"_s)).status, 200);
  EXPECT_EQ(renewals, 1);

  // What is refused even then is refused for another reason.
  service->answer = [this](const HttpRequest& call) {
    return call.path == u"/auth/refresh" ? answerTo(call) : FakeSender::json(401, refusal);
  };
  for (int i = 0; i < 3; ++i) EXPECT_NE(failureOf(client->get(u"/plans"_s)), u"no failure"_s);
  EXPECT_EQ(renewals, 2);
}

TEST_F(Session, PublicCallsGoOutWithoutToken) {
  await(storage->saveTokens(tokenFor(1h), u"refresh"_s));
  for (const auto& path : {u"/auth/login"_s, u"/auth/invitation-decline"_s, u"/sso/consume"_s,
                           u"/auth/google/desktop"_s, u"/meetings/public/abc/joinability"_s}) {
    failureOf(client->post(path));
    EXPECT_EQ(bearerOf(service->calls.last()), QString()) << path.toStdString();
  }
}

}  // namespace
