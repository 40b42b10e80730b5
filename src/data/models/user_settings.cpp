#include "data/models/user_settings.h"

#include "data/record.h"

namespace data {
namespace {

using Settings = UserSettings;
constexpr Field<Settings> settingsFields[] = {
    field<&Settings::timeZone>,
    field<&Settings::defaultMeetingDurationMinutes>,
    lenient<&Settings::autoCopyInvitation>,
    lenient<&Settings::meetingReminders>,
    lenient<&Settings::incomingCallRing>,
    lenient<&Settings::defaultRequirePasscode>,
    lenient<&Settings::defaultWaitingRoom>,
    field<&Settings::waitingRoomScope>,
    lenient<&Settings::defaultAuthenticatedOnly>,
    lenient<&Settings::defaultDialInEnabled>,
    lenient<&Settings::hideDialInNumbers>,
    field<&Settings::autoLockMinutes>,
    lenient<&Settings::autoRecord>,
    field<&Settings::recordingLocation>,
    lenient<&Settings::autoTranscript>,
    field<&Settings::retentionDays>,
};

}  // namespace

UserSettings UserSettings::fromJson(const kit::Json& json) {
  return readRecord(json, settingsFields);
}

}  // namespace data
