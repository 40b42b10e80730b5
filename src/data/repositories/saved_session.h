// The session on this device: both tokens and the signed-in user's record.
#pragma once

#include "data/models/account.h"
#include "storage/storage_service.h"

namespace data {

class SavedSession {
 public:
  explicit SavedSession(std::shared_ptr<services::StorageService> storage)
      : storage_(std::move(storage)) {}

  kit::Task<> saveAuthResponse(AuthResponse response);
  kit::Task<> saveTokens(QString accessToken, QString refreshToken);
  kit::Task<std::optional<QString>> getRefreshToken();
  kit::Task<bool> hasTokens();
  kit::Task<> clearTokens();

  kit::Task<> saveUser(UserResponse user);
  kit::Task<std::optional<UserResponse>> getUser();
  kit::Task<> clearUser();

  // A user with tokens.
  kit::Task<bool> isLoggedIn();
  kit::Task<> clearAll();

  // Tells a late answer whether the session it was asked in still lasts.
  kit::Generation::Token session() const { return storage_->session(); }

 private:
  std::shared_ptr<services::StorageService> storage_;
};

extern const kit::Provider<std::shared_ptr<SavedSession>> savedSessionProvider;

}  // namespace data
