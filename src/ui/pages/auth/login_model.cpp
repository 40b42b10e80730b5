#include "login_model.h"

#include "email_verification_model.h"
#include "kit/log.h"
#include "kit/tasks.h"
#include "sign_in_flow.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace ui {

using Texts = l10n::AppLocalizations;

LoginModel::LoginModel()
    : userName_(required(&Texts::authUsernameOrEmailRequired)),
      password_([](const QString& text) -> Message {
        return text.isEmpty() ? &Texts::authPasswordRequired : nullptr;
      }) {}

void LoginModel::start() {
  AccountPageModel::start();
  kit::spawn(fillInRemembered(), u"[session] reading the remembered sign-in"_s);
}

kit::Task<> LoginModel::fillInRemembered() {
  const auto open = life();
  const auto storage = container().read(services::storageServiceProvider);
  QString name, secret;
  try {
    name = (co_await storage->getSavedLoginUsername()).value_or(QString());
    secret = (co_await storage->getSavedLoginPassword()).value_or(QString());
  } catch (...) {
    // What cannot be read is typed anew.
    kit::logWarning(u"[session] remembered sign-in: "_s + kit::currentErrorText());
  }
  if (!open) co_return;
  // The user may have begun to type already.
  const bool untouched = userName_.text().isEmpty() && password_.text().isEmpty();
  if (userName_.text().isEmpty()) userName_.setText(name);
  if (password_.text().isEmpty()) password_.setText(secret);
  if (untouched && !name.isEmpty()) Q_EMIT password_.focusWanted();
  remember_ = !name.isEmpty();
  Q_EMIT changed();
}

void LoginModel::signIn() {
  if (busy() || !checkAll({&userName_, &password_})) return;
  kit::spawn(run(), u"[session] signing in"_s);
}

kit::Task<> LoginModel::run() {
  const auto open = life();
  auto& container = this->container();
  const auto flow = container.read(signInFlowProvider);
  beginAttempt();
  const bool signedIn = co_await flow->signIn(userName_.trimmed(), password_.text(), remember_);
  if (signedIn || !open) co_return;
  const auto email = takeEmailAwaitingVerification(container);
  if (!email) co_return;
  const bool verified = co_await showEmailVerificationDialog(*email);
  if (verified && open) signIn();
}

}  // namespace ui
