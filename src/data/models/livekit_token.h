// What a meeting's media room asks for and gives at the door.
#pragma once

#include <optional>

#include "data/wire_value.h"

namespace data {

struct LiveKitTokenRequest {
  std::optional<QString> participantName;
  std::optional<QString> participantEmail;  // never sent
  std::optional<QString> meetingPassword;
  std::optional<QString> guestParticipantId;  // none for a signed-in user
  std::optional<QString> deviceId;
  std::optional<QString> deviceLabel;
  bool takeover = false;  // join although the account is in the meeting from another device

  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const LiveKitTokenRequest&, const LiveKitTokenRequest&) = default;
};

struct LiveKitTokenResponse {
  QString accessToken;
  QString wsUrl;
  QString roomName;
  std::optional<QString> participantName;
  std::optional<QString> participantId;
  bool host = false;
  std::optional<std::int64_t> expiresAt;
  std::optional<QString> chatParticipantId;
  std::optional<QString> chatToken;  // authorises a guest's chat and room calls
  std::optional<std::int64_t> sessionEndsInSeconds;
  std::optional<QString> sessionEndReason;

  static LiveKitTokenResponse fromJson(const kit::Json& json);
  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const LiveKitTokenResponse&, const LiveKitTokenResponse&) = default;
};

}  // namespace data
