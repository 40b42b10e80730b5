// The account's state as the router follows it. While a user is signed in, his line to the
// service's live events is open.
#pragma once

#include <QObject>

#include "kit/state/container.h"
#include "providers/account/auth_state.h"

namespace providers {

class AuthStateNotifier : public QObject {
  Q_OBJECT
 public:
  explicit AuthStateNotifier(AuthState state) : state_(std::move(state)) {}

  void updateState(const AuthState& next);
  const AuthState& state() const { return state_; }

  bool isAuthenticated() const { return state_.isAuthenticated(); }
  // Also before anything is known.
  bool isLoading() const { return state_.isInitial() || state_.isLoading(); }

 Q_SIGNALS:
  void changed();

 private:
  AuthState state_;
};

extern const kit::Provider<std::shared_ptr<AuthStateNotifier>> authStateProvider;

}  // namespace providers
