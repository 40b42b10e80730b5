// What is done with meetings that are not open. Every refusal reaches the caller as the repository
// gives it.
#pragma once

#include "core/errors/unanswered.h"
#include "data/models/meeting.h"
#include "data/models/meeting_requests.h"
#include "kit/state/container.h"
#include "kit/task.h"

namespace providers {

struct SentMeeting {
  data::MeetingCreateRequest request;
  kit::Instant at;  // on the service's clock
  // The meetings that there were before it, if their list was at hand.
  std::optional<QSet<QString>> others;
};
// What one form, or one button, has sent for a new meeting.
using MeetingTry = core::LastSent<SentMeeting>;

class MeetingActions {
 public:
  explicit MeetingActions(kit::Ref ref) : ref_(std::move(ref)) {}

  // One meeting, as it is wanted now, however many answers to earlier tries were lost.
  kit::Task<data::MeetingModel> createMeeting(data::MeetingCreateRequest request, MeetingTry tries);
  kit::Task<data::MeetingModel> startMeeting(QString meetingUuid);
  kit::Task<data::MeetingModel> startPersonalMeeting();

  // These need no account.
  kit::Task<data::MeetingModel> validateJoinToken(QString tokenOrId);
  kit::Task<data::MeetingModel> validateMeetingLink(QString linkOrId);

  // To those who have none yet.
  kit::Task<> sendInvitations(QStringList emails, QString meetingUuid);

 private:
  kit::Ref ref_;
};

extern const kit::Provider<std::shared_ptr<MeetingActions>> meetingActionsProvider;

}  // namespace providers
