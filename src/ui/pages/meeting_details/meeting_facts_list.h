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

// {icon, label, value}; where it can be copied also {copied}, what to say then. {plain}: it reads
// from left to right in every language.
QVariantList factsOf(const data::MeetingModel& meeting, const Invitation& invitation);
// The few that a narrow window has room for.
QVariantList briefFactsOf(const data::MeetingModel& meeting, int people);
// The same for two columns, with the way in by telephone. `last` belongs below both.
struct FactColumns {
  QVariantList first;
  QVariantList second;
  QVariantList last;
};
// The phone PIN is {renewable} for the host.
FactColumns factColumnsOf(const data::MeetingModel& meeting, const Invitation& invitation,
                          bool isHost);
// {icon, label, value, on}
QVariantList settingsOf(const data::MeetingModel& meeting, bool withWaitingRoom);

}  // namespace ui
