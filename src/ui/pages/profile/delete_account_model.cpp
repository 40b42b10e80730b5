#include "delete_account_model.h"

#include "l10n/localization.h"
#include "ui/widgets/toasts.h"

namespace ui {

void DeleteAccountModel::remove() {
  if (busy()) return;
  submit(account()->deleteAccount(), [] { showAppToast(l10n::texts().deleteAccountScheduled()); });
}

}  // namespace ui
