/*
 * Sends the account requests through the shared client and turns the answers into models. Sessions
 * are read from the "data" member, users through userOf(), which copes with several wrappings, and
 * a registration from the whole body. A failed call reaches the awaiting caller as an exception,
 * except in isResetTokenValid(), which turns it into a result.
 */
#include "data/datasources/auth_remote_datasource.h"

#include "config/env_config.h"
#include "data/datasources/replies.h"
#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using kit::Json;
using kit::Task;
using Answer = core::Response<Json>;

// Gives a null value when the answer has no "data"; changePassword() relies on that to tell that
// no session came.
Json dataOf(const Answer& answer) {
  const auto* data = kit::member(answer.data, "data");
  return data ? *data : Json();
}

// The service wraps a user in one way or the other, or not at all.
UserResponse userOf(const Answer& answer) {
  // "user" is tried before "data", and a null member is passed over: {"user": null, "data": {...}}
  // is read from "data". With neither, the whole body is taken as the user.
  for (const auto* key : {"user", "data"}) {
    const auto* user = kit::member(answer.data, key);
    if (user && !user->is_null()) return UserResponse::fromJson(*user);
  }
  return UserResponse::fromJson(answer.data);
}

}  // namespace

// The request comes by value, so that the coroutine owns it while the call is under way; a
// reference could outlive the caller's object.
Task<AuthResponse> AuthRemoteDatasource::login(LoginRequest request) {
  const auto answer = co_await client_->post(u"/auth/login"_s, request.toJson());
  co_return AuthResponse::fromJson(dataOf(answer));
}

Task<AuthResponse> AuthRemoteDatasource::signInWithGoogleDesktopCode(QString code,
                                                                     QString codeVerifier,
                                                                     QString redirectUri) {
  const Json body{{"code", code}, {"codeVerifier", codeVerifier}, {"redirectUri", redirectUri}};
  const auto answer = co_await client_->post(u"/auth/google/desktop"_s, body);
  co_return AuthResponse::fromJson(dataOf(answer));
}

Task<AuthResponse> AuthRemoteDatasource::consumeSso(QString ticket) {
  const QString path = u"/sso/consume"_s;
  // Logs the length of the ticket and not its text, because the ticket is exchanged for a session.
  kit::logDebug(u"[SSO] consumeSso POST "_s + config::EnvConfig::current().apiBaseUrl + path +
                u" ticket.len="_s + QString::number(ticket.size()));
  try {
    const Json body{{"ticket", ticket}};
    const auto answer = co_await client_->post(path, body);
    kit::logDebug(u"[SSO] consumeSso OK status="_s + QString::number(answer.status));
    co_return AuthResponse::fromJson(dataOf(answer));
  } catch (...) {
    kit::logDebug(u"[SSO] consumeSso FAILED: "_s + kit::currentErrorText());
    // The failure is only noted here; the caller still gets the original exception.
    throw;
  }
}

Task<> AuthRemoteDatasource::refreshToken() { return client_->renewSession(); }

Task<RegisterResponse> AuthRemoteDatasource::registerUser(RegisterRequest request) {
  const auto answer = co_await client_->post(u"/auth/register"_s, request.toJson());
  co_return RegisterResponse::fromJson(answer.data);
}

Task<> AuthRemoteDatasource::forgotPassword(ForgotPasswordRequest request) {
  // The body is asked for as text rather than JSON and then dropped, since only the outcome of the
  // call matters.
  co_await client_->post<QString>(u"/auth/forgot-password"_s, request.toJson());
}

Task<> AuthRemoteDatasource::resetPassword(ResetPasswordRequest request) {
  co_await client_->post<QString>(u"/auth/reset-password"_s, request.toJson());
}

Task<bool> AuthRemoteDatasource::isResetTokenValid(QString token) {
  try {
    const kit::QueryItems query{{u"token"_s, token}};
    const auto answer = co_await client_->get(u"/auth/reset-password/validate"_s, query);
    // {"valid": false} gives false; an answer without that member gives true, and so does a failed
    // call below. A true therefore does not prove that the service accepted the token.
    co_return kit::boolMember(answer.data, "valid").value_or(true);
  } catch (const std::exception&) {
    co_return true;
  }
}

Task<std::optional<AuthResponse>> AuthRemoteDatasource::changePassword(
    ChangePasswordRequest request) {
  const auto answer = co_await client_->post(u"/users/password"_s, request.toJson());
  const Json data = dataOf(answer);
  // Missing, null or plain text "data" means that no new session was opened, which is not a
  // failure: the password call itself has gone through by then.
  if (!data.is_object()) co_return std::nullopt;
  co_return AuthResponse::fromJson(data);
}

Task<UserResponse> AuthRemoteDatasource::getUserProfile() {
  const auto answer = co_await client_->get(u"/users/profile"_s);
  co_return userOf(answer);
}

Task<UserResponse> AuthRemoteDatasource::updateUserProfile(Json changes) {
  const auto answer = co_await client_->put(u"/users/profile"_s, changes);
  co_return userOf(answer);
}

Task<UserResponse> AuthRemoteDatasource::uploadAvatar(QByteArray picture, QString mimeType,
                                                      QString fileName) {
  const auto form = fileForm(picture, mimeType, fileName);
  const auto answer = co_await client_->post(u"/users/profile/avatar"_s, form);
  co_return userOf(answer);
}

Task<std::optional<kit::Instant>> AuthRemoteDatasource::deleteAccount() {
  const Json body{{"confirmation", ""}};
  const auto answer = co_await client_->remove(u"/users/me"_s, body);
  const auto purgeAfter = kit::textMember(dataOf(answer), "purgeAfter");
  // An empty result tells only that no readable date came with the answer, not that the deletion
  // failed.
  co_return purgeAfter ? kit::Instant::parse(*purgeAfter) : std::nullopt;
}

const kit::Provider<std::shared_ptr<AuthRemoteDatasource>> authRemoteDatasourceProvider{
    "authRemoteDatasource", [](kit::Ref ref) {
      return std::make_shared<AuthRemoteDatasource>(ref.read(core::apiClientProvider));
    }};

}  // namespace data
