#include "splash_model.h"

#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"

using namespace Qt::StringLiterals;

namespace ui {

void SplashModel::start() {
  follow(providers::authNotifierProvider, [this](const auto&) { maybeNavigate(); });
}

void SplashModel::firstFrame() {
  drawn_ = true;
  maybeNavigate();
}

void SplashModel::maybeNavigate() {
  if (navigated_ || !drawn_) return;
  const auto account = container().read(providers::authNotifierProvider);
  if (account.isInitial() || account.isLoading()) return;
  // A link may have led elsewhere in the meantime.
  const auto router = container().read(providers::appRouterProvider);
  if (router->location() != u"/") return;
  navigated_ = true;
  router->go(account.isAuthenticated() ? u"/home"_s : u"/login"_s);
}

}  // namespace ui
