#include "providers/app/locale_provider.h"

#include "kit/tasks.h"
#include "storage/storage_service.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

const QString localeKey = u"locale_code"_s;

}  // namespace

QString LocaleSettingsNotifier::build() {
  kit::spawn(load(), u"[locale] loading the language"_s);
  return {};
}

kit::Task<> LocaleSettingsNotifier::load() {
  const auto kept = self();
  const auto storage = ref().read(services::storageServiceProvider);
  // The first value must be published before it can be replaced.
  co_await kit::nextTurn();
  const auto stored = co_await storage->getString(localeKey);
  if (alive() && !chosen_ && stored && !stored->isEmpty()) setState(*stored);
}

kit::Task<> LocaleSettingsNotifier::setLocale(QString languageCode) {
  const auto kept = self();
  chosen_ = true;
  setState(languageCode);
  co_await ref().read(services::storageServiceProvider)->setString(localeKey, languageCode);
}

const kit::NotifierProvider<LocaleSettingsNotifier> localeProvider{"locale"};

}  // namespace providers
