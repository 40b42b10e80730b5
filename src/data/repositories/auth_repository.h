// Ways to sign in, the profile and the end of a session, at the service and on this device.
//
// The newest sign-in or sign-out wins: what an older one still brings is thrown away. Answers of a
// session that has ended are handed to their caller, but never stored.
#pragma once

#include "data/datasources/auth_local_datasource.h"
#include "data/datasources/auth_remote_datasource.h"

namespace data {

class AuthRepository : public std::enable_shared_from_this<AuthRepository> {
 public:
  AuthRepository(std::shared_ptr<AuthRemoteDatasource> remote,
                 std::shared_ptr<AuthLocalDatasource> local)
      : remote_(std::move(remote)), local_(std::move(local)) {}

  kit::Task<UserResponse> login(QString username, QString password);
  kit::Task<UserResponse> loginWithSsoTicket(QString ticket);
  kit::Task<UserResponse> loginWithGoogleDesktopCode(QString code, QString codeVerifier,
                                                     QString redirectUri);
  kit::Task<RegisterResponse> registerUser(RegisterRequest request);
  kit::Task<> refreshToken();
  kit::Task<> logout();

  kit::Task<> forgotPassword(QString email);
  kit::Task<> resetPassword(QString token, QString newPassword);
  kit::Task<bool> isResetTokenValid(QString token);
  kit::Task<> changePassword(ChangePasswordRequest request);

  kit::Task<UserResponse> getUserProfile();
  kit::Task<UserResponse> updateUserProfile(QString firstName, QString lastName);
  kit::Task<UserResponse> uploadAvatar(QByteArray picture, QString mimeType, QString fileName);
  kit::Task<std::optional<kit::Instant>> deleteAccount();

  kit::Task<bool> isLoggedIn();
  kit::Task<std::optional<UserResponse>> getCachedUser();

 private:
  kit::Task<UserResponse> signIn(kit::Task<AuthResponse> request);
  kit::Task<UserResponse> persist(AuthResponse response);
  kit::Task<UserResponse> keepProfile(kit::Task<UserResponse> request);

  std::shared_ptr<AuthRemoteDatasource> remote_;
  std::shared_ptr<AuthLocalDatasource> local_;
  kit::Generation signIns_;
};

extern const kit::Provider<std::shared_ptr<AuthRepository>> authRepositoryProvider;

}  // namespace data
