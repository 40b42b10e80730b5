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
      }) {
  connect(&userName_, &FormField::textChanged, this, &LoginModel::userNameChanged);
  connect(&password_, &FormField::textChanged, this, [this] {
    // Nothing of what was filled in is left.
    if (!passwordTyped_ && password_.text().isEmpty()) passwordTyped_ = true;
    Q_EMIT changed();
  });
}

// What is remembered of one person is not another's, nor is the wish to be remembered.
void LoginModel::userNameChanged() {
  if (remembered_.isEmpty() || userName_.trimmed() == remembered_) return;
  remembered_.clear();
  remember_ = false;
  if (!passwordTyped_) password_.setText({});
  Q_EMIT changed();
}

void LoginModel::start() {
  AccountPageModel::start();
  const auto storage = container().read(services::storageServiceProvider);
  userName_.setText(storage->getSavedLoginUsername().value_or(QString()));
  remembered_ = userName_.trimmed();
  remember_ = !remembered_.isEmpty();
  Q_EMIT changed();
  kit::spawn(fillInPassword(), u"[session] reading the remembered password"_s);
}

kit::Task<> LoginModel::fillInPassword() {
  const auto open = life();
  const QString name = userName_.text();
  const auto storage = container().read(services::storageServiceProvider);
  QString secret;
  try {
    secret = (co_await storage->getSavedLoginPassword()).value_or(QString());
  } catch (...) {
    // What cannot be read is typed anew.
    kit::logWarning(u"[session] remembered password: "_s + kit::currentErrorText());
  }
  // The user may have begun to type already.
  if (!open || userName_.text() != name || !password_.text().isEmpty()) co_return;
  passwordTyped_ = secret.isEmpty();
  password_.setText(secret);
  if (!name.isEmpty()) Q_EMIT password_.focusWanted();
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
