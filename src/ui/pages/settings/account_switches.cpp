#include "account_switches.h"

#include "providers/account/plan_limits.h"
#include "providers/account/user_settings.h"
#include "providers/choices/switches.h"

namespace ui {
namespace {

using data::UserSettings;
using providers::NotificationSettings;
using SwitchTexts = l10n::AppLocalizations;

Switch ofAccount(bool UserSettings::*flag, Message text, Message description = nullptr) {
  return keptSwitch(providers::userSettingsProvider, flag, text, description);
}

Switch onlyWith(const kit::Provider<bool>& feature, Switch one) {
  one.offered = [feature](const kit::Ref& ref) { return ref.watch(feature); };
  return one;
}

struct NotificationWords {
  Message enabled, enabledNote, sound, soundNote, reminders, remindersNote;
};
constexpr NotificationWords amongOthers{
    &SwitchTexts::settings_enableNotifications, &SwitchTexts::settings_enableNotificationsDesc,
    &SwitchTexts::profileSound,                 &SwitchTexts::settings_notificationSoundDesc,
    &SwitchTexts::settings_meetingReminders,    &SwitchTexts::profileMeetingRemindersSubtitle};
constexpr NotificationWords onOwnPage{
    &SwitchTexts::profileEnableNotifications, &SwitchTexts::profileEnableNotificationsSubtitle,
    &SwitchTexts::profileSound,               &SwitchTexts::profileSoundSubtitle,
    &SwitchTexts::profileMeetingReminders,    &SwitchTexts::profileMeetingRemindersSubtitle};

QList<Switch> notifications(const NotificationWords& words) {
  auto sound = keptSwitch(providers::notificationSettingsProvider,
                          &NotificationSettings::soundEnabled, words.sound, words.soundNote);
  sound.barred = [](const kit::Ref& ref) {
    return ref.watch(providers::notificationSettingsProvider).enabled ? std::nullopt
                                                                      : std::optional(QString());
  };
  return {keptSwitch(providers::notificationSettingsProvider, &NotificationSettings::enabled,
                     words.enabled, words.enabledNote),
          sound,
          ofAccount(&UserSettings::meetingReminders, words.reminders, words.remindersNote),
          ofAccount(&UserSettings::incomingCallRing, &SwitchTexts::ringSettingsIncomingTitle,
                    &SwitchTexts::ringSettingsIncomingSubtitle)};
}

QList<Switch> switchesOf(AccountSwitches::Group group) {
  switch (group) {
    case AccountSwitches::Scheduling:
      return {ofAccount(&UserSettings::autoCopyInvitation,
                        &SwitchTexts::settings_autoCopyInvitation)};
    case AccountSwitches::Notifications:
      return notifications(amongOthers);
    case AccountSwitches::NotificationsPage:
      return notifications(onOwnPage);
    case AccountSwitches::Recording:
      return {ofAccount(&UserSettings::autoRecord, &SwitchTexts::settings_autoRecord,
                        &SwitchTexts::settings_autoRecordDesc)};
    case AccountSwitches::Security:
      return {ofAccount(&UserSettings::defaultRequirePasscode,
                        &SwitchTexts::settings_requirePasscode),
              ofAccount(&UserSettings::defaultAuthenticatedOnly,
                        &SwitchTexts::settings_authenticatedOnly),
              onlyWith(providers::planAllowsDialInProvider,
                       ofAccount(&UserSettings::defaultDialInEnabled,
                                 &SwitchTexts::settings_dialInDefault)),
              onlyWith(providers::planAllowsDialInProvider,
                       ofAccount(&UserSettings::hideDialInNumbers,
                                 &SwitchTexts::settings_hideDialInNumbers)),
              onlyWith(providers::waitingRoomUiEnabledProvider,
                       ofAccount(&UserSettings::defaultWaitingRoom,
                                 &SwitchTexts::settings_waitingRoom))};
  }
  return {};
}

}  // namespace

AccountSwitches::AccountSwitches() : SwitchTable({}, &SwitchTexts::settings_saveFailed) {}

void AccountSwitches::start() { show(switchesOf(group_)); }

}  // namespace ui
