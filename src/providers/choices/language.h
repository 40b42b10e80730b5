// The language that the user chose for the screens; empty follows the system.
#pragma once

#include "kit/state/notifier.h"

namespace providers {

class LocaleSettingsNotifier : public kit::Notifier<QString> {
 public:
  void setLocale(const QString& languageCode);

 protected:
  QString build() override;
};

extern const kit::NotifierProvider<LocaleSettingsNotifier> localeProvider;

}  // namespace providers
