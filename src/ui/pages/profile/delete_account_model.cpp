/*
 * Submits the deletion with no fields to check, lets rules::accepted() turn the account's answer
 * into the form's outcome, and shows a toast on success.
 */
#include "delete_account_model.h"

#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "ui/pages/auth/account_rules.h"
#include "ui/widgets/toasts.h"

namespace ui {

void DeleteAccountModel::remove() {
  submit(
      {},
      [this] {
        return rules::accepted(
            container().holder(providers::authNotifierProvider)->deleteAccount());
      },
      [] { showAppToast(l10n::texts().deleteAccountScheduled()); });
}

}  // namespace ui
