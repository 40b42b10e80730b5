#include "providers/history/past_sessions.h"

#include "data/repositories/meeting_repository.h"
#include "data/repositories/report_repository.h"

namespace providers {
namespace {

using kit::Keep;
using kit::Ref;
using kit::Task;

// Recordings of no listed session are shown only when there is no session at all.
Task<QList<PastSession>> pastSessions(Ref ref, QString meetingUuid) {
  const auto repository = ref.read(data::meetingRepositoryProvider);
  auto listing = repository->listSessions(meetingUuid);
  auto recording = repository->listRecordings(meetingUuid);
  const auto sessions = co_await listing;
  const auto recordings = co_await recording;

  QList<PastSession> past;
  for (const auto& session : sessions) past += PastSession{session, {}};
  if (sessions.isEmpty() && !recordings.isEmpty()) past += PastSession();
  for (auto& one : past) {
    const auto id = one.session ? std::optional(one.session->id) : std::nullopt;
    for (const auto& made : recordings)
      if (made.sessionId == id) one.recordings += made;
  }
  past.removeIf([](const auto& one) { return !one.session && one.recordings.isEmpty(); });
  co_return past;
}

Task<QList<data::ParticipantReportRow>> participantReport(Ref ref,
                                                          data::ParticipantReportArgs report) {
  return ref.read(data::reportRepositoryProvider)->getParticipantReport(report);
}

Task<Whiteboards> meetingWhiteboards(Ref ref, QString meetingUuid) {
  return ref.read(data::whiteboardRepositoryProvider)->listBoards(meetingUuid);
}

}  // namespace

std::optional<kit::Instant> PastSession::startedAt() const {
  if (session && session->startedAt) return session->startedAt;
  return recordings.isEmpty() ? std::nullopt : recordings.first().startedAt;
}

std::int64_t PastSession::attendees() const {
  if (!session) return 0;
  return session->attendeeCount > 0 ? session->attendeeCount : session->peakParticipants;
}

Whiteboards boardsOf(const Whiteboards& boards, std::optional<std::int64_t> sessionId) {
  Whiteboards found;
  for (const auto& board : boards)
    if (board.sessionId == sessionId) found += board;
  return found;
}

const kit::Family<kit::AsyncProvider<QList<PastSession>>, QString> pastSessionsProvider{
    "pastSessions", pastSessions, Keep::whileUsed};
const kit::Family<kit::AsyncProvider<QList<data::ParticipantReportRow>>,
                  data::ParticipantReportArgs>
    participantReportProvider{"participantReport", participantReport, Keep::whileUsed};
const kit::Family<kit::AsyncProvider<Whiteboards>, QString> meetingWhiteboardsProvider{
    "meetingWhiteboards", meetingWhiteboards, Keep::whileUsed};

}  // namespace providers
