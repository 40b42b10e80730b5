#include "l10n/localization.h"

#include <QLocale>

namespace l10n {
namespace {

// A system without a language set ("C", "POSIX") speaks English.
bool isPlainSystem(const QString& language) {
  return language == u"C" || language.startsWith(u"C.") || language == u"POSIX";
}

QStringList languagesOfSystem() {
  const QLocale system = QLocale::system();
  if (system.language() == QLocale::C) return {QStringLiteral("C")};
  return system.uiLanguages();
}

// Where a desktop's language is unknown, its programs speak English.
QString languageOn(QStringList desktopLanguages) {
  return resolveLanguage(desktopLanguages << QStringLiteral("en"));
}

}  // namespace

QString resolveLanguage(const QStringList& preferred) {
  for (const QString& language : preferred) {
    if (isPlainSystem(language)) return QStringLiteral("en");
    if (AppLocalizations::isSupported(language)) {
      return lookupAppLocalizations(language).localeName();
    }
  }
  return AppLocalizations::supportedLocales().first();
}

Localization& Localization::instance() {
  static Localization localization(languagesOfSystem());
  return localization;
}

Localization::Localization(const QStringList& systemLanguages)
    : system_(systemLanguages), texts_(lookupAppLocalizations(languageOn(systemLanguages))) {}

Qt::LayoutDirection Localization::direction() const {
  return texts_.isRightToLeft() ? Qt::RightToLeft : Qt::LeftToRight;
}

void Localization::setChosenLanguage(const QString& code) {
  chosen_ = code;
  resolve();
}

void Localization::setSystemLanguages(const QStringList& languages) {
  system_ = languages;
  resolve();
}

void Localization::resolve() {
  const auto next = lookupAppLocalizations(chosen_.isEmpty() ? languageOn(system_) : chosen_);
  if (next == texts_) return;
  texts_ = next;
  Q_EMIT changed();
}

}  // namespace l10n
