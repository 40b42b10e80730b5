// The dialog that shows how to join a meeting.
#pragma once

#include "data/models/meeting.h"

namespace ui {

void showShareMeetingDialog(const data::MeetingModel& meeting);

// The meeting that the user is in: the dialog follows what becomes known of it.
void showShareMeetingDialog(const QString& openMeetingId);

}  // namespace ui
