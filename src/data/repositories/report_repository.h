// Usage reports, as rows or as the text of a CSV file.
#pragma once

#include "data/models/report.h"
#include "data/repositories/replies.h"

namespace data {

class ReportRepository {
 public:
  explicit ReportRepository(std::shared_ptr<core::ApiClient> client) : client_(std::move(client)) {}

  kit::Task<MeetingReportPage> getMeetingReport(const ReportFilter& filter);
  kit::Task<QString> exportMeetingCsv(ReportFilter filter);
  kit::Task<QList<ParticipantReportRow>> getParticipantReport(const ParticipantReportArgs& report);
  kit::Task<QString> exportParticipantCsv(ParticipantReportArgs report);

 private:
  std::shared_ptr<core::ApiClient> client_;
};

extern const kit::Provider<std::shared_ptr<ReportRepository>> reportRepositoryProvider;

}  // namespace data
