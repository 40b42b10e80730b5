// The user's address book.
#pragma once

#include <optional>

#include "data/wire_value.h"

namespace data {

struct ContactModel {
  std::int64_t id = 0;
  QString contactName;
  QString contactEmail;
  std::optional<std::int64_t> contactUserId;  // when the contact has an account
  bool registered = false;
  std::optional<QString> profilePictureUrl;
  std::optional<kit::Instant> createdAt;

  // The name, or else the address.
  QString label() const;
  // Of the first and the last word of the label; "?" without one.
  QString initials() const;

  static ContactModel fromJson(const kit::Json& json);
  kit::Json toJson() const;
  friend bool operator==(const ContactModel&, const ContactModel&) = default;
};

}  // namespace data
