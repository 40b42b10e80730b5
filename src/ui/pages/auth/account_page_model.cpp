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
  return container().read(authNotifierProvider).error().value_or(QString());
}

void AccountPageModel::start() {
  follow(authNotifierProvider, [this](const auto&) { Q_EMIT changed(); });
  // An error that another page left behind disappears.
  kit::postNextTurn([this, life = life()] {
    if (life) container().holder(authNotifierProvider)->clearError();
  });
}

}  // namespace ui
