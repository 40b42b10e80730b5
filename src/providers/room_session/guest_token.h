// What lets a guest speak to the service, in the chat and elsewhere. It ends after hours, and the
// media room goes on without it.
#pragma once

#include "kit/tasks.h"
#include "providers/room_session/room_entry.h"

namespace providers {

// He comes back with it.
void keepGuestToken(const kit::state::Reader& values, const QString& meetingId,
                    const std::optional<QString>& token);

// Renews the token of the open room before it ends.
class GuestTokenRenewal : public std::enable_shared_from_this<GuestTokenRenewal> {
 public:
  explicit GuestTokenRenewal(kit::Ref ref) : ref_(std::move(ref)) {}

  void begin();  // with a new one
  // Does nothing while there is time. Fails when there is no new one.
  kit::Task<> renew(JoinRequest request, kit::Generation::Token stay);

 private:
  const kit::Ref ref_;
  kit::Duration since_{};  // when the present one came
  kit::Duration next_{};   // when a new one is asked for at the earliest
};

}  // namespace providers
