// The sessions of a meeting that were held, each with what it has left.
#pragma once

#include "data/models/meeting_session.h"
#include "data/models/report.h"
#include "data/repositories/whiteboard_repository.h"
#include "kit/state/async_provider.h"

namespace providers {

struct PastSession {
  // None for the recordings that belong to none of them.
  std::optional<data::MeetingSessionInfo> session;
  QList<data::Recording> recordings;

  bool isLive() const { return session && session->isLive(); }
  std::optional<kit::Instant> startedAt() const;
  std::int64_t attendees() const;
  bool hasChat() const { return !session || session->messageCount > 0; }
  friend bool operator==(const PastSession&, const PastSession&) = default;
};

// By the meeting's UUID, in the service's order.
extern const kit::Family<kit::AsyncProvider<QList<PastSession>>, QString> pastSessionsProvider;

// Who took part.
extern const kit::Family<kit::AsyncProvider<QList<data::ParticipantReportRow>>,
                         data::ParticipantReportArgs>
    participantReportProvider;

// All whiteboards that a meeting has kept.
using Whiteboards = QList<data::WhiteboardSummary>;
extern const kit::Family<kit::AsyncProvider<Whiteboards>, QString> meetingWhiteboardsProvider;
Whiteboards boardsOf(Whiteboards boards, const PastSession& past);
// Those of none of these sessions.
Whiteboards otherBoards(Whiteboards boards, const QList<PastSession>& all);

}  // namespace providers
