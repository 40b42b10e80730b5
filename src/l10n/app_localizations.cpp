#include "l10n/app_localizations.h"

#include <algorithm>

#include "l10n/tables.h"

namespace l10n {
namespace {

enum Form { Zero, One, Two, Few, Many, Other };

QString languageOf(const QString& locale) {
  const auto end = std::find_if(locale.begin(), locale.end(),
                                [](QChar c) { return c == u'_' || c == u'-' || c == u'.'; });
  return locale.left(end - locale.begin()).toLower();
}

const LanguageTable* tableOf(const QString& locale) {
  const QString language = languageOf(locale);
  const auto found = std::find_if(std::begin(languageTables), std::end(languageTables),
                                  [&](const auto& t) { return language == QLatin1String(t.code); });
  return found == std::end(languageTables) ? nullptr : found;
}

// The forms to try for a count, the best first. Only Arabic has more than "one" and "other" here:
// Russian texts are worded so that one form suits every number above one.
std::initializer_list<Form> formsFor(const QString& language, int count) {
  static constexpr auto other = {Other};
  static constexpr auto zero = {Zero, Other};
  static constexpr auto one = {One};
  static constexpr auto two = {Two, Few, Other};
  static constexpr auto few = {Few, Other};
  static constexpr auto many = {Many, Other};
  if (count == 0) return zero;
  if (count == 1) return one;
  if (count == 2) return two;
  if (language != u"ar") return other;
  const int lastTwo = std::abs(count % 100);
  if (lastTwo >= 3 && lastTwo <= 10) return few;
  return lastTwo >= 11 ? many : other;
}

}  // namespace

const QStringList& AppLocalizations::supportedLocales() {
  static const QStringList codes = [] {
    QStringList list;
    for (const auto& table : languageTables) list << QLatin1String(table.code);
    return list;
  }();
  return codes;
}

bool AppLocalizations::isSupported(const QString& locale) { return tableOf(locale) != nullptr; }

QString AppLocalizations::localeName() const { return QLatin1String(table_->code); }

bool AppLocalizations::isRightToLeft() const { return localeName() == u"ar"; }

QString AppLocalizations::text(int slot) const {
  const quint32 start = table_->offsets[slot];
  const qsizetype length = table_->offsets[slot + 1] - start - 1;
  return QString::fromRawData(reinterpret_cast<const QChar*>(table_->texts + start), length);
}

// A right-to-left sentence would turn the groups of a telephone number around, and a foreign name
// takes the numbers behind it along, or at the start the whole sentence.
QString AppLocalizations::inserted(const QString& value) const {
  constexpr QChar firstStrongIsolate = u'\u2068';
  constexpr QChar popIsolate = u'\u2069';
  const auto turns = [](QChar c) {
    return c.direction() == QChar::DirR || c.direction() == QChar::DirAL;
  };
  const auto isDigit = [](QChar c) { return c.isDigit(); };
  const bool fits = isRightToLeft() ? value.isRightToLeft() || std::ranges::all_of(value, isDigit)
                                    : std::ranges::none_of(value, turns);
  if (fits) return value;
  return firstStrongIsolate + value + popIsolate;
}

// One pass, so that a name which contains "{1}" stays as it is.
QString AppLocalizations::filled(int slot, std::initializer_list<Argument> arguments) const {
  const QString pattern = text(slot);
  QString result;
  result.reserve(pattern.size() + 32);
  for (qsizetype i = 0; i < pattern.size(); ++i) {
    const bool hole = pattern[i] == u'{' && i + 2 < pattern.size() && pattern[i + 2] == u'}';
    const int index = hole ? pattern[i + 1].unicode() - u'1' : -1;
    if (index < 0 || index >= int(arguments.size())) {
      result += pattern[i];
      continue;
    }
    // What stands alone has no sentence around it.
    const auto& value = (arguments.begin() + index)->text;
    result += pattern.size() == 3 ? value : inserted(value);
    i += 2;
  }
  return result;
}

QString AppLocalizations::plural(int slot, int count) const {
  for (const Form form : formsFor(localeName(), count)) {
    if (!text(slot + form).isEmpty()) return filled(slot + form, {count});
  }
  return filled(slot + Other, {count});
}

AppLocalizations lookupAppLocalizations(const QString& locale) {
  if (const auto* table = tableOf(locale)) return AppLocalizations(table);
  QString name = locale;
  name.replace(u'-', u'_');
  throw UnsupportedLocale(
      "AppLocalizations.delegate failed to load unsupported locale \"" + name.toStdString() +
      "\". This is a fault of the generated catalogue: please report it with a small sample "
      "application and the generator's configuration.");
}

}  // namespace l10n
