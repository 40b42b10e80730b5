#include "providers/joining/pre_meeting_preferences.h"

namespace providers {

const kit::Cell<PreMeetingPreferences> preMeetingPreferencesProvider{"preMeetingPreferences"};

}  // namespace providers
