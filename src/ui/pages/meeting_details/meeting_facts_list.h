// What the page of a meeting says of it, line by line.
#pragma once

#include <QVariantList>

#include "providers/meetings/meeting_details.h"
#include "ui/meeting_share/invitation.h"

namespace ui {

struct MeetingStatusSign {
  QString text;
  QString icon;
  QString tone;  // "info", "success", "danger", none
};
MeetingStatusSign statusSignOf(const data::MeetingModel& meeting);

// {icon, label, value}; where it can be copied also {copied}, what to say then.
QVariantList factsOf(const data::MeetingModel& meeting, const Invitation& invitation);
// The few that a narrow window has room for.
QVariantList briefFactsOf(const data::MeetingModel& meeting, int people);
// {icon, label, value, on}
QVariantList settingsOf(const data::MeetingModel& meeting, bool withWaitingRoom);

}  // namespace ui
