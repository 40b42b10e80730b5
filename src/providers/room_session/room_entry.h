// What somebody shows to be let into a meeting.
#pragma once

#include "data/repositories/livekit_repository.h"

namespace providers {

// What the user himself has said.
struct JoinRequest {
  QString meetingId;
  std::optional<QString> participantName;
  std::optional<QString> password;
};

// With what the service knows him by.
kit::Task<data::RoomEntry> entryFor(kit::Ref values, JoinRequest request, bool takeover = false);

// Whether a token's time is over, or will be within this time. One that does not say lasts.
bool endsWithin(const kit::Clock& clock, kit::Duration time, const std::optional<QString>& token);

// A guest is called so also when he comes back, here and to other meetings.
void keepGuestName(const kit::state::Reader& values, const QString& meetingId, const QString& name);

}  // namespace providers
