#include "providers/choices/language.h"

#include "l10n/app_localizations.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

const QString localeKey = u"locale_code"_s;

}  // namespace

// A version with more languages may have stored one that this version does not speak.
QString LocaleSettingsNotifier::build() {
  const auto storage = ref().read(services::storageServiceProvider);
  const QString chosen = storage->getString(localeKey).value_or(QString());
  return l10n::AppLocalizations::isSupported(chosen) ? chosen : QString();
}

void LocaleSettingsNotifier::setLocale(const QString& languageCode) {
  setState(languageCode);
  ref().read(services::storageServiceProvider)->setString(localeKey, languageCode);
}

const kit::NotifierProvider<LocaleSettingsNotifier> localeProvider{"locale", kit::Keep::always};

}  // namespace providers
