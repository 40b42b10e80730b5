// Bodies of the account calls: sign-in, renewal, registration and passwords.
#pragma once

#include "data/models/user.h"

namespace data {

struct LoginRequest {
  QString username;  // or the e-mail address, without surrounding blanks
  QString password;

  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const LoginRequest&, const LoginRequest&) = default;
};

// The result of every way to sign in.
struct AuthResponse {
  QString accessToken;
  QString refreshToken;
  QString tokenType = QStringLiteral("Bearer");
  std::optional<std::int64_t> expiresIn;
  UserResponse user;

  static AuthResponse fromJson(const kit::Json& json);
  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const AuthResponse&, const AuthResponse&) = default;
};

struct RefreshTokenRequest {
  QString refreshToken;

  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const RefreshTokenRequest&, const RefreshTokenRequest&) = default;
};

struct RefreshTokenResponse {
  QString accessToken;
  std::optional<QString> refreshToken;  // none: the old one stays in use
  std::optional<std::int64_t> expiresIn;

  static RefreshTokenResponse fromJson(const kit::Json& json);
  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const RefreshTokenResponse&, const RefreshTokenResponse&) = default;
};

struct RegisterRequest {
  QString email;
  QString password;
  QString confirmPassword;
  std::optional<QString> username;  // this, the phone number and the bio are never sent
  QString firstName;
  QString lastName;
  std::optional<QString> phoneNumber;
  std::optional<QString> bio;
  QString organizationName;

  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const RegisterRequest&, const RegisterRequest&) = default;
};

struct RegisterResponse {
  bool success = false;
  std::optional<QString> message;
  std::optional<UserResponse> user;
  std::optional<QString> verificationEmailSent;  // the address it went to
  std::optional<kit::Instant> registeredAt;

  static RegisterResponse fromJson(const kit::Json& json);
  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const RegisterResponse&, const RegisterResponse&) = default;
};

struct ForgotPasswordRequest {
  QString email;

  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const ForgotPasswordRequest&, const ForgotPasswordRequest&) = default;
};

struct ResetPasswordRequest {
  QString token;  // from the link in the e-mail
  QString newPassword;

  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const ResetPasswordRequest&, const ResetPasswordRequest&) = default;
};

struct ChangePasswordRequest {
  std::optional<QString> currentPassword;  // none when the account gets its first one
  QString newPassword;
  std::optional<QString> username;  // chosen together with the first password

  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const ChangePasswordRequest&, const ChangePasswordRequest&) = default;
};

}  // namespace data
