#include "reset_password_model.h"

#include "account_rules.h"
#include "data/repositories/auth_repository.h"
#include "kit/tasks.h"
#include "providers/account/auth_notifier.h"

using namespace Qt::StringLiterals;

namespace ui {

ResetPasswordModel::ResetPasswordModel()
    : password_(rules::newPassword), repeated_(rules::repeats(password_)) {}

void ResetPasswordModel::start() {
  if (token_.isEmpty()) return setStage(Invalid);
  kit::spawn(checkToken(), u"[session] checking a reset link"_s);
}

void ResetPasswordModel::setStage(Stage stage) {
  stage_ = stage;
  Q_EMIT changed();
}

kit::Task<> ResetPasswordModel::checkToken() {
  const auto open = life();
  const auto repository = container().read(data::authRepositoryProvider);
  const bool valid = co_await repository->isResetTokenValid(token_);
  if (open) setStage(valid ? Choosing : Invalid);
}

void ResetPasswordModel::reset() {
  if (stage_ != Choosing) return;
  submit({&password_, &repeated_}, [this] {
    const auto account = container().holder(providers::authNotifierProvider);
    return rules::accepted(account->resetPassword(token_, password_.text()));
  });
}

}  // namespace ui
