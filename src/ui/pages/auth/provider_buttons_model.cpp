#include "provider_buttons_model.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/server_config_provider.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

void ProviderButtonsModel::start() {
  follow(providers::googleAuthEnabledProvider, [this](bool offered) {
    googleOffered_ = offered;
    Q_EMIT changed();
  });
}

void ProviderButtonsModel::signInWithGoogle() {
  if (!running_) kit::spawn(run(), u"[Google] signing in"_s);
}

void ProviderButtonsModel::cancel() {
  cancelled_ = true;
  container().holder(providers::authNotifierProvider)->cancelGoogle();
}

kit::Task<> ProviderButtonsModel::run() {
  const auto open = life();
  auto& container = this->container();
  running_ = true;
  cancelled_ = false;
  Q_EMIT changed();
  const bool signedIn =
      co_await container.holder(providers::authNotifierProvider)->loginWithGoogle();
  if (!open) co_return;
  running_ = false;
  Q_EMIT changed();
  // An error with a text of its own is shown by the page.
  if (!signedIn && !cancelled_ && !container.read(providers::authNotifierProvider).error())
    showAppToast(l10n::texts().authGoogleSignInFailed());
}

}  // namespace ui
