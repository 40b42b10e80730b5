#include "account_page_model.h"

#include "core/errors/error_texts.h"
#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"

namespace ui {

using providers::authNotifierProvider;

bool AccountPageModel::accountBusy() const {
  const auto state = container().read(authNotifierProvider);
  return state.isInitial() || state.isLoading();
}

QString AccountPageModel::accountError() const {
  const auto error = container().read(authNotifierProvider).error();
  return isMine_ && error ? core::apiErrorText(l10n::texts(), *error) : QString();
}

void AccountPageModel::setProviderBusy(bool busy) {
  if (busy) beginAttempt();
  providerBusy_ = busy;
  Q_EMIT changed();
}

void AccountPageModel::start() {
  follow(authNotifierProvider, [this](const auto& account) {
    if (account.isUnauthenticated()) isMine_ = false;
    Q_EMIT changed();
  });
  lookAgain();
}

// An error from before disappears, whichever page it came from.
void AccountPageModel::lookAgain() {
  kit::postNextTurn([this, life = life()] {
    if (life) container().holder(authNotifierProvider)->clearError();
  });
}

}  // namespace ui
