// What is done with meetings that are not open. Every refusal reaches the caller as the repository
// gives it.
#pragma once

#include "data/models/meeting.h"
#include "data/models/meeting_requests.h"
#include "kit/state/container.h"
#include "kit/task.h"

namespace providers {

class MeetingActions {
 public:
  explicit MeetingActions(kit::Ref ref) : ref_(std::move(ref)) {}

  kit::Task<data::MeetingModel> createMeeting(data::MeetingCreateRequest request);
  // What the service has made of such a request since then, although no answer told so.
  kit::Task<std::optional<data::MeetingModel>> findCreated(data::MeetingCreateRequest request,
                                                           kit::Instant since);
  kit::Task<data::MeetingModel> startMeeting(QString meetingUuid);
  kit::Task<data::MeetingModel> startPersonalMeeting();

  // These need no account.
  kit::Task<data::MeetingModel> validateJoinToken(QString tokenOrId);
  kit::Task<data::MeetingModel> validateMeetingLink(QString linkOrId);

  // The service's own words.
  kit::Task<QString> sendInvitations(QStringList emails, QString meetingUuid);

 private:
  kit::Ref ref_;
};

extern const kit::Provider<std::shared_ptr<MeetingActions>> meetingActionsProvider;

}  // namespace providers
