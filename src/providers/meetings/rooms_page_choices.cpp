#include "providers/meetings/rooms_page_choices.h"

namespace providers {

const kit::Cell<MeetingRoomsTab> meetingRoomsTabProvider{"meetingRoomsTab",
                                                         MeetingRoomsTab::upcoming};
const kit::Cell<std::optional<MeetingRoleFilter>> meetingRoomsRoleProvider{"meetingRoomsRole"};
const kit::Cell<std::optional<DayRange>> meetingRoomsRangeProvider{"meetingRoomsRange"};
const kit::Cell<std::optional<QString>> meetingRoomsSelectedProvider{"meetingRoomsSelected"};
const kit::Cell<bool> meetingRoomsTranscriptProvider{"meetingRoomsTranscript", false};
const kit::Cell<bool> meetingRoomsRecordingProvider{"meetingRoomsRecording", false};

const kit::Family<kit::Cell<NarrowFilter>, MeetingRoomsTab> mobileMeetingsFilterProvider{
    "mobileMeetingsFilter", NarrowFilter{}};

}  // namespace providers
