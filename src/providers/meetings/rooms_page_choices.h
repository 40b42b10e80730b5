// What is chosen on the page of all meetings. It outlives the page, and other screens choose before
// they lead there.
#pragma once

#include <optional>

#include <QDate>

#include "kit/state/container.h"

namespace providers {

enum class MeetingRoomsTab { upcoming, recurring, previous, personalRoom };
enum class MeetingRoleFilter { host, participant };

struct DayRange {
  QDate first;
  QDate last;
  friend bool operator==(const DayRange&, const DayRange&) = default;
};

extern const kit::Cell<MeetingRoomsTab> meetingRoomsTabProvider;
extern const kit::Cell<std::optional<MeetingRoleFilter>> meetingRoomsRoleProvider;
extern const kit::Cell<std::optional<DayRange>> meetingRoomsRangeProvider;
// The row key of a meeting.
extern const kit::Cell<std::optional<QString>> meetingRoomsSelectedProvider;
// Of the past meetings, those with a chat, and those with a recording.
extern const kit::Cell<bool> meetingRoomsTranscriptProvider;
extern const kit::Cell<bool> meetingRoomsRecordingProvider;

// The narrow window's lists are narrowed each by itself.
struct NarrowFilter {
  std::optional<MeetingRoleFilter> role;
  std::optional<DayRange> range;
  friend bool operator==(const NarrowFilter&, const NarrowFilter&) = default;
};
extern const kit::Family<kit::Cell<NarrowFilter>, MeetingRoomsTab> mobileMeetingsFilterProvider;

}  // namespace providers
