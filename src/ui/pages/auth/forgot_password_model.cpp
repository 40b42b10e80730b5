#include "forgot_password_model.h"

#include "account_rules.h"
#include "providers/account/auth_notifier.h"

namespace ui {

ForgotPasswordModel::ForgotPasswordModel() : email_(rules::knownEmail) {}

void ForgotPasswordModel::send() {
  submit({&email_}, [this] {
    const auto account = container().holder(providers::authNotifierProvider);
    return rules::accepted(account->forgotPassword(email_.trimmed()));
  });
}

}  // namespace ui
