/*
 * Serves two forms with one model: changing a known password, or setting the first one together
 * with a user name. start() decides which, and save() picks the fields to check and the call to
 * make by first_. Both ways end in the same account method, with an empty current password for the
 * first one.
 */
#include "change_password_model.h"

#include "kit/tasks.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/sign_out.h"
#include "ui/pages/auth/account_rules.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;

Message currentPassword(const QString& text) {
  return text.isEmpty() ? &Texts::profileCurrentPasswordRequired : nullptr;
}

Message newPassword(const QString& text) {
  return text.isEmpty() ? &Texts::authPasswordRequired : rules::newPassword(text);
}

}  // namespace

ChangePasswordModel::ChangePasswordModel()
    : userName_(rules::newUserName),
      current_(currentPassword),
      password_(newPassword),
      repeated_([this](const QString& text) -> Message {
        // password_ is read when the check runs, not when the model is built, so the repetition is
        // compared with what the field holds at that time.
        return text.isEmpty() ? &Texts::profileConfirmPasswordRequired
                              : rules::repeats(password_)(text);
      }) {}

void ChangePasswordModel::start() {
  // Looked up once: the form does not turn into another one when the password is set.
  const auto user = container().read(providers::authNotifierProvider).user();
  // With no user, or one who can already log in by password, first_ and mandatory_ stay false and
  // the form asks for the current password.
  if (!user || user->passwordLoginEnabled) return;
  first_ = true;
  mandatory_ = user->provisionedVia == u"PORTAL_SSO";
  userName_.setText(user->username);
  Q_EMIT changed();
}

void ChangePasswordModel::save() {
  // Only the listed fields belong to this submission: the hidden one of userName_ and current_ is
  // left out, as its empty text would fail its own rule.
  submit(
      {first_ ? &userName_ : &current_, &password_, &repeated_},
      [this] {
        const auto account = container().holder(providers::authNotifierProvider);
        return rules::accepted(
            first_ ? account->changePassword({}, password_.text(), userName_.trimmed())
                   : account->changePassword(current_.text(), password_.text()));
      },
      [first = first_] {
        const auto& texts = l10n::texts();
        showAppToast(first ? texts.profilePasswordSetSuccess()
                           : texts.profilePasswordChangedSuccess());
      });
}

void ChangePasswordModel::logout() {
  kit::spawn(providers::signOut(container()), u"[session] signing out"_s);
}

}  // namespace ui
