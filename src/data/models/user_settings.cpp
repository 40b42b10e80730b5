#include "data/models/user_settings.h"

#include "data/record.h"

namespace data {
namespace {

using S = UserSettings;
constexpr Field<S> settingsFields[] = {
    field<&S::timeZone>,
    field<&S::defaultMeetingDurationMinutes>,
    lenient<&S::autoCopyInvitation>,
    lenient<&S::meetingReminders>,
    lenient<&S::incomingCallRing>,
    lenient<&S::defaultRequirePasscode>,
    lenient<&S::defaultWaitingRoom>,
    field<&S::waitingRoomScope>,
    lenient<&S::defaultAuthenticatedOnly>,
    lenient<&S::defaultDialInEnabled>,
    lenient<&S::hideDialInNumbers>,
    field<&S::autoLockMinutes>,
    lenient<&S::autoRecord>,
    field<&S::recordingLocation>,
    lenient<&S::autoTranscript>,
    field<&S::retentionDays>,
};

}  // namespace

UserSettings UserSettings::fromJson(const kit::Json& json) {
  return readRecord(json, settingsFields);
}

}  // namespace data
