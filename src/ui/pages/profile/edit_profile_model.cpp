/*
 * Fills the name fields from the signed-in account and saves them back trimmed. Each time the
 * account reports a user, show() compares the fields with the user shown before, and so knows
 * which of them were edited.
 */
#include "edit_profile_model.h"

#include "providers/account/auth_notifier.h"
#include "ui/pages/auth/account_rules.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using Texts = l10n::AppLocalizations;

// Names that arrive later do not overwrite what was typed meanwhile.
void refresh(FormField& field, const std::optional<QString>& before,
             const std::optional<QString>& now) {
  // A field still equal to the old value counts as untouched. If "A" was loaded and "AB" typed, an
  // arriving "C" is ignored; had the field still read "A", it would become "C".
  if (field.text() == before.value_or(QString())) field.setText(now.value_or(QString()));
}

}  // namespace

EditProfileModel::EditProfileModel()
    : firstName_(required(&Texts::profileFirstNameRequired)),
      lastName_(required(&Texts::profileLastNameRequired)) {}

void EditProfileModel::start() {
  follow(providers::authNotifierProvider, [this](const auto& account) {
    if (account.user()) show(*account.user());
  });
  keepDraft();
}

void EditProfileModel::show(const data::UserModel& user) {
  // The old user has to be taken out before the fields are refreshed, since refresh() needs both
  // values.
  const auto before = std::exchange(user_, user);
  refresh(firstName_, before.firstName, user.firstName);
  refresh(lastName_, before.lastName, user.lastName);
  Q_EMIT changed();
}

void EditProfileModel::save() {
  submit(
      {&firstName_, &lastName_},
      [this] {
        const auto account = container().holder(providers::authNotifierProvider);
        return rules::accepted(
            account->updateUserProfile(firstName_.trimmed(), lastName_.trimmed()));
      },
      [] { showAppToast(l10n::texts().profileUpdatedSuccess()); });
}

}  // namespace ui
