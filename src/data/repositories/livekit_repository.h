// Getting into a meeting's media room.
#pragma once

#include "data/models/livekit_token.h"
#include "data/repositories/replies.h"
#include "data/room_end.h"

namespace data {

enum class PasscodeCheck { ok, incorrect, lockedOut };

struct CheckedPasscode {
  PasscodeCheck check;
  QString passcode;  // as the service knows it
};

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

  // Fails with an EntryRefusal.
  kit::Task<LiveKitTokenResponse> generateToken(QString meetingId, RoomEntry entry);
  // Never fails: when the answer cannot be had, the token's request will tell.
  kit::Task<CheckedPasscode> verifyPasscode(QString meetingId, QString typed);

 private:
  kit::Task<PasscodeCheck> tryPasscode(QString meetingId, QString passcode);

  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<LiveKitRepository>> liveKitRepositoryProvider;

}  // namespace data
