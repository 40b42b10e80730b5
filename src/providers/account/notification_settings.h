// What this user wants to be told about, and how loudly.
#pragma once

#include "kit/state/notifier.h"

namespace providers {

struct NotificationSettings {
  bool soundEnabled = true;
  friend bool operator==(const NotificationSettings&, const NotificationSettings&) = default;
};

class NotificationSettingsNotifier : public kit::Notifier<NotificationSettings> {
 protected:
  NotificationSettings build() override;
};

extern const kit::NotifierProvider<NotificationSettingsNotifier> notificationSettingsProvider;

}  // namespace providers
