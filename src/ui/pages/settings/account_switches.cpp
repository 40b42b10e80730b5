#include "account_switches.h"

#include "providers/account/notification_settings.h"
#include "providers/account/plan_limits.h"
#include "providers/account/user_settings.h"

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

QList<Switch> notifications() {
  auto sound = keptSwitch(providers::notificationSettingsProvider,
                          &NotificationSettings::soundEnabled, &SwitchTexts::profileSound,
                          &SwitchTexts::settings_notificationSoundDesc);
  sound.barred = [](const kit::Ref& ref) {
    return ref.watch(providers::notificationSettingsProvider).enabled ? std::nullopt
                                                                      : std::optional(QString());
  };
  return {keptSwitch(providers::notificationSettingsProvider, &NotificationSettings::enabled,
                     &SwitchTexts::settings_enableNotifications,
                     &SwitchTexts::settings_enableNotificationsDesc),
          sound,
          ofAccount(&UserSettings::meetingReminders, &SwitchTexts::settings_meetingReminders,
                    &SwitchTexts::settings_meetingRemindersDesc),
          ofAccount(&UserSettings::incomingCallRing, &SwitchTexts::ringSettingsIncomingTitle,
                    &SwitchTexts::ringSettingsIncomingSubtitle)};
}

QList<Switch> switchesOf(AccountSwitches::Group group) {
  switch (group) {
    case AccountSwitches::Scheduling:
      return {ofAccount(&UserSettings::autoCopyInvitation,
                        &SwitchTexts::settings_autoCopyInvitation)};
    case AccountSwitches::Notifications:
      return notifications();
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
