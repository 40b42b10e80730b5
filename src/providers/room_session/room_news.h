// Keeps current what other parts of the program know about the open room.
#pragma once

#include "providers/rights/own_place.h"
#include "providers/room_session/room_state.h"

namespace providers {

// It outlives the session, so that a session that is closed without a leave takes everything back,
// too.
class RoomNews {
 public:
  explicit RoomNews(kit::Ref ref) : ref_(std::move(ref)) {}

  void tell(const RoomState& state) const;
  // Who he is there and what he may do. The devices come into the room before the user does, and by
  // the same rules.
  void tellPlace(const QString& meetingId, const media::Participant& me,
                 const data::LiveKitTokenResponse& token, bool isEntered) const;
  void tellLeave() const;

 private:
  kit::Ref ref_;
};

extern const kit::Provider<std::shared_ptr<RoomNews>> roomNewsProvider;

}  // namespace providers
