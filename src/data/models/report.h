// Usage reports: what is asked for and what comes back.
#pragma once

#include <optional>

#include <QDate>

#include "data/wire_value.h"
#include "kit/uri.h"

namespace data {

struct ReportFilter {
  std::optional<QDate> from;
  std::optional<QDate> to;
  QString meetingId;  // as typed; empty for all meetings
  std::int64_t page = 0;
  std::int64_t size = 10;

  kit::QueryItems toQuery(bool withPaging = true) const;
  friend bool operator==(const ReportFilter&, const ReportFilter&) = default;
};

// One session of a meeting.
struct MeetingReportRow {
  std::int64_t serial = 0;
  std::optional<std::int64_t> sessionId;
  QString meetingUuid;
  std::optional<QString> topic;
  std::optional<QString> hostName;
  std::optional<QString> hostEmail;
  std::optional<kit::Instant> startTime;
  std::optional<kit::Instant> endTime;
  std::int64_t participants = 0;
  std::int64_t durationMinutes = 0;
  std::int64_t totalParticipantMinutes = 0;

  static MeetingReportRow fromJson(const kit::Json& json);
  friend bool operator==(const MeetingReportRow&, const MeetingReportRow&) = default;
};

struct MeetingReportPage {
  QList<MeetingReportRow> rows;
  qsizetype sent = 0;  // rows, also those that could not be read
  std::int64_t page = 0;
  std::int64_t size = 10;
  std::int64_t totalElements = 0;
  std::int64_t totalPages = 0;

  static MeetingReportPage fromJson(const kit::Json& json);

  bool isEmpty() const { return rows.isEmpty(); }
  // The number of the last row on this page, counted through all pages.
  std::int64_t lastShown() const;

  friend bool operator==(const MeetingReportPage&, const MeetingReportPage&) = default;
};

// One person of a meeting's participant report, or one of his visits.
struct ParticipantReportRow {
  std::int64_t serial = 0;
  std::optional<QString> name;
  std::optional<QString> email;
  std::optional<kit::Instant> joinTime;
  std::optional<kit::Instant> leaveTime;
  std::int64_t durationMinutes = 0;
  bool guest = false;
  bool inWaitingRoom = false;
  std::int64_t sessions = 1;  // how often he joined

  static ParticipantReportRow fromJson(const kit::Json& json);
  friend bool operator==(const ParticipantReportRow&, const ParticipantReportRow&) = default;
};

// Names one participant report.
struct ParticipantReportArgs {
  QString meetingUuid;
  std::optional<std::int64_t> sessionId;  // none: all sessions
  bool unique = false;                    // one line a person in place of one a visit

  friend bool operator==(const ParticipantReportArgs&, const ParticipantReportArgs&) = default;
};

}  // namespace data
