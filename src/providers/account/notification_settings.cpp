#include "providers/account/notification_settings.h"

#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

const struct {
  bool NotificationSettings::*flag;
  QString key;
} keptSettings[] = {{&NotificationSettings::enabled, u"notifications_enabled"_s},
                    {&NotificationSettings::soundEnabled, u"notification_sound_enabled"_s}};

}  // namespace

NotificationSettings NotificationSettingsNotifier::build() {
  const auto storage = ref().read(services::storageServiceProvider);
  NotificationSettings settings;
  for (const auto& [flag, key] : keptSettings) settings.*flag = storage->getBool(key);
  return settings;
}

void NotificationSettingsNotifier::set(bool NotificationSettings::*one, bool on) {
  const auto storage = ref().read(services::storageServiceProvider);
  auto settings = state();
  settings.*one = on;
  for (const auto& [flag, key] : keptSettings)
    if (flag == one) storage->setBool(key, on);
  setState(settings);
}

const kit::NotifierProvider<NotificationSettingsNotifier> notificationSettingsProvider{
    "notificationSettings"};

}  // namespace providers
