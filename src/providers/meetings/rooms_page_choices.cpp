#include "providers/meetings/rooms_page_choices.h"

namespace providers {

using kit::Keep;

const kit::Cell<MeetingRoomsTab> meetingRoomsTabProvider{"meetingRoomsTab",
                                                         MeetingRoomsTab::upcoming};
const kit::Cell<std::optional<MeetingRoleFilter>> meetingRoomsRoleProvider{"meetingRoomsRole",
                                                                           std::nullopt};
const kit::Cell<std::optional<DayRange>> meetingRoomsRangeProvider{"meetingRoomsRange",
                                                                   std::nullopt};
const kit::Cell<std::optional<QString>> meetingRoomsSelectedProvider{"meetingRoomsSelected",
                                                                     std::nullopt};
const kit::Cell<bool> meetingRoomsTranscriptProvider{"meetingRoomsTranscript", false};
const kit::Cell<bool> meetingRoomsRecordingProvider{"meetingRoomsRecording", false};

const kit::Family<kit::Cell<NarrowFilter>, MeetingRoomsTab> mobileMeetingsFilterProvider{
    "mobileMeetingsFilter", NarrowFilter{}};

}  // namespace providers
