#include "data/models/user_settings.h"

#include "data/record.h"

namespace data {
namespace {

using Settings = UserSettings;
constexpr Field<Settings> settingsFields[] = {
    field<&Settings::timeZone>.orNull(),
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
    field<&Settings::autoLockMinutes>.orNull(),
    lenient<&Settings::autoRecord>,
    field<&Settings::recordingLocation>,
    lenient<&Settings::autoTranscript>,
    field<&Settings::retentionDays>.orNull(),
};

}  // namespace

UserSettings UserSettings::fromJson(const kit::Json& json) {
  return readRecord(json, settingsFields);
}

UserSettings UserSettings::updatedBy(const kit::Json& answer) const {
  kit::Json all = writeRecord(*this, settingsFields);
  for (auto& [key, value] : all.items())
    if (const auto* told = kit::member(answer, key)) value = *told;
  return fromJson(all);
}

kit::Json UserSettings::changesTo(const UserSettings& next) const {
  const kit::Json before = writeRecord(*this, settingsFields);
  const kit::Json after = writeRecord(next, settingsFields);
  kit::Json changes = kit::Json::object();
  for (const auto& [key, value] : after.items())
    if (before.at(key) != value) changes[key] = value;
  return changes;
}

}  // namespace data
