#include "sso_landing_model.h"

#include "kit/log.h"
#include "kit/text.h"
#include "l10n/localization.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;

namespace ui {

using providers::authNotifierProvider;
using providers::AuthState;

bool SsoLandingModel::failed() const {
  // An error from before the ticket was redeemed is not this page's.
  return !hasTicket() || (redeemed_ && container().read(authNotifierProvider).error());
}

void SsoLandingModel::start() {
  follow(authNotifierProvider, [this](const AuthState& account) {
    if (!account.isInitial() && !account.isLoading()) known_.complete();
  });
  keep(container().subscribe(authNotifierProvider,
                             [this](const AuthState* previous, const AuthState& next) {
                               Q_EMIT changed();
                               const bool wasSignedIn = previous && previous->isAuthenticated();
                               if (next.isAuthenticated() && !wasSignedIn && redeemed_)
                                 container()
                                     .read(providers::appRouterProvider)
                                     ->go(providers::placeAfterSignIn(container()));
                             }));
  kit::spawn(redeem(), u"[SSO] redeeming the ticket"_s);
}

// Whoever is signed in did not necessarily ask for this: the link may be anybody's.
kit::Task<bool> SsoLandingModel::mayReplace() {
  const auto user = container().read(authNotifierProvider).user();
  if (!user) co_return true;
  const auto texts = l10n::texts();
  const auto answer = co_await kit::arrival(
      showAppConfirm(texts.ssoReplace(), texts.ssoReplaceBody(kit::plainLine(user->email)),
                     texts.authSignIn(), AppModalKind::Warning, ModalCause::Itself));
  co_return answer && answer->value_or(false);
}

kit::Task<> SsoLandingModel::redeem() {
  const auto open = life();
  // The link is there with the next turn, and who is signed in soon after the program's start.
  co_await kit::nextTurn();
  if (!open) co_return;
  kit::logDebug(u"[SSO] SsoLandingPage._consume: ticket.len="_s +
                (hasTicket() ? QString::number(ticket_.size()) : u"null"_s));
  if (!hasTicket())
    co_return kit::logDebug(u"[SSO] No ticket → invalid-link state; consume NOT called."_s);
  const auto known = known_;
  co_await known;
  if (!open) co_return;
  const auto router = container().read(providers::appRouterProvider);
  const QString here = router->location();
  const bool may = co_await mayReplace();
  // Another link closes the question while this page is still there.
  if (!open || router->location() != here) co_return;
  if (!may) co_return router->go(u"/home"_s);
  kit::logDebug(u"[SSO] Calling loginWithSsoTicket…"_s);
  redeemed_ = true;
  co_await container().holder(authNotifierProvider)->loginWithSsoTicket(ticket_);
}

}  // namespace ui
