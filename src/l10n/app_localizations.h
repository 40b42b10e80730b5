// The message catalogue in one language: a member function for each text that people see.
// Fixed texts take nothing, templates take their parameters in the order of parameters.json.
#pragma once

#include <QString>
#include <QStringList>
#include <stdexcept>

namespace l10n {

struct LanguageTable;

class AppLocalizations {
 public:
  // The languages' codes; the first one is taken when the system has none of them.
  static const QStringList& supportedLocales();
  // Only the language of `locale` counts: "fr_CA" is French.
  static bool isSupported(const QString& locale);

  QString localeName() const;
  bool isRightToLeft() const;
  bool operator==(const AppLocalizations&) const = default;

#include "l10n/app_localizations_members.inc"

 private:
  friend AppLocalizations lookupAppLocalizations(const QString& locale);
  explicit AppLocalizations(const LanguageTable* table) : table_(table) {}

  // A parameter of a template; counts are written with ASCII digits in every language.
  struct Argument {
    Argument(const QString& value) : text(value) {}
    Argument(int value) : text(QString::number(value)) {}
    QString text;
  };

  QString text(int slot) const;
  QString inserted(const QString& value) const;
  QString filled(int slot, std::initializer_list<Argument> arguments) const;
  QString plural(int slot, int count) const;

  const LanguageTable* table_;
};

struct UnsupportedLocale : std::logic_error {
  using std::logic_error::logic_error;
};

// Throws UnsupportedLocale for a language the catalogue does not have.
AppLocalizations lookupAppLocalizations(const QString& locale);

}  // namespace l10n
