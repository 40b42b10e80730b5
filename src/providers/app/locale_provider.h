// The language that the user chose for the screens; empty follows the system.
#pragma once

#include "kit/state/notifier.h"
#include "kit/tasks.h"

namespace providers {

class LocaleSettingsNotifier : public kit::Notifier<QString> {
 public:
  // In force at once; ends when it is stored.
  kit::Task<> setLocale(QString languageCode);

 protected:
  QString build() override;

 private:
  kit::Task<> load();
  bool chosen_ = false;
};

extern const kit::NotifierProvider<LocaleSettingsNotifier> localeProvider;

}  // namespace providers
