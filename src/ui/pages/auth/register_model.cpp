#include "register_model.h"

#include "account_rules.h"
#include "email_verification_model.h"
#include "kit/tasks.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "sign_in_flow.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

using Texts = l10n::AppLocalizations;

RegisterModel::RegisterModel()
    : name_(rules::fullName),
      organization_(rules::organization),
      email_(rules::newEmail),
      password_([this](const QString& text) { return checkPassword(text); }),
      repeated_(rules::repeats(password_)) {}

Message RegisterModel::checkPassword(const QString& text) const {
  if (text.isEmpty() && !wide_) return &Texts::authPasswordRequired;
  if (const auto wrong = rules::newPassword(text)) return wrong;
  return text.size() > 128 ? &Texts::authPasswordTooLong : nullptr;
}

void RegisterModel::createAccount() {
  if (busy() || !checkAll({&name_, &organization_, &email_, &password_, &repeated_})) return;
  kit::spawn(run(), u"[session] registering"_s);
}

kit::Task<> RegisterModel::run() {
  const auto open = life();
  auto& container = this->container();
  const auto flow = container.read(signInFlowProvider);
  const auto router = container.read(providers::appRouterProvider);
  const QString here = router->location();
  const QString email = email_.trimmed();
  beginAttempt();
  const QString password = password_.text();
  const auto [firstName, lastName] = rules::splitName(name_.text());
  const auto answer = co_await container.holder(providers::authNotifierProvider)
                          ->registerUser(email, password, repeated_.text(), firstName, lastName,
                                         organization_.trimmed());
  if (!answer || !open) co_return;
  if (const auto awaiting = takeEmailAwaitingVerification(container)) {
    const bool verified = co_await showEmailVerificationDialog(*awaiting);
    // A link from outside closes the dialog while this page is still there.
    if (!open || router->location() != here) co_return;
    if (verified) {
      const bool signedIn = co_await flow->signInNewAccount(email, password);
      if (signedIn || !open) co_return;
    }
  }
  showAppToast(*answer);
  router->go(u"/login"_s);
}

}  // namespace ui
