#include "providers/choices/language.h"

#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

const QString localeKey = u"locale_code"_s;

}  // namespace

QString LocaleSettingsNotifier::build() {
  return ref().read(services::storageServiceProvider)->getString(localeKey).value_or(QString());
}

void LocaleSettingsNotifier::setLocale(const QString& languageCode) {
  setState(languageCode);
  ref().read(services::storageServiceProvider)->setString(localeKey, languageCode);
}

const kit::NotifierProvider<LocaleSettingsNotifier> localeProvider{"locale", kit::Keep::always};

}  // namespace providers
