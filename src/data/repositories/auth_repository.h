// Ways to sign in, the profile and the end of a session, at the service and on this device.
//
// The newest sign-in or sign-out wins: what an older one still brings is thrown away. Answers of a
// session that has ended are handed to their caller, but never stored.
#pragma once

#include "core/network/api_client.h"
#include "data/repositories/saved_session.h"

namespace data {

class AuthRepository : public std::enable_shared_from_this<AuthRepository> {
 public:
  AuthRepository(std::shared_ptr<core::ApiClient> client, std::shared_ptr<SavedSession> saved)
      : client_(std::move(client)), saved_(std::move(saved)) {}

  kit::Task<UserResponse> login(QString username, QString password);
  kit::Task<UserResponse> loginWithSsoTicket(QString ticket);
  kit::Task<UserResponse> loginWithGoogleDesktopCode(QString code, QString codeVerifier,
                                                     QString redirectUri);
  kit::Task<RegisterResponse> registerUser(RegisterRequest request);
  kit::Task<> refreshToken();
  kit::Task<> logout();

  kit::Task<> forgotPassword(QString email);
  kit::Task<> resetPassword(QString token, QString newPassword);
  // Only a clear "no" of the service counts as one.
  kit::Task<bool> isResetTokenValid(QString token);
  // Whether a new session has come with it; without one, the old may have ended.
  kit::Task<bool> changePassword(ChangePasswordRequest request);

  kit::Task<UserResponse> getUserProfile();
  kit::Task<UserResponse> updateUserProfile(QString firstName, QString lastName);
  kit::Task<UserResponse> uploadAvatar(QByteArray picture, QString mimeType, QString fileName);
  // When the service will forget the account for good, if it says so.
  kit::Task<std::optional<kit::Instant>> deleteAccount();

  kit::Task<bool> isLoggedIn();
  kit::Task<std::optional<UserResponse>> getCachedUser();

 private:
  using Answer = kit::Task<core::Response<kit::Json>>;

  kit::Task<UserResponse> signIn(Answer request);
  kit::Task<UserResponse> persist(AuthResponse response);
  kit::Task<UserResponse> keepProfile(Answer request);

  std::shared_ptr<core::ApiClient> client_;
  std::shared_ptr<SavedSession> saved_;
  kit::Generation signIns_;
};

extern const kit::Provider<std::shared_ptr<AuthRepository>> authRepositoryProvider;

}  // namespace data
