// Meetings and their participants: as the service sends them, and as the screens use them.
#pragma once

#include <optional>

#include "data/wire_value.h"

namespace data {

enum class MeetingStatus { scheduled, started, ended, cancelled };
constexpr std::array<std::string_view, 4> wireNames(MeetingStatus) {
  return {"SCHEDULED", "STARTED", "ENDED", "CANCELLED"};
}

enum class ParticipantRole { host, moderator, participant };
constexpr std::array<std::string_view, 3> wireNames(ParticipantRole) {
  return {"HOST", "MODERATOR", "PARTICIPANT"};
}

enum class InvitationStatus { invited, accepted, declined, pending };
constexpr std::array<std::string_view, 4> wireNames(InvitationStatus) {
  return {"INVITED", "ACCEPTED", "DECLINED", "PENDING"};
}

enum class ConnectionQuality { excellent, good, poor, unknown };
constexpr std::array<std::string_view, 4> wireNames(ConnectionQuality) {
  return {"EXCELLENT", "GOOD", "POOR", "UNKNOWN"};
}

struct ParticipantResponse {
  std::int64_t id = 0;  // of the entry in the meeting's list, not of the user
  std::optional<std::int64_t> userId;
  std::optional<QString> username;
  std::optional<QString> firstName;
  std::optional<QString> lastName;
  std::optional<QString> participantName;
  std::optional<QString> participantEmail;
  std::optional<QString> avatarUrl;
  ParticipantRole participantRole = ParticipantRole::participant;
  InvitationStatus invitationStatus = InvitationStatus::pending;
  std::optional<kit::Instant> joinTime;
  std::optional<kit::Instant> leaveTime;
  bool isMuted = false;
  bool isVideoEnabled = true;
  ConnectionQuality connectionQuality = ConnectionQuality::unknown;

  static ParticipantResponse fromJson(const kit::Json& json);
  kit::Json toJson() const;
  QString toText() const;

  QString fullName() const;
  QString initials() const;

  friend bool operator==(const ParticipantResponse&, const ParticipantResponse&) = default;
};

// What a meeting is, wherever it is held.
struct MeetingDetails {
  QString meetingUuid;
  QString title;
  std::optional<QString> description;
  QString hostUsername;
  std::optional<QString> hostFirstName;
  std::optional<QString> hostLastName;
  kit::Instant scheduledStartTime{0, false};
  kit::Instant scheduledEndTime{0, false};
  std::optional<kit::Instant> actualStartTime;
  std::optional<kit::Instant> actualEndTime;
  std::int64_t maxParticipants = 100;
  bool isPasswordProtected = false;
  std::optional<QString> meetingPassword;
  bool waitingRoomEnabled = false;
  bool dialInEnabled = false;
  std::optional<QString> dialInPin;
  bool ringAtStart = false;
  bool recordingEnabled = false;
  bool joinBeforeHost = false;
  bool muteOnEntry = false;
  bool allowParticipantRename = true;
  bool autoRecord = false;
  QString recordingLocation = QStringLiteral("CLOUD");  // or "LOCAL"
  bool isPersonal = false;                              // the user's personal meeting room

  // Set when this describes one held session of the meeting.
  std::optional<std::int64_t> sessionId;
  std::optional<kit::Instant> sessionStartedAt;
  std::optional<kit::Instant> sessionEndedAt;
  std::optional<std::int64_t> sessionParticipants;
  std::optional<bool> sessionHasChat;

  bool hasRecording = false;
  std::optional<std::int64_t> hostTzOffsetMinutes;
  std::optional<QString> hostTimeZone;
  bool participantAudioOn = true;
  bool hostVideoOn = true;
  bool participantVideoOn = true;
  bool participantScreenShareOn = true;
  QString chatPermission = QStringLiteral("EVERYONE");  // or "HOSTS_ONLY", "NO_ONE"

  std::optional<QString> recurrenceGroupId;
  std::optional<QString> recurrenceUnit;  // "DAY", "WEEK", "MONTH"
  std::optional<std::int64_t> recurrenceInterval;
  std::optional<QString> recurrenceEndDate;  // "2026-03-01"
  std::optional<std::int64_t> recurrenceOccurrences;
  std::optional<QString> recurrenceDaysOfWeek;   // "MONDAY,FRIDAY"
  std::optional<QString> recurrenceMonthlyMode;  // "DAY_OF_MONTH", "NTH_WEEKDAY"
  std::optional<std::int64_t> recurrenceDayOfMonth;
  std::optional<std::int64_t> recurrenceNth;
  std::optional<QString> recurrenceNthWeekday;
  bool noFixedTime = false;
  bool isRecurringRoom = false;
  std::optional<kit::Instant> nextOccurrence;
  std::optional<QString> seriesPublicId;

  std::optional<QString> livekitRoomName;
  std::optional<kit::Instant> createdAt;
  std::optional<kit::Instant> updatedAt;
  std::int64_t participantCount = 0;
  std::int64_t invitedCount = 0;
  std::optional<std::int64_t> durationMinutes;
  bool canStart = false;
  std::optional<QString> meetingLink;
  std::optional<QList<ParticipantResponse>> participants;

  // A room to come back to may have none; the service then leaves both out.
  bool hasTimes() const { return scheduledStartTime.micros() && scheduledEndTime.micros(); }

  friend bool operator==(const MeetingDetails&, const MeetingDetails&) = default;
};

// A meeting exactly as the service sends it.
struct MeetingResponse : MeetingDetails {
  std::int64_t id = 0;
  std::int64_t hostUserId = 0;
  MeetingStatus meetingStatus = MeetingStatus::scheduled;
  std::optional<std::int64_t> allowedDurationMinutes;
  std::optional<kit::Instant> countdownStartedAt;
  std::optional<kit::Instant> expiresAt;
  std::optional<QString> calendarType;
  bool isOverSchedule = false;
  std::optional<QString> meetingUrl;
  std::optional<QString> hostUrl;
  std::optional<QString> waitingRoomUrl;

  static MeetingResponse fromJson(const kit::Json& json);
  kit::Json toJson() const;
  QString toText() const;

  friend bool operator==(const MeetingResponse&, const MeetingResponse&) = default;
};

// A meeting as lists, details and the room hold it. "Now" is the device's time.
struct MeetingModel : MeetingDetails {
  QString id;
  QString hostUserId;
  MeetingStatus status = MeetingStatus::scheduled;

  static MeetingModel fromResponse(const MeetingResponse& response);
  kit::Json toJson() const;
  QString toText() const;

  // Scheduled, and its time is over without anybody having started it.
  bool isExpired(kit::Instant now) const;
  bool isPast(kit::Instant now) const;
  // Left out of the upcoming sections; a started meeting is, unless it is a standing room.
  bool isPastForListing(kit::Instant now) const;
  // When it ended or will end; none while that is open.
  std::optional<kit::Instant> effectiveEnd() const;
  // The id that links and invitations carry.
  QString publicJoinId() const;
  // Tells rows of a list apart, also the sessions of one meeting.
  QString rowKey() const;
  QString hostFullName() const;
  std::int64_t scheduledDuration() const;  // whole minutes
  bool isHost(const std::optional<QString>& userId) const;

  friend bool operator==(const MeetingModel&, const MeetingModel&) = default;
};

}  // namespace data
