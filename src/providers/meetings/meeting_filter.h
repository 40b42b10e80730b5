// Which meetings the lists of all meetings show, and under which day.
#pragma once

#include "data/models/meeting.h"
#include "providers/meetings/rooms_page_choices.h"

namespace providers {

struct MeetingFilter {
  MeetingRoomsTab tab = MeetingRoomsTab::upcoming;
  std::optional<MeetingRoleFilter> role;
  std::optional<DayRange> range;
  // Of past meetings.
  bool withRecording = false;
  bool withTranscript = false;
  friend bool operator==(const MeetingFilter&, const MeetingFilter&) = default;
};

// In the order of the list. `userId` is none while nobody is signed in; then the role counts for
// nothing.
QList<data::MeetingModel> filteredMeetings(const QList<data::MeetingModel>& all,
                                           const MeetingFilter& filter,
                                           const std::optional<QString>& userId, kit::Instant now);

// The one shown above the others: the next to begin, or the last one held.
std::optional<data::MeetingModel> highlightedMeeting(const QList<data::MeetingModel>& shown,
                                                     MeetingRoomsTab tab, kit::Instant now);

// Today, the day after it (for past meetings the one before), or any other.
enum class DayGroup { today, next, others };
DayGroup dayGroupOf(const data::MeetingModel& meeting, MeetingRoomsTab tab, kit::Instant now);

// It is over and nobody can open it again.
bool isRetired(const data::MeetingModel& meeting, kit::Instant now);

}  // namespace providers
