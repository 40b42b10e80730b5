// The one order in which meetings are listed.
#pragma once

#include <QList>

#include "data/models/meeting.h"

namespace providers {

// When it begins or began: a standing room counts by its next occurrence. None without set times.
std::optional<kit::Instant> effectiveStart(const data::MeetingModel& meeting);

// Whether the first stands before the second. Meetings that begin together stand in the order in
// which they were made, whichever way the list runs.
bool startsEarlier(const data::MeetingModel& a, const data::MeetingModel& b);
bool startsLater(const data::MeetingModel& a, const data::MeetingModel& b);

// The few that the home page shows, without personal rooms: first what runs, then what comes, then
// what is overdue.
QList<data::MeetingModel> homeUpcomingMeetings(const QList<data::MeetingModel>& meetings,
                                               kit::Instant now);

}  // namespace providers
