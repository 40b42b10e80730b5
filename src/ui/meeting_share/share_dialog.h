// The dialog that shows how to join a meeting.
#pragma once

#include <optional>

#include "data/models/meeting.h"
#include "kit/state/container.h"

namespace ui {

struct SharedMeeting {
  std::optional<data::MeetingModel> meeting;
  // For as long as the meeting itself is not known.
  QString meetingId;
  QString title;
  QString password;       // what the user typed to join; goes before the meeting's own
  QString liveMeetingId;  // the dialog follows this one's details
};

void showShareMeetingDialog(const SharedMeeting& shared);

// The meeting that the user is in.
void showShareMeetingDialog(const kit::Container& values, const QString& liveMeetingId);

}  // namespace ui
