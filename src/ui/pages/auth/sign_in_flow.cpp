#include "sign_in_flow.h"

#include "core/utils/deep_link_utils.h"
#include "kit/tasks.h"
#include "kit/uri.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "providers/joining/join_values.h"
#include "storage/storage_service.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

using providers::appRouterProvider;
using providers::authNotifierProvider;
using providers::pendingJoinProvider;

kit::Task<bool> SignInFlow::signIn(QString userName, QString password, bool remembered) {
  const auto kept = shared_from_this();
  const bool signedIn = co_await logIn(userName, password);
  if (!signedIn) co_return false;
  kit::spawn(remembered ? remember(userName, password) : remember({}, {}),
             u"[session] remembering the sign-in"_s);
  enter();
  co_return true;
}

kit::Task<bool> SignInFlow::signInWithGoogle() {
  const auto kept = shared_from_this();
  const bool signedIn = co_await ref_.holder(authNotifierProvider)->loginWithGoogle();
  if (signedIn && ref_.alive()) enter();
  co_return signedIn;
}

kit::Task<bool> SignInFlow::signInNewAccount(QString email, QString password) {
  const auto kept = shared_from_this();
  const bool signedIn = co_await logIn(email, password);
  if (!signedIn) co_return false;
  ref_.set(pendingJoinProvider, std::nullopt);
  if (isWaitedFor()) ref_.read(appRouterProvider)->go(u"/home"_s);
  co_return true;
}

kit::Task<bool> SignInFlow::logIn(QString userName, QString password) {
  const auto kept = shared_from_this();
  co_await ref_.holder(authNotifierProvider)->login(userName, password);
  co_return ref_.alive() && ref_.read(authNotifierProvider).isAuthenticated();
}

bool SignInFlow::isWaitedFor() const {
  static const QStringList waiting{u"/login"_s, u"/register"_s, u"/home"_s,
                                   u"/profile/change-password"_s};  // who has none yet
  return waiting.contains(ref_.read(appRouterProvider)->location());
}

void SignInFlow::enter() {
  const auto meeting = ref_.read(pendingJoinProvider);
  ref_.set(pendingJoinProvider, std::nullopt);
  if (!isWaitedFor()) return;
  const auto router = ref_.read(appRouterProvider);
  if (!meeting) return router->go(u"/home"_s);
  const QString query = meeting->passcode.isEmpty()
                            ? QString()
                            : u"?pwd="_s + core::DeepLinkUtils::encodePasscode(meeting->passcode);
  router->go(u"/join/"_s + kit::encodeSegment(meeting->meetingId) + query);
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
