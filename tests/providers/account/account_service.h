// The account half of a service: whoever signs in is himself, and calls can be held up.
#pragma once

#include "core/session_flags.h"
#include "fake_service/fake_sender.h"
#include "kit/state/basics.h"
#include "providers/account/auth_notifier.h"
#include "testing/testing.h"

namespace account_test {

using namespace Qt::StringLiterals;
using fake_service::FakeSender;
using kit::Json;

inline Json userJson(const QString& name) {
  return {{"id", name == u"ana" ? 1 : 2}, {"email", name + u"@example.com"_s}, {"username", name}};
}

// Lasts longer than any test, so that no call asks for a new one.
inline QString tokenOf(const QString& name) {
  const auto claims = kit::toJsonBytes({{"exp", 4'000'000'000}, {"sub", name}});
  return u"a."_s + QString::fromLatin1(claims.toBase64(QByteArray::Base64UrlEncoding)) + u".c"_s;
}

inline Json sessionJson(const QString& name) {
  return {{"data",
           {{"accessToken", tokenOf(name)},
            {"refreshToken", name + u"-refresh"_s},
            {"user", userJson(name)}}}};
}

class Account : public testing::Test {
 protected:
  explicit Account(std::vector<kit::Override> more = {}) : container(overrides(std::move(more))) {
    service->answer = [this](const core::HttpRequest& call) { return answerTo(call); };
    storage = container.read(services::storageServiceProvider);
  }

  virtual core::HttpResponse answerTo(const core::HttpRequest& call) {
    if (refusal) return *refusal;
    if (call.path == u"/auth/login") {
      const auto& body = std::get<Json>(call.body);
      return FakeSender::json(200, sessionJson(*kit::textMember(body, "username")));
    }
    if (call.path == u"/users/password" || call.path == u"/sso/consume")
      return FakeSender::json(200, sessionJson(u"ana"_s));
    if (call.path.startsWith(u"/users/profile"))
      return FakeSender::json(200, {{"user", userJson(u"ana"_s)}});
    return FakeSender::json(200, Json::object());
  }

  providers::AuthState state() const { return container.read(providers::authNotifierProvider); }
  std::shared_ptr<providers::AuthNotifier> account() const {
    return container.holder(providers::authNotifierProvider);
  }
  QString userName() const { return state().user() ? state().user()->username : QString(); }

  // Ends when the start has looked for a stored session.
  void start() {
    ASSERT_TRUE(
        testing_kit::waitUntil([this] { return !state().isInitial() && !state().isLoading(); }));
  }
  void signIn(const QString& name) { testing_kit::await(account()->login(name, u"secret"_s)); }

  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  std::shared_ptr<FakeSender> service = std::make_shared<FakeSender>();
  std::optional<core::HttpResponse> refusal;
  kit::Container container;
  std::shared_ptr<services::StorageService> storage;

 private:
  std::vector<kit::Override> overrides(std::vector<kit::Override> all) {
    std::ranges::copy(FakeSender::overrides(service), std::back_inserter(all));
    all.push_back(kit::overrideWith(
        kit::clockProvider, [this](kit::Ref) -> std::shared_ptr<kit::Clock> { return clock; }));
    return all;
  }
};

}  // namespace account_test
