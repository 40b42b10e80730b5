// What is left of a held meeting, and who is in a running one.
#pragma once

#include <optional>

#include "data/wire_value.h"

namespace data {

// One held or running session of a meeting.
struct MeetingSessionInfo {
  std::int64_t id = 0;
  std::optional<QString> title;
  std::optional<kit::Instant> startedAt;
  std::optional<kit::Instant> endedAt;
  QString status = QStringLiteral("ENDED");  // or "LIVE"
  std::int64_t peakParticipants = 0;
  std::optional<std::int64_t> durationSeconds;
  std::int64_t messageCount = 0;
  std::int64_t attendeeCount = 0;

  static MeetingSessionInfo fromJson(const kit::Json& json);

  bool isLive() const { return status == "LIVE"; }
  std::optional<QString> durationLabel() const;  // "1:02:05"

  friend bool operator==(const MeetingSessionInfo&, const MeetingSessionInfo&) = default;
};

// One cloud recording.
struct Recording {
  std::int64_t id = 0;
  std::optional<std::int64_t> sessionId;
  QString name = QStringLiteral("Recording");
  QString status = QStringLiteral("STARTING");
  std::optional<kit::Instant> startedAt;
  std::optional<std::int64_t> durationSeconds;
  std::optional<std::int64_t> fileSize;
  bool available = false;  // can be played and downloaded
  std::optional<QString> playbackUrl;
  std::optional<QString> downloadUrl;

  static Recording fromJson(const kit::Json& json);

  bool isActive() const { return status == "STARTING" || status == "RECORDING"; }
  // Whatever else is not available is being prepared, and the service has many words for that.
  bool hasFailed() const;
  std::optional<QString> durationLabel() const;
  std::optional<QString> sizeLabel() const;  // "1.5 KB"

  friend bool operator==(const Recording&, const Recording&) = default;
};

// Somebody in a meeting's media room right now.
struct LiveParticipant {
  QString identity;
  QString name;
  QString role;  // "host", "cohost" or "participant"

  static LiveParticipant fromJson(const kit::Json& json);
  friend bool operator==(const LiveParticipant&, const LiveParticipant&) = default;
};

}  // namespace data
