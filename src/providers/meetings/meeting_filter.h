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

// Whether one that began before all of these could be among them. The latest stands first.
bool mayReachBefore(const QList<data::MeetingModel>& past, const MeetingFilter& filter);

// The one shown above the others: the next to begin, or the last one held.
std::optional<data::MeetingModel> highlightedMeeting(const QList<data::MeetingModel>& shown,
                                                     MeetingRoomsTab tab, kit::Instant now);

// Today, the day after it (for past meetings the one before), or any other. What runs is today's,
// also when it began before midnight; a series that runs may be shown with its next time already.
enum class DayGroup { today, next, others };

// From the beginning of one day of this device to the end of another, asked of the device once for
// any number of meetings.
class Days {
 public:
  explicit Days(const DayRange& range);
  bool have(const data::MeetingModel& meeting) const;

 private:
  kit::Instant begin_, end_;
};

class DayGroups {
 public:
  DayGroups(MeetingRoomsTab tab, kit::Instant now);
  DayGroup of(const data::MeetingModel& meeting) const;

 private:
  bool isPast_;
  kit::Instant now_;
  Days today_, next_;
};

// It is over and nobody can open it again.
bool isRetired(const data::MeetingModel& meeting, kit::Instant now);

}  // namespace providers
