// The settings that the service keeps for an account.
#pragma once

#include <optional>

#include "data/wire_value.h"

namespace data {

struct UserSettings {
  std::optional<QString> timeZone;  // none: the device's
  std::int64_t defaultMeetingDurationMinutes = 30;
  bool autoCopyInvitation = false;
  bool meetingReminders = true;
  bool incomingCallRing = true;
  bool defaultRequirePasscode = false;
  bool defaultWaitingRoom = false;
  QString waitingRoomScope = QStringLiteral("EVERYONE");  // or "EXTERNAL_ONLY"
  bool defaultAuthenticatedOnly = false;                  // only signed-in people may join
  bool defaultDialInEnabled = false;
  bool hideDialInNumbers = false;
  std::optional<std::int64_t> autoLockMinutes;
  bool autoRecord = false;
  QString recordingLocation = QStringLiteral("CLOUD");  // or "LOCAL"
  bool autoTranscript = false;
  std::optional<std::int64_t> retentionDays;  // how long recordings stay

  static UserSettings fromJson(const kit::Json& json);
  // What must be sent to make these settings the next ones; null clears a value.
  kit::Json changesTo(const UserSettings& next) const;
  // With whatever an answer says of them; the rest stays.
  UserSettings updatedBy(const kit::Json& answer) const;
  friend bool operator==(const UserSettings&, const UserSettings&) = default;
};

}  // namespace data
