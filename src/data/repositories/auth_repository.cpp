#include "data/repositories/auth_repository.h"

#include "config/env_config.h"
#include "data/repositories/replies.h"
#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace data {

using core::ApiException;
using kit::Json;
using kit::Task;

namespace {

Json dataOf(const core::Response<Json>& answer) {
  const auto* data = kit::member(answer.data, "data");
  return data ? *data : Json();
}

// The service wraps a user in one way or the other, or not at all.
UserResponse userOf(const core::Response<Json>& answer) {
  for (const auto* key : {"user", "data"}) {
    const auto* user = kit::member(answer.data, key);
    if (user && !user->is_null()) return UserResponse::fromJson(*user);
  }
  return UserResponse::fromJson(answer.data);
}

}  // namespace

Task<UserResponse> AuthRepository::login(QString username, QString password) {
  const LoginRequest request{username, password};
  try {
    co_return co_await signIn(client_->post(u"/auth/login"_s, request.toJson()));
  } catch (...) {
    kit::logDebug(u"AuthRepository.login failed: "_s + kit::currentErrorText());
    throw;
  }
}

Task<UserResponse> AuthRepository::loginWithSsoTicket(QString ticket) {
  const QString path = u"/sso/consume"_s;
  kit::logDebug(u"[SSO] consumeSso POST "_s + config::EnvConfig::current().apiBaseUrl + path +
                u" ticket.len="_s + QString::number(ticket.size()));
  try {
    const Json body{{"ticket", ticket}};
    const auto user = co_await signIn(client_->post(path, body));
    kit::logDebug(u"[SSO] consumeSso OK"_s);
    co_return user;
  } catch (...) {
    kit::logDebug(u"[SSO] consumeSso FAILED: "_s + kit::currentErrorText());
    throw;
  }
}

Task<UserResponse> AuthRepository::loginWithGoogleDesktopCode(QString code, QString codeVerifier,
                                                              QString redirectUri) {
  const Json body{{"code", code}, {"codeVerifier", codeVerifier}, {"redirectUri", redirectUri}};
  return signIn(client_->post(u"/auth/google/desktop"_s, body));
}

Task<UserResponse> AuthRepository::signIn(Answer request) {
  const auto kept = shared_from_this();
  const auto mine = signIns_.next();
  const auto answer = co_await request;
  const auto response = AuthResponse::fromJson(dataOf(answer));
  if (!mine.current()) throw ApiException(core::textOf(core::Trouble::cancelled));
  co_return co_await persist(response);
}

Task<UserResponse> AuthRepository::persist(AuthResponse response) {
  const auto kept = shared_from_this();
  co_await saved_->saveAuthResponse(response);
  if (!co_await saved_->hasTokens())
    throw ApiException(u"Login succeeded but session could not be saved on this device."_s);
  co_return response.user;
}

Task<RegisterResponse> AuthRepository::registerUser(RegisterRequest request) {
  const auto answer = co_await client_->post(u"/auth/register"_s, request.toJson());
  co_return RegisterResponse::fromJson(answer.data);
}

Task<> AuthRepository::refreshToken() { return client_->renewSession(); }

Task<> AuthRepository::logout() {
  const auto kept = shared_from_this();
  signIns_.next();
  try {
    co_await saved_->clearAll();
    co_return;
  } catch (const std::exception&) {
    kit::logWarning(u"[session] the stored session is removed once more: "_s +
                    kit::currentErrorText());
  }
  co_await saved_->clearAll();
}

Task<> AuthRepository::forgotPassword(QString email) {
  const ForgotPasswordRequest request{email};
  return finishing(client_->post<QString>(u"/auth/forgot-password"_s, request.toJson()));
}
Task<> AuthRepository::resetPassword(QString token, QString newPassword) {
  const ResetPasswordRequest request{token, newPassword};
  return finishing(client_->post<QString>(u"/auth/reset-password"_s, request.toJson()));
}
Task<bool> AuthRepository::isResetTokenValid(QString token) {
  try {
    const kit::QueryItems query{{u"token"_s, token}};
    const auto answer = co_await client_->get(u"/auth/reset-password/validate"_s, query);
    co_return kit::boolMember(answer.data, "valid").value_or(true);
  } catch (const std::exception&) {
    co_return true;
  }
}

Task<bool> AuthRepository::changePassword(ChangePasswordRequest request) {
  const auto kept = shared_from_this();
  const auto session = saved_->session();
  const auto answer = co_await client_->post(u"/users/password"_s, request.toJson());
  const Json renewed = dataOf(answer);
  if (!kit::member(renewed, "accessToken")) co_return false;
  const auto response = AuthResponse::fromJson(renewed);
  if (session.current()) co_await persist(response);
  co_return true;
}

Task<UserResponse> AuthRepository::getUserProfile() {
  return keepProfile(client_->get(u"/users/profile"_s));
}
Task<UserResponse> AuthRepository::updateUserProfile(QString firstName, QString lastName) {
  const Json names{{"firstName", firstName}, {"lastName", lastName}};
  return keepProfile(client_->put(u"/users/profile"_s, names));
}
Task<UserResponse> AuthRepository::uploadAvatar(QByteArray picture, QString mimeType,
                                                QString fileName) {
  const auto form = fileForm({{}, fileName, mimeType, picture, {}});
  co_return co_await keepProfile(client_->post(u"/users/profile/avatar"_s, form));
}

Task<UserResponse> AuthRepository::keepProfile(Answer request) {
  const auto kept = shared_from_this();
  const auto session = saved_->session();
  const auto answer = co_await request;
  const auto user = userOf(answer);
  if (session.current()) co_await saved_->saveUser(user);
  co_return user;
}

Task<std::optional<kit::Instant>> AuthRepository::deleteAccount() {
  const Json body{{"confirmation", ""}};
  const auto answer = co_await client_->remove(u"/users/me"_s, body);
  const auto purgeAfter = kit::textMember(dataOf(answer), "purgeAfter");
  co_return purgeAfter ? kit::Instant::parse(*purgeAfter) : std::nullopt;
}
Task<bool> AuthRepository::isLoggedIn() { return saved_->isLoggedIn(); }
Task<std::optional<UserResponse>> AuthRepository::getCachedUser() { return saved_->getUser(); }

const kit::Provider<std::shared_ptr<AuthRepository>> authRepositoryProvider{
    "authRepository", [](kit::Ref ref) {
      return std::make_shared<AuthRepository>(ref.read(core::apiClientProvider),
                                              ref.read(savedSessionProvider));
    }};

}  // namespace data
