// Sending a planned meeting with all that belongs to it. Once the meeting is there, nothing that
// fails later takes it back or makes anybody send it twice: it becomes a note.
#pragma once

#include "data/models/meeting.h"
#include "data/models/meeting_requests.h"
#include "kit/state/container.h"
#include "kit/task.h"

namespace ui {

struct SavedMeeting {
  std::optional<data::MeetingModel> created;
  QStringList notes;  // what became of the rest, to show
};

// With `triedSince`, the same was sent from then on, and failed: a meeting that the service has
// made of it, without an answer that came, is taken in place of a second one.
kit::Task<SavedMeeting> createMeeting(kit::Container& values, data::MeetingCreateRequest request,
                                      QStringList invitees, bool withoutChat,
                                      std::optional<kit::Instant> triedSince = {});

// Who is to be invited after the change, and who was when the form opened.
struct InvitedChange {
  QStringList wanted;
  QList<data::ParticipantResponse> before;
};
// Throws what the service says against the change.
kit::Task<SavedMeeting> changeMeeting(kit::Container& values, QString meetingUuid,
                                      data::MeetingUpdateRequest request, InvitedChange people);

}  // namespace ui
