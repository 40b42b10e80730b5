#include "providers/account/auth_state_notifier.h"

#include "providers/account/auth_notifier.h"
#include "providers/realtime/websocket_provider.h"

namespace providers {

void AuthStateNotifier::updateState(const AuthState& next) {
  if (next == state_) return;
  state_ = next;
  Q_EMIT changed();
}

const kit::Provider<std::shared_ptr<AuthStateNotifier>> authStateProvider{
    "authState", [](kit::Ref ref) {
      const auto notifier = std::make_shared<AuthStateNotifier>(ref.read(authNotifierProvider));
      ref.listen(authNotifierProvider,
                 [ref, notifier](const AuthState* previous, const AuthState& next) {
                   notifier->updateState(next);
                   const bool wasSignedIn = previous && previous->isAuthenticated();
                   if (next.isAuthenticated() == wasSignedIn) return;
                   const auto channel = ref.holder(webSocketNotifierProvider);
                   if (wasSignedIn)
                     channel->disconnect();
                   else
                     channel->connectAsUser().detach();
                 });
      return notifier;
    }};

}  // namespace providers
