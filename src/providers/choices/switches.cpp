#include "providers/choices/switches.h"

#include "storage/storage_service.h"

namespace providers {
namespace {

template <typename Group>
constexpr bool isOneText = requires {
  Stored<Group>::fields;
};

}  // namespace

template <typename Group>
Group SwitchesNotifier<Group>::build() {
  const auto storage = this->ref().read(services::storageServiceProvider);
  Group group;
  if constexpr (isOneText<Group>) {
    const auto text = storage->getString(Stored<Group>::key).value_or(QString());
    const auto stored = kit::parseJson(text);
    if (stored && stored->is_object()) data::readInto(group, *stored, Stored<Group>::fields);
  } else {
    for (const auto& [key, flag] : Stored<Group>::flags) group.*flag = storage->getBool(key);
  }
  return group;
}

template <typename Group>
void SwitchesNotifier<Group>::set(Switch one, bool on) {
  Group next = this->state();
  next.*one = on;
  this->setState(next);
  const auto storage = this->ref().read(services::storageServiceProvider);
  if constexpr (isOneText<Group>) {
    const auto record = data::writeRecord(next, Stored<Group>::fields);
    storage->setString(Stored<Group>::key, kit::toJsonText(record));
  } else {
    for (const auto& [key, flag] : Stored<Group>::flags)
      if (flag == one) storage->setBool(key, on);
  }
}

template class SwitchesNotifier<DisplayPrefs>;
template class SwitchesNotifier<ScreenSharePrefs>;
template class SwitchesNotifier<NotificationSettings>;

const kit::NotifierProvider<SwitchesNotifier<DisplayPrefs>> displayPrefsProvider{"displayPrefs"};
const kit::NotifierProvider<SwitchesNotifier<ScreenSharePrefs>> screenSharePrefsProvider{
    "screenSharePrefs"};
const kit::NotifierProvider<SwitchesNotifier<NotificationSettings>> notificationSettingsProvider{
    "notificationSettings"};

}  // namespace providers
