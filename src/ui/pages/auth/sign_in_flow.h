// Signing in. The moment the account is signed in, the router leads on from the sign-in page; what
// is left to do then lives here.
//
// Each way ends with true when signed in. An address that must be verified first waits in
// emailAwaitingVerificationProvider.
#pragma once

#include "kit/state/container.h"
#include "kit/task.h"

namespace ui {

class SignInFlow : public std::enable_shared_from_this<SignInFlow> {
 public:
  explicit SignInFlow(kit::Ref ref) : ref_(std::move(ref)) {}

  // `remember`: name and password are filled in at the next start.
  kit::Task<bool> signIn(QString userName, QString password, bool remember);
  // The first sign-in of a new account always leads home.
  kit::Task<bool> signInNewAccount(QString email, QString password);

 private:
  kit::Task<bool> logIn(QString userName, QString password);
  kit::Task<> remember(QString userName, QString password);

  kit::Ref ref_;
};

extern const kit::Provider<std::shared_ptr<SignInFlow>> signInFlowProvider;

}  // namespace ui
