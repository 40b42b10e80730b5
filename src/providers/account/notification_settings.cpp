#include "providers/account/notification_settings.h"

#include "kit/tasks.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace providers {

NotificationSettings NotificationSettingsNotifier::build() {
  kit::spawn(load(), u"[notifications] reading the settings"_s);
  return {};
}

kit::Task<> NotificationSettingsNotifier::load() {
  const auto kept = self();
  const auto storage = ref().read(services::storageServiceProvider);
  // The first value must be published before it can be replaced.
  co_await kit::nextTurn();
  const bool sound = co_await storage->getBool(u"notification_sound_enabled"_s);
  if (alive()) setState({.soundEnabled = sound});
}

const kit::NotifierProvider<NotificationSettingsNotifier> notificationSettingsProvider{
    "notificationSettings"};

}  // namespace providers
