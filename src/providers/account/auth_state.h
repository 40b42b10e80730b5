// What the program knows about the signed-in account.
#pragma once

#include "data/models/user.h"

namespace providers {

class AuthState {
 public:
  // Nothing is known yet; the start looks for a stored session.
  static AuthState initial() { return AuthState(Kind::initial); }
  static AuthState loading() { return AuthState(Kind::loading); }
  static AuthState authenticated(data::UserModel user);
  static AuthState unauthenticated() { return AuthState(Kind::unauthenticated); }
  // Signed out, with something to tell.
  static AuthState failed(QString message);

  bool isInitial() const { return kind_ == Kind::initial; }
  bool isLoading() const { return kind_ == Kind::loading; }
  bool isAuthenticated() const { return kind_ == Kind::authenticated; }
  bool isUnauthenticated() const { return kind_ == Kind::unauthenticated; }

  const std::optional<data::UserModel>& user() const { return user_; }
  const std::optional<QString>& error() const { return error_; }

  QString toText() const;
  friend bool operator==(const AuthState&, const AuthState&) = default;

 private:
  enum class Kind { initial, loading, authenticated, unauthenticated, error };
  explicit AuthState(Kind kind) : kind_(kind) {}

  Kind kind_;
  std::optional<data::UserModel> user_;
  std::optional<QString> error_;
};

}  // namespace providers
