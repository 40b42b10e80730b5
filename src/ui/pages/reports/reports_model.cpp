#include "reports_model.h"

#include "data/repositories/report_repository.h"
#include "l10n/localization.h"
#include "report_export.h"
#include "ui/pages/meeting_history/participant_report.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using data::MeetingReportRow;

const kit::Family<kit::AsyncProvider<data::MeetingReportPage>, data::ReportFilter>
    meetingReportProvider{
        "meetingReport",
        [](kit::Ref ref, data::ReportFilter filter) {
          return ref.read(data::reportRepositoryProvider)->getMeetingReport(filter);
        },
        kit::Keep::whileUsed};

}  // namespace

ReportsModel::ReportsModel()
    : meetings_(
          &MeetingReportRow::sessionId,
          {{"meetingId", &MeetingReportRow::meetingUuid},
           {"topic", &MeetingReportRow::topic},
           {"host", &MeetingReportRow::hostName},
           {"hostEmail", &MeetingReportRow::hostEmail},
           {"startDay", [](const auto& row) { return dayText(row.startTime); }},
           {"startClock", [](const auto& row) { return clockText(row.startTime); }},
           {"endDay", [](const auto& row) { return dayText(row.endTime); }},
           {"endClock", [](const auto& row) { return clockText(row.endTime); }},
           {"participants", [](const auto& row) { return qint64(row.participants); }},
           {"minutes", [](const auto& row) { return qint64(row.durationMinutes); }},
           {"allMinutes", [](const auto& row) { return qint64(row.totalParticipantMinutes); }}}) {}

void ReportsModel::start() { ask(); }

void ReportsModel::ask() {
  applied_.page = page();
  applied_.size = pageSize();
  showList<data::MeetingReportPage>(meetingReportProvider(applied_), [this](const auto& page) {
    meetings_.setRows(page.rows);
    setTotal(int(page.totalElements), int(page.sent - page.rows.size()));
  });
}

void ReportsModel::setMeetingId(const QString& id) {
  draft_.meetingId = id;
  Q_EMIT changed();
}

DateRange ReportsModel::range() const {
  return {draft_.from.value_or(QDate()), draft_.to.value_or(QDate())};
}

void ReportsModel::setRange(const DateRange& range) {
  const bool limited = range.start.isValid();
  draft_.from = limited ? std::optional(range.start) : std::nullopt;
  draft_.to = limited ? std::optional(range.end) : std::nullopt;
  apply();
}

void ReportsModel::apply() {
  applied_ = draft_;
  askFromTheFirst();
}

void ReportsModel::exportAll() {
  export_.run(
      [this] {
        return exportReport(
            container().read(data::reportRepositoryProvider)->exportMeetingCsv(applied_),
            u"meeting-report.csv"_s);
      },
      u"[reports] exporting"_s);
}

void ReportsModel::openParticipants(int row) {
  if (row < 0 || row >= meetings_.rows().size()) return;
  const auto& meeting = meetings_.rows()[row];
  showParticipantReportDialog(meeting.meetingUuid, meeting.sessionId, meeting.topic);
}

}  // namespace ui
