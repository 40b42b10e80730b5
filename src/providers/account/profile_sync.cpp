#include "providers/account/profile_sync.h"

#include "core/session_flags.h"
#include "providers/account/auth_notifier.h"
#include "providers/realtime/websocket_provider.h"
#include "services/realtime/ws_destinations.h"

using namespace Qt::StringLiterals;

namespace providers {

using services::WsDestinations;

void ProfileSync::start() {
  const auto call = [this](const auto*, const auto&) { sync(); };
  ref_.listen(authNotifierProvider, call, kit::Fire::atOnceToo);
  ref_.listen(webSocketNotifierProvider, [this](const auto*, const WebSocketState& line) {
    sync();
    // The line cannot renew its token. A call can, or learns that the session has ended.
    if (line.isAuthError() && ref_.read(authNotifierProvider).isAuthenticated())
      ref_.holder(authNotifierProvider)->refreshUserProfile().detach();
  });
  ref_.onDispose([this] {
    profile_.cancel();
    session_.cancel();
  });
}

void ProfileSync::sync() {
  const auto account = ref_.read(authNotifierProvider);
  const bool heard = account.user() && ref_.read(webSocketNotifierProvider).isConnected();
  const QString userId = heard ? account.user()->id : QString();
  if (userId == userId_) return;
  userId_ = userId;
  profile_.cancel();
  session_.cancel();
  if (!heard) return;
  if (std::exchange(known_, userId) == userId)  // there was a gap
    ref_.holder(authNotifierProvider)->refreshUserProfile().detach();

  const auto channel = ref_.holder(webSocketNotifierProvider);
  profile_ = channel->subscribe(WsDestinations::userProfile(userId), [this](const auto&) {
    kit::logDebug(u"[profile] change signalled elsewhere — re-reading"_s);
    ref_.holder(authNotifierProvider)->refreshUserProfile().detach();
  });
  session_ = channel->subscribe(WsDestinations::userSession(userId), [this](const auto&) {
    kit::spawn(verifySession(), u"[session] asking whether it still lasts"_s);
  });
}

kit::Task<> ProfileSync::verifySession() {
  const auto kept = shared_from_this();
  if (ref_.read(core::passwordChangeInFlightProvider))
    co_return kit::logDebug(u"[session] revoke signal ignored — we are the one changing it"_s);
  // When it has ended, the refusal says so to the whole program.
  try {
    co_await ref_.read(data::authRepositoryProvider)->getUserProfile();
    kit::logDebug(u"[session] still valid after a revoke signal"_s);
  } catch (const core::ApiException& refusal) {
    if (refusal.isSessionRevoked())
      kit::logInfo(u"[session] revoked by a password change — signing out"_s);
  }
}

const kit::Provider<std::shared_ptr<ProfileSync>> profileSyncProvider{
    "profileSync", [](kit::Ref ref) {
      const auto sync = std::make_shared<ProfileSync>(ref);
      sync->start();
      return sync;
    }};

}  // namespace providers
