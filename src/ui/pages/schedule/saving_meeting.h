// Sending a planned meeting with all that belongs to it. Once the meeting is there, nothing that
// fails later takes it back or makes anybody send it twice: it becomes a note.
#pragma once

#include "providers/meetings/meeting_actions.h"

namespace ui {

struct SavedMeeting {
  std::optional<data::MeetingModel> created;
  QStringList notes;  // what became of the rest, to show
};

kit::Task<SavedMeeting> createMeeting(kit::Container& values, data::MeetingCreateRequest request,
                                      providers::MeetingTry tries, QStringList invitees,
                                      bool withoutChat);

// Who is to be invited after the change, and who was when the form opened.
struct InvitedChange {
  QStringList wanted;
  QList<data::ParticipantResponse> before;
  bool hadUninvited = false;  // of them are also those who could not be invited before
};
// Throws what the service says against the change.
kit::Task<SavedMeeting> changeMeeting(kit::Container& values, QString meetingUuid,
                                      data::MeetingChange change, InvitedChange people);

}  // namespace ui
