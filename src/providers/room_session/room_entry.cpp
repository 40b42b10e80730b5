#include "providers/room_session/room_entry.h"

#include "core/network/access_token.h"
#include "core/utils/server_time.h"
#include "kit/jwt.h"
#include "providers/account/auth_notifier.h"
#include "providers/joining/join_values.h"
#include "storage/storage_service.h"

namespace providers {

kit::Task<data::RoomEntry> entryFor(kit::Ref values, JoinRequest request, bool takeover) {
  const auto storage = values.read(services::storageServiceProvider);
  const bool guest = !values.read(authNotifierProvider).isAuthenticated();
  data::RoomEntry entry{.participantName = request.participantName,
                        .meetingPassword = request.password,
                        .takeover = takeover};
  entry.deviceId = storage->getOrCreateDeviceId();
  if (!guest) co_return entry;
  entry.guestParticipantId = storage->getOrCreateGuestParticipantId();
  entry.chatToken = co_await storage->getGuestChatToken(request.meetingId);
  co_return entry;
}

bool endsWithin(const kit::Clock& clock, kit::Duration time, const std::optional<QString>& token) {
  const auto claims = kit::jwtClaims(token.value_or(QString()));
  return claims && kit::integerMember(*claims, "exp") &&
         core::isJwtExpired(*token, core::serverNow(clock), time);
}

void keepGuestName(const kit::state::Reader& values, const QString& meetingId,
                   const QString& name) {
  const auto entered = joinValuesProvider(meetingId);
  auto known = values.read(entered);
  known.guestName = name;
  values.set(entered, known);
  values.read(services::storageServiceProvider)->renameGuest(name);
}

}  // namespace providers
