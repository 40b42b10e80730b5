// Usage reports, as rows or as the text of a CSV file.
#pragma once

#include "data/datasources/replies.h"
#include "data/models/report.h"

namespace data {

// Fetches meeting and participant reports, or their CSV text, through an ApiClient it co-owns.
// Results arrive asynchronously as kit::Task. The export calls take their arguments by value and
// so have copies of their own, unlike the row calls.
class ReportRemoteDatasource {
 public:
  explicit ReportRemoteDatasource(std::shared_ptr<core::ApiClient> client)
      : client_(std::move(client)) {}

  kit::Task<MeetingReportPage> getMeetingReport(const ReportFilter& filter);
  kit::Task<QString> exportMeetingCsv(ReportFilter filter);
  kit::Task<QList<ParticipantReportRow>> getParticipantReport(const ParticipantReportArgs& report);
  kit::Task<QString> exportParticipantCsv(ParticipantReportArgs report);

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<ReportRemoteDatasource>> reportRemoteDatasourceProvider;

}  // namespace data
