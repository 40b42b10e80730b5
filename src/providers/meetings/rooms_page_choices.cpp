#include "providers/meetings/rooms_page_choices.h"

namespace providers {

using kit::Keep;

const kit::Cell<MeetingRoomsTab> meetingRoomsTabProvider{"meetingRoomsTab",
                                                         MeetingRoomsTab::upcoming, Keep::session};
const kit::Cell<std::optional<MeetingRoleFilter>> meetingRoomsRoleProvider{
    "meetingRoomsRole", std::nullopt, Keep::session};
const kit::Cell<std::optional<DayRange>> meetingRoomsRangeProvider{"meetingRoomsRange",
                                                                   std::nullopt, Keep::session};
const kit::Cell<std::optional<QString>> meetingRoomsSelectedProvider{"meetingRoomsSelected",
                                                                     std::nullopt, Keep::session};
const kit::Cell<bool> meetingRoomsTranscriptProvider{"meetingRoomsTranscript", false,
                                                     Keep::session};
const kit::Cell<bool> meetingRoomsRecordingProvider{"meetingRoomsRecording", false, Keep::session};

const kit::Family<kit::Cell<NarrowFilter>, MeetingRoomsTab> mobileMeetingsFilterProvider{
    "mobileMeetingsFilter", NarrowFilter{}, Keep::session};

}  // namespace providers
