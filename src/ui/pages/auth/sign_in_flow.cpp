#include "sign_in_flow.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/joining/join_values.h"
#include "storage/storage_service.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

using providers::authNotifierProvider;
using providers::pendingJoinProvider;

kit::Task<bool> SignInFlow::signIn(QString userName, QString password, bool remembered) {
  const auto kept = shared_from_this();
  const bool signedIn = co_await logIn(userName, password);
  if (!signedIn) co_return false;
  kit::spawn(remembered ? remember(userName, password) : remember({}, {}),
             u"[session] remembering the sign-in"_s);
  co_return true;
}

kit::Task<bool> SignInFlow::signInNewAccount(QString email, QString password) {
  const auto kept = shared_from_this();
  ref_.set(pendingJoinProvider, std::nullopt);
  co_return co_await logIn(email, password);
}

kit::Task<bool> SignInFlow::logIn(QString userName, QString password) {
  const auto kept = shared_from_this();
  co_await ref_.holder(authNotifierProvider)->login(userName, password);
  co_return ref_.alive() && ref_.read(authNotifierProvider).isAuthenticated();
}

kit::Task<> SignInFlow::remember(QString userName, QString password) {
  const auto kept = shared_from_this();
  const auto storage = ref_.read(services::storageServiceProvider);
  storage->saveLoginUsername(userName);
  co_await storage->saveLoginPassword(password);
  if (!password.isEmpty() && !storage->keepsSecrets())
    showAppToast(l10n::texts().authNotRemembered());
}

const kit::Provider<std::shared_ptr<SignInFlow>> signInFlowProvider{
    "signInFlow", [](kit::Ref ref) { return std::make_shared<SignInFlow>(ref); }};

}  // namespace ui
