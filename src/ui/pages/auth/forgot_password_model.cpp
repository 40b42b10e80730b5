#include "forgot_password_model.h"

#include "account_rules.h"
#include "kit/tasks.h"
#include "providers/account/auth_notifier.h"

using namespace Qt::StringLiterals;

namespace ui {

ForgotPasswordModel::ForgotPasswordModel() : email_(rules::knownEmail) {}

void ForgotPasswordModel::send() {
  if (busy_ || !checkAll({&email_})) return;
  kit::spawn(run(), u"[session] asking for a reset link"_s);
}

kit::Task<> ForgotPasswordModel::run() {
  const auto open = life();
  busy_ = true;
  error_.clear();
  Q_EMIT changed();
  const auto account = container().holder(providers::authNotifierProvider);
  const auto failure = co_await account->forgotPassword(email_.trimmed());
  if (!open) co_return;
  busy_ = false;
  sent_ = !failure;
  error_ = failure.value_or(QString());
  Q_EMIT changed();
}

}  // namespace ui
