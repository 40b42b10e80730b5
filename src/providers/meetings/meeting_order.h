// The one order in which meetings are listed.
#pragma once

#include <QList>

#include "data/models/meeting.h"

namespace providers {

// When it begins or began: a standing room counts by its next occurrence.
kit::Instant effectiveStart(const data::MeetingModel& meeting);

// Whether the first stands before the second. Meetings that begin together stand in the order in
// which they were made, whichever way the list runs.
bool startsEarlier(const data::MeetingModel& a, const data::MeetingModel& b);
bool startsLater(const data::MeetingModel& a, const data::MeetingModel& b);

// What is still to come, personal rooms left out: by scheduled start.
QList<data::MeetingModel> upcomingMeetings(const QList<data::MeetingModel>& meetings,
                                           kit::Instant now);
// Of these the recurring ones, the next of each series.
QList<data::MeetingModel> recurringMeetings(const QList<data::MeetingModel>& meetings,
                                            kit::Instant now);
// The few of the home page: first what runs, then what comes, then what is overdue.
QList<data::MeetingModel> homeUpcomingMeetings(const QList<data::MeetingModel>& meetings,
                                               kit::Instant now);

}  // namespace providers
