#include "providers/history/past_sessions.h"

#include <algorithm>

#include "data/repositories/meeting_repository.h"
#include "data/repositories/refusals.h"
#include "data/repositories/report_repository.h"

namespace providers {
namespace {

using kit::Keep;
using kit::Ref;
using kit::Task;

// Recordings and boards may name no session, or one that is not in the list.
bool isOf(const PastSession& past, std::optional<std::int64_t> sessionId) {
  return past.session && past.session->id == sessionId;
}

Task<QList<PastSession>> pastSessions(Ref ref, QString meetingUuid) {
  const auto repository = ref.read(data::meetingRepositoryProvider);
  auto listing = repository->listSessions(meetingUuid);
  // Who may not have the recordings still sees the sessions.
  auto recording = data::emptyOn({402, 403, 404}, repository->listRecordings(meetingUuid));
  const auto sessions = co_await listing;
  const auto recordings = co_await recording;

  QList<PastSession> past;
  for (const auto& session : sessions) past += PastSession{session, {}};
  PastSession rest;
  for (const auto& made : recordings) {
    const auto session =
        std::ranges::find_if(past, [&](const auto& one) { return isOf(one, made.sessionId); });
    (session == past.end() ? rest : *session).recordings += made;
  }
  if (!rest.recordings.isEmpty()) past += rest;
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

Whiteboards boardsOf(Whiteboards boards, const PastSession& past) {
  boards.removeIf([&](const auto& board) { return !isOf(past, board.sessionId); });
  return boards;
}

Whiteboards otherBoards(Whiteboards boards, const QList<PastSession>& all) {
  boards.removeIf([&](const auto& board) {
    return std::ranges::any_of(all, [&](const auto& past) { return isOf(past, board.sessionId); });
  });
  return boards;
}

const kit::Family<kit::AsyncProvider<QList<PastSession>>, QString> pastSessionsProvider{
    "pastSessions", pastSessions, Keep::whileUsed};
const kit::Family<kit::AsyncProvider<QList<data::ParticipantReportRow>>,
                  data::ParticipantReportArgs>
    participantReportProvider{"participantReport", participantReport, Keep::whileUsed};
const kit::Family<kit::AsyncProvider<Whiteboards>, QString> meetingWhiteboardsProvider{
    "meetingWhiteboards", meetingWhiteboards, Keep::whileUsed};

}  // namespace providers
