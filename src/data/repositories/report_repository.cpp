#include "data/repositories/report_repository.h"

#include "core/utils/meeting_time_zone.h"

using namespace Qt::StringLiterals;

namespace data {
namespace {

using core::ApiEndpoints;
using kit::Json;
using kit::Task;

// Times in a file are those of this device.
std::pair<QString, QString> timeZone() { return {u"tz"_s, core::MeetingTimeZone::deviceZone()}; }

kit::QueryItems queryOf(const ParticipantReportArgs& report) {
  kit::QueryItems query;
  if (report.sessionId) query += {u"sessionId"_s, QString::number(*report.sessionId)};
  query += {u"unique"_s, report.unique ? u"true"_s : u"false"_s};
  return query;
}

}  // namespace

Task<MeetingReportPage> ReportRepository::getMeetingReport(const ReportFilter& filter) {
  return reading(client_->get(u"/reports/meetings"_s, filter.toQuery()), [](const Json& reply) {
    auto page = readSparing<MeetingReportPage, MeetingReportRow>(objectIn(reply), "rows");
    page.sent = static_cast<qsizetype>(memberOf(objectIn(reply), "rows").size());
    return page;
  });
}

Task<QString> ReportRepository::exportMeetingCsv(ReportFilter filter) {
  const auto query = filter.toQuery(false) << timeZone();
  const auto reply = co_await client_->get<QString>(u"/reports/meetings/export"_s, query);
  co_return reply.data;
}

Task<QList<ParticipantReportRow>> ReportRepository::getParticipantReport(
    const ParticipantReportArgs& report) {
  return reading(client_->get(ApiEndpoints::participantReport(report.meetingUuid), queryOf(report)),
                 [](const Json& reply) { return strictList<ParticipantReportRow>(reply, "rows"); });
}

Task<QString> ReportRepository::exportParticipantCsv(ParticipantReportArgs report) {
  const auto path = ApiEndpoints::participantReportExport(report.meetingUuid);
  const auto query = queryOf(report) << timeZone();
  const auto reply = co_await client_->get<QString>(path, query);
  co_return reply.data;
}

const kit::Provider<std::shared_ptr<ReportRepository>> reportRepositoryProvider{
    "reportRepository", [](kit::Ref ref) {
      return std::make_shared<ReportRepository>(ref.read(core::apiClientProvider));
    }};

}  // namespace data
