// Switches that this device keeps, in groups. A new one is a member of its group and a line in the
// group's table, which names the member; the screens show it with keptSwitch() (ui/forms).
#pragma once

#include "data/record.h"
#include "kit/state/notifier.h"

namespace providers {

// How a group is stored: as one text, or each switch under a key of its own.
template <typename Group>
struct Stored;

struct DisplayPrefs {
  bool showChatPreviews = true;
  bool showReactions = true;  // off, they cannot be sent either
  bool reactionsAboveToolbar = true;
  bool animateEmojis = true;
  bool handRaiseChime = true;
  friend bool operator==(const DisplayPrefs&, const DisplayPrefs&) = default;
};
template <>
struct Stored<DisplayPrefs> {
  static constexpr auto key = "display_prefs";
  static constexpr data::Field<DisplayPrefs> fields[] = {
      data::lenient<&DisplayPrefs::showChatPreviews>, data::lenient<&DisplayPrefs::showReactions>,
      data::lenient<&DisplayPrefs::reactionsAboveToolbar>,
      data::lenient<&DisplayPrefs::animateEmojis>, data::lenient<&DisplayPrefs::handRaiseChime>};
};

struct ScreenSharePrefs {
  bool enterFullscreenOnView = false;
  bool scaleToFit = true;
  bool sideBySide = false;
  bool preferWindowShare = false;
  friend bool operator==(const ScreenSharePrefs&, const ScreenSharePrefs&) = default;
};
template <>
struct Stored<ScreenSharePrefs> {
  static constexpr auto key = "screen_share_prefs";
  static constexpr data::Field<ScreenSharePrefs> fields[] = {
      data::lenient<&ScreenSharePrefs::enterFullscreenOnView>,
      data::lenient<&ScreenSharePrefs::scaleToFit>, data::lenient<&ScreenSharePrefs::sideBySide>,
      data::lenient<&ScreenSharePrefs::preferWindowShare>};
};

struct NotificationSettings {
  bool enabled = true;  // off, nothing notifies, whatever the others say
  bool soundEnabled = true;

  bool sounds() const { return enabled && soundEnabled; }
  friend bool operator==(const NotificationSettings&, const NotificationSettings&) = default;
};
template <>
struct Stored<NotificationSettings> {
  static constexpr std::pair<const char*, bool NotificationSettings::*> flags[] = {
      {"notifications_enabled", &NotificationSettings::enabled},
      {"notification_sound_enabled", &NotificationSettings::soundEnabled}};
};

template <typename Group>
class SwitchesNotifier : public kit::Notifier<Group> {
 public:
  using Switch = bool Group::*;

  void set(Switch one, bool on);

 protected:
  Group build() override;
};

extern const kit::NotifierProvider<SwitchesNotifier<DisplayPrefs>> displayPrefsProvider;
extern const kit::NotifierProvider<SwitchesNotifier<ScreenSharePrefs>> screenSharePrefsProvider;
extern const kit::NotifierProvider<SwitchesNotifier<NotificationSettings>>
    notificationSettingsProvider;

}  // namespace providers
