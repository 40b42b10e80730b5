// What the application sends to create and to change a meeting.
#pragma once

#include <functional>
#include <optional>

#include "data/models/meeting.h"

namespace data {

struct MeetingCreateRequest {
  QString title;
  std::optional<QString> description;
  kit::Instant scheduledStartTime;
  kit::Instant scheduledEndTime;
  std::int64_t maxParticipants = 0;
  bool isPasswordProtected = false;
  std::optional<QString> meetingPassword;
  bool waitingRoomEnabled = false;
  bool dialInEnabled = false;
  bool ringAtStart = false;
  bool recordingEnabled = false;
  bool joinBeforeHost = false;
  bool muteOnEntry = false;
  bool allowParticipantRename = true;
  bool autoRecord = false;
  QString recordingLocation;  // "CLOUD", "LOCAL"
  bool participantAudioOn = false;
  bool hostVideoOn = false;
  bool participantVideoOn = false;
  bool participantScreenShareOn = false;
  std::optional<QString> calendarType;
  std::optional<QString> recurrenceUnit;  // "DAY", "WEEK", "MONTH"
  std::optional<std::int64_t> recurrenceInterval;
  std::optional<QString> recurrenceEndDate;  // "2026-03-01"
  std::optional<std::int64_t> recurrenceOccurrences;
  std::optional<QStringList> recurrenceDaysOfWeek;  // "MONDAY" to "SUNDAY"
  std::optional<QString> recurrenceMonthlyMode;     // "DAY_OF_MONTH", "NTH_WEEKDAY"
  std::optional<std::int64_t> recurrenceDayOfMonth;
  std::optional<std::int64_t> recurrenceNth;
  std::optional<QString> recurrenceNthWeekday;
  bool noFixedTime = false;
  bool recurringRoom = false;
  bool instant = false;  // started right after it is created
  std::optional<std::int64_t> hostTzOffsetMinutes;
  std::optional<QString> hostTimeZone;

  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const MeetingCreateRequest&, const MeetingCreateRequest&) = default;
};

// What is none stays as it is on the service.
struct MeetingUpdateRequest {
  QString title;
  std::optional<QString> description;
  std::optional<kit::Instant> scheduledStartTime;
  std::optional<kit::Instant> scheduledEndTime;
  std::optional<std::int64_t> maxParticipants;
  bool isPasswordProtected = false;
  std::optional<QString> meetingPassword;
  bool waitingRoomEnabled = false;
  bool dialInEnabled = false;
  std::optional<bool> ringAtStart;
  std::optional<bool> recordingEnabled;
  std::optional<bool> participantAudioOn;
  bool hostVideoOn = false;
  bool participantVideoOn = false;
  bool participantScreenShareOn = false;
  std::optional<std::int64_t> hostTzOffsetMinutes;
  std::optional<QString> hostTimeZone;
  std::optional<QString> chatPermission;  // "EVERYONE", "HOSTS_ONLY", "NO_ONE"
  std::optional<bool> joinBeforeHost;
  std::optional<bool> muteOnEntry;
  std::optional<bool> allowParticipantRename;
  std::optional<bool> autoRecord;
  std::optional<QString> recordingLocation;  // "CLOUD", "LOCAL"
  std::optional<QString> recurrenceEndRule;  // "NONE", "BY_DATE", "AFTER_OCCURRENCES"
  std::optional<QString> recurrenceUnit;
  std::optional<std::int64_t> recurrenceInterval;
  std::optional<QString> recurrenceEndDate;
  std::optional<std::int64_t> recurrenceOccurrences;
  std::optional<QStringList> recurrenceDaysOfWeek;
  std::optional<QString> recurrenceMonthlyMode;
  std::optional<std::int64_t> recurrenceDayOfMonth;
  std::optional<std::int64_t> recurrenceNth;
  std::optional<QString> recurrenceNthWeekday;

  // Changes nothing: what cannot be left out, as the meeting has it.
  static MeetingUpdateRequest of(const MeetingDetails& meeting);

  kit::Json toJson() const;
  QString toText() const;
  friend bool operator==(const MeetingUpdateRequest&, const MeetingUpdateRequest&) = default;
};

// What somebody wants changed, said of the meeting as the service has it `now`: what he has not
// touched may have been changed elsewhere.
using MeetingChange = std::function<MeetingUpdateRequest(const MeetingDetails& now)>;

}  // namespace data
