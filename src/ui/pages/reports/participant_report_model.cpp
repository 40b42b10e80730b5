#include "participant_report_model.h"

#include "data/repositories/report_repository.h"
#include "l10n/localization.h"
#include "providers/history/past_sessions.h"
#include "report_export.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using data::ParticipantReportRow;

QString yesOrNo(bool value) {
  const auto texts = l10n::texts();
  return value ? texts.report_yes() : texts.report_no();
}

double sortedBy(const std::optional<kit::Instant>& time) {
  return time ? double(time->micros()) : 0;
}

}  // namespace

ParticipantReportModel::ParticipantReportModel()
    : people_(&ParticipantReportRow::serial,
              {{"name", &ParticipantReportRow::name},
               {"email", &ParticipantReportRow::email},
               {"joinDay", [](const auto& row) { return dayText(row.joinTime); }},
               {"joinClock", [](const auto& row) { return clockText(row.joinTime); }},
               {"joinedAt", [](const auto& row) { return sortedBy(row.joinTime); }},
               {"leaveDay", [](const auto& row) { return dayText(row.leaveTime); }},
               {"leaveClock", [](const auto& row) { return clockText(row.leaveTime); }},
               {"leftAt", [](const auto& row) { return sortedBy(row.leaveTime); }},
               {"minutes", [](const auto& row) { return int(row.durationMinutes); }},
               {"sessions", [](const auto& row) { return int(row.sessions); }},
               {"guest", [](const auto& row) { return yesOrNo(row.guest); }},
               {"waited", [](const auto& row) { return yesOrNo(row.inWaitingRoom); }}}) {}

data::ParticipantReportArgs ParticipantReportModel::asked() const {
  bool isNumber = false;
  const auto session = sessionId_.toLongLong(&isNumber);
  return {meetingId_, isNumber ? std::optional<std::int64_t>(session) : std::nullopt, unique_};
}

void ParticipantReportModel::start() {
  showList<ParticipantReportRow>(providers::participantReportProvider(asked()), people_);
}

void ParticipantReportModel::setUnique(bool unique) {
  if (std::exchange(unique_, unique) != unique) start();
  Q_EMIT changed();
}

void ParticipantReportModel::exportAll() {
  export_.run(
      [this] {
        return exportReport(
            container().read(data::reportRepositoryProvider)->exportParticipantCsv(asked()),
            u"participants-"_s + meetingId_ + u".csv"_s);
      },
      u"[reports] exporting participants"_s);
}

}  // namespace ui
