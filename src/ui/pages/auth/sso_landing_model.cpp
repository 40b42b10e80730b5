#include "sso_landing_model.h"

#include "kit/log.h"
#include "kit/tasks.h"
#include "providers/account/auth_notifier.h"
#include "providers/app/app_router.h"

using namespace Qt::StringLiterals;

namespace ui {

using providers::authNotifierProvider;
using providers::AuthState;

bool SsoLandingModel::failed() const {
  // An error from before the ticket was redeemed is not this page's.
  return !hasTicket() || (redeemed_ && container().read(authNotifierProvider).error());
}

void SsoLandingModel::start() {
  keep(container().subscribe(authNotifierProvider,
                             [this](const AuthState* previous, const AuthState& next) {
                               Q_EMIT changed();
                               const bool wasSignedIn = previous && previous->isAuthenticated();
                               if (next.isAuthenticated() && !wasSignedIn && redeemed_)
                                 container().read(providers::appRouterProvider)->go(u"/home"_s);
                             }));
  kit::postNextTurn([this, open = life()] {
    if (open) redeem();
  });
}

void SsoLandingModel::redeem() {
  kit::logDebug(u"[SSO] SsoLandingPage._consume: ticket.len="_s +
                (hasTicket() ? QString::number(ticket_.size()) : u"null"_s));
  if (!hasTicket())
    return kit::logDebug(u"[SSO] No ticket → invalid-link state; consume NOT called."_s);
  kit::logDebug(u"[SSO] Calling loginWithSsoTicket…"_s);
  redeemed_ = true;
  kit::spawn(container().holder(authNotifierProvider)->loginWithSsoTicket(ticket_),
             u"[SSO] redeeming the ticket"_s);
}

}  // namespace ui
