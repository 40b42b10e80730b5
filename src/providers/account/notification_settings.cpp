#include "providers/account/notification_settings.h"

#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace providers {

NotificationSettings NotificationSettingsNotifier::build() {
  const auto storage = ref().read(services::storageServiceProvider);
  return {.soundEnabled = storage->getBool(u"notification_sound_enabled"_s)};
}

const kit::NotifierProvider<NotificationSettingsNotifier> notificationSettingsProvider{
    "notificationSettings"};

}  // namespace providers
