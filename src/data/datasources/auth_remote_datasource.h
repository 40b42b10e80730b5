// The account calls of the service.
#pragma once

#include "core/network/api_client.h"
#include "data/models/account.h"

namespace data {

class AuthRemoteDatasource {
 public:
  explicit AuthRemoteDatasource(std::shared_ptr<core::ApiClient> client)
      : client_(std::move(client)) {}

  kit::Task<AuthResponse> login(LoginRequest request);
  kit::Task<AuthResponse> signInWithGoogleDesktopCode(QString code, QString codeVerifier,
                                                      QString redirectUri);
  kit::Task<AuthResponse> consumeSso(QString ticket);
  kit::Task<> refreshToken();
  kit::Task<RegisterResponse> registerUser(RegisterRequest request);

  kit::Task<> forgotPassword(ForgotPasswordRequest request);
  kit::Task<> resetPassword(ResetPasswordRequest request);
  // Only a clear "no" of the service counts as one.
  kit::Task<bool> isResetTokenValid(QString token);
  // A new session, when the service opens one.
  kit::Task<std::optional<AuthResponse>> changePassword(ChangePasswordRequest request);

  kit::Task<UserResponse> getUserProfile();
  kit::Task<UserResponse> updateUserProfile(kit::Json changes);
  kit::Task<UserResponse> uploadAvatar(QByteArray picture, QString mimeType, QString fileName);
  // When the service will forget the account for good, if it says so.
  kit::Task<std::optional<kit::Instant>> deleteAccount();

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<AuthRemoteDatasource>> authRemoteDatasourceProvider;

}  // namespace data
