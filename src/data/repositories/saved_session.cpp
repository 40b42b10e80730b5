#include "data/repositories/saved_session.h"

namespace data {

using kit::Task;

// What changes both tokens and user begins both changes before it awaits one: a sign-out can then
// never fall between them.
Task<> SavedSession::saveAuthResponse(AuthResponse response) {
  const auto tokens = saveTokens(response.accessToken, response.refreshToken);
  const auto user = saveUser(response.user);
  co_await tokens;
  co_await user;
}

Task<> SavedSession::clearAll() {
  const auto tokens = clearTokens();
  const auto user = clearUser();
  co_await tokens;
  co_await user;
}

Task<> SavedSession::saveTokens(QString accessToken, QString refreshToken) {
  return storage_->saveTokens(accessToken, refreshToken);
}
Task<std::optional<QString>> SavedSession::getRefreshToken() { return storage_->getRefreshToken(); }
Task<bool> SavedSession::hasTokens() { return storage_->hasTokens(); }
Task<> SavedSession::clearTokens() { return storage_->clearTokens(); }

Task<> SavedSession::saveUser(UserResponse user) { return storage_->saveUserData(user.toJson()); }
Task<> SavedSession::clearUser() { return storage_->clearUserData(); }

Task<std::optional<UserResponse>> SavedSession::getUser() {
  const auto stored = co_await storage_->getUserData();
  if (!stored) co_return std::nullopt;
  co_return UserResponse::fromJson(*stored);
}

Task<bool> SavedSession::isLoggedIn() {
  const auto tokens = hasTokens();
  const auto user = getUser();
  if (!co_await tokens) co_return false;
  const auto stored = co_await user;
  co_return stored.has_value();
}

const kit::Provider<std::shared_ptr<SavedSession>> savedSessionProvider{
    "savedSession", [](kit::Ref ref) {
      return std::make_shared<SavedSession>(ref.read(services::storageServiceProvider));
    }};

}  // namespace data
