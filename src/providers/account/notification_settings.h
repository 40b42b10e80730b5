// What this user wants to be told about, and how loudly.
#pragma once

#include "kit/state/notifier.h"

namespace providers {

struct NotificationSettings {
  bool enabled = true;  // off, nothing notifies, whatever the others say
  bool soundEnabled = true;

  bool sounds() const { return enabled && soundEnabled; }
  friend bool operator==(const NotificationSettings&, const NotificationSettings&) = default;
};

class NotificationSettingsNotifier : public kit::Notifier<NotificationSettings> {
 public:
  void set(bool NotificationSettings::*one, bool on);

 protected:
  NotificationSettings build() override;
};

extern const kit::NotifierProvider<NotificationSettingsNotifier> notificationSettingsProvider;

}  // namespace providers
