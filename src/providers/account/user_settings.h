// The settings that the service keeps for who is signed in, loaded when they are first needed.
//
//   ref.watch(userSettingsProvider).data()
//   co_await values.holder(userSettingsProvider)->set(&data::UserSettings::autoRecord, true);
#pragma once

#include <map>

#include "data/models/user_settings.h"
#include "kit/state/async_value.h"
#include "kit/state/notifier.h"
#include "kit/tasks.h"

namespace providers {

class UserSettingsNotifier : public kit::Notifier<kit::AsyncValue<data::UserSettings>> {
 public:
  // Shows at once and ends when the service has it. Throws what the service says against it; then
  // the setting is as it was.
  template <typename T>
  kit::Task<> set(T data::UserSettings::*setting, std::type_identity_t<T> value) {
    return change(
        [setting, value = std::move(value)](auto& settings) { settings.*setting = value; });
  }

 protected:
  Value build() override;

 private:
  using Change = std::function<void(data::UserSettings&)>;

  kit::Task<> load();
  kit::Task<> change(Change change);
  kit::Task<> fetch();
  kit::Task<> send(Change change, kit::Generation::Token session);
  void show();

  QString account_;
  kit::Generation sessions_;
  // As the service has them.
  std::optional<data::UserSettings> held_;
  // What was chosen and is not there yet, in its order.
  std::map<int, Change> underWay_;
  int changes_ = 0;
  kit::SerialQueue calls_;
};

extern const kit::NotifierProvider<UserSettingsNotifier> userSettingsProvider;

}  // namespace providers
