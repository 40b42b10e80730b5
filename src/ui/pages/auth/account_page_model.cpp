#include "account_page_model.h"

#include "kit/tasks.h"
#include "providers/account/auth_notifier.h"

namespace ui {

using providers::authNotifierProvider;

bool AccountPageModel::accountBusy() const {
  const auto state = container().read(authNotifierProvider);
  return state.isInitial() || state.isLoading();
}

QString AccountPageModel::accountError() const {
  return isMine_ ? container().read(authNotifierProvider).error().value_or(QString()) : QString();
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
  // An error that another page left behind disappears.
  kit::postNextTurn([this, life = life()] {
    if (life) container().holder(authNotifierProvider)->clearError();
  });
}

}  // namespace ui
