// Getting into a meeting's media room. Every refusal is a Failure whose text is one of:
//   waiting_room_required   passcode_required      passcode_locked_out
//   not_in_schedule[|next]  meeting_link_expired   meeting_not_started
//   already_joined|device|since   plan_limit|…     or a text to show
#pragma once

#include "data/models/livekit_token.h"
#include "data/repositories/replies.h"

namespace data {

enum class PasscodeCheck { ok, incorrect, lockedOut };

// How somebody wants to enter.
struct RoomEntry {
  std::optional<QString> participantName;
  std::optional<QString> meetingPassword;
  std::optional<QString> guestParticipantId;
  std::optional<QString> deviceId;
  ChatToken chatToken;
  bool takeover = false;  // although the account is in the meeting from another device
};

class LiveKitRepository {
 public:
  explicit LiveKitRepository(std::shared_ptr<core::ApiClient> client)
      : client_(std::move(client)) {}

  kit::Task<LiveKitTokenResponse> generateToken(QString meetingId, RoomEntry entry);
  // Never fails: when the answer cannot be had, the token's request will tell.
  kit::Task<PasscodeCheck> verifyPasscode(QString meetingId, QString passcode);

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<LiveKitRepository>> liveKitRepositoryProvider;

}  // namespace data
