#include "data/repositories/auth_repository.h"

#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace data {

using core::ApiException;
using kit::Task;

Task<UserResponse> AuthRepository::login(QString username, QString password) {
  const LoginRequest request{username, password};
  try {
    co_return co_await signIn(remote_->login(request));
  } catch (...) {
    kit::logDebug(u"AuthRepository.login failed: "_s + kit::currentErrorText());
    throw;
  }
}

Task<UserResponse> AuthRepository::loginWithSsoTicket(QString ticket) {
  return signIn(remote_->consumeSso(ticket));
}

Task<UserResponse> AuthRepository::loginWithGoogleDesktopCode(QString code, QString codeVerifier,
                                                              QString redirectUri) {
  return signIn(remote_->signInWithGoogleDesktopCode(code, codeVerifier, redirectUri));
}

Task<UserResponse> AuthRepository::signIn(Task<AuthResponse> request) {
  const auto kept = shared_from_this();
  const auto mine = signIns_.next();
  const auto response = co_await request;
  if (!mine.current()) throw ApiException(u"Request was cancelled"_s);
  co_return co_await persist(response);
}

Task<UserResponse> AuthRepository::persist(AuthResponse response) {
  const auto kept = shared_from_this();
  co_await local_->saveAuthResponse(response);
  if (!co_await local_->hasTokens())
    throw ApiException(u"Login succeeded but session could not be saved on this device."_s);
  co_return response.user;
}

Task<RegisterResponse> AuthRepository::registerUser(RegisterRequest request) {
  return remote_->registerUser(request);
}

Task<> AuthRepository::refreshToken() { return remote_->refreshToken(); }

Task<> AuthRepository::logout() {
  const auto kept = shared_from_this();
  signIns_.next();
  try {
    co_await local_->clearAll();
    co_return;
  } catch (const std::exception&) {
    kit::logWarning(u"[session] the stored session is removed once more: "_s +
                    kit::currentErrorText());
  }
  co_await local_->clearAll();
}

Task<> AuthRepository::forgotPassword(QString email) { return remote_->forgotPassword({email}); }
Task<> AuthRepository::resetPassword(QString token, QString newPassword) {
  return remote_->resetPassword({token, newPassword});
}
Task<bool> AuthRepository::isResetTokenValid(QString token) {
  return remote_->isResetTokenValid(token);
}

Task<> AuthRepository::changePassword(ChangePasswordRequest request) {
  const auto kept = shared_from_this();
  const auto session = local_->session();
  const auto renewed = co_await remote_->changePassword(request);
  if (renewed && session.current()) co_await persist(*renewed);
}

Task<UserResponse> AuthRepository::getUserProfile() {
  return keepProfile(remote_->getUserProfile());
}
Task<UserResponse> AuthRepository::updateUserProfile(QString firstName, QString lastName) {
  return keepProfile(
      remote_->updateUserProfile({{"firstName", firstName}, {"lastName", lastName}}));
}
Task<UserResponse> AuthRepository::uploadAvatar(QByteArray picture, QString mimeType,
                                                QString fileName) {
  return keepProfile(remote_->uploadAvatar(picture, mimeType, fileName));
}

Task<UserResponse> AuthRepository::keepProfile(Task<UserResponse> request) {
  const auto kept = shared_from_this();
  const auto session = local_->session();
  const auto user = co_await request;
  if (session.current()) co_await local_->saveUser(user);
  co_return user;
}

Task<std::optional<kit::Instant>> AuthRepository::deleteAccount() {
  return remote_->deleteAccount();
}
Task<bool> AuthRepository::isLoggedIn() { return local_->isLoggedIn(); }
Task<std::optional<UserResponse>> AuthRepository::getCachedUser() { return local_->getUser(); }

const kit::Provider<std::shared_ptr<AuthRepository>> authRepositoryProvider{
    "authRepository", [](kit::Ref ref) {
      return std::make_shared<AuthRepository>(ref.read(authRemoteDatasourceProvider),
                                              ref.read(authLocalDatasourceProvider));
    }};

}  // namespace data
