// People with an account: as the service sends them, and the signed-in user as the screens see him.
#pragma once

#include <optional>

#include "data/wire_value.h"

namespace data {

struct UserDetails {
  QString email;
  QString username;
  std::optional<QString> firstName;
  std::optional<QString> lastName;
  std::optional<QString> profilePictureUrl;
  std::optional<QString> personalMeetingId;
  bool isActive = true;
  bool emailVerified = false;
  bool passwordLoginEnabled = true;  // false while the account has no password of its own
  QString provisionedVia = QStringLiteral("DIRECT");
  QString role = QStringLiteral("USER");
  std::optional<kit::Instant> createdAt;
  std::optional<kit::Instant> updatedAt;

  friend bool operator==(const UserDetails&, const UserDetails&) = default;
};

// Also the form in which the signed-in user is stored on the device.
struct UserResponse : UserDetails {
  std::int64_t id = 0;

  static UserResponse fromJson(const kit::Json& json);
  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const UserResponse&, const UserResponse&) = default;
};

struct UserModel : UserDetails {
  QString id;

  static UserModel fromUserResponse(const UserResponse& response);
  kit::Json toJson() const;
  QString toText() const;

  QString fullName() const;
  QString initials() const;
  bool isAdmin() const;  // of an organisation or of the whole service
  bool isSuperAdmin() const;
  // The personal meeting id in groups of four; empty when there is none.
  QString formattedPmi() const;

  friend bool operator==(const UserModel&, const UserModel&) = default;
};

}  // namespace data
