#include "l10n/dates.h"

#include <algorithm>
#include <memory>

#include <unicode/calendar.h>
#include <unicode/dtptngen.h>
#include <unicode/smpdtfmt.h>
#include <QHash>

#include "l10n/localization.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace l10n {
namespace {

icu::UnicodeString toIcu(const QString& text) {
  return {reinterpret_cast<const char16_t*>(text.utf16()), static_cast<int32_t>(text.size())};
}

bool isWrittenOut(const QString& form) {
  return !std::ranges::all_of(form, [](QChar c) { return c.isLetter(); });
}

// How a language writes the fields of a form that is written out for English. The hours are 12 or
// 24 as the language has them.
icu::UnicodeString patternLike(const QString& form, icu::DateTimePatternGenerator& patterns,
                               UErrorCode& status) {
  auto fields = icu::DateTimePatternGenerator::staticGetSkeleton(toIcu(form), status);
  fields.findAndReplace(u"a", u"").findAndReplace(u"h", u"j").findAndReplace(u"dd", u"d");
  auto pattern = patterns.getBestPattern(fields, status);
  // An "h:mm" without its half of the day asks for the bare clock.
  return form.contains(u'a') ? pattern : pattern.findAndReplace(u"a", u"").trim();
}

// Writes times of one form. Making one is slow, and lists ask for the same few all the time.
std::shared_ptr<icu::SimpleDateFormat> makeWriter(const QString& language, const QString& form) {
  UErrorCode status = U_ZERO_ERROR;
  // Counts beside the dates have these digits in every language.
  const icu::Locale locale((language.toLatin1() + "@numbers=latn").constData());
  const std::unique_ptr<icu::DateTimePatternGenerator> patterns(
      icu::DateTimePatternGenerator::createInstance(locale, status));
  if (U_FAILURE(status)) return nullptr;
  const auto pattern = !isWrittenOut(form) ? patterns->getBestPattern(toIcu(form), status)
                       : language == u"en" ? toIcu(form)
                                           : patternLike(form, *patterns, status);
  auto writer = std::make_shared<icu::SimpleDateFormat>(pattern, locale, status);
  if (U_FAILURE(status)) return nullptr;
  writer->setTimeZone(*icu::TimeZone::getGMT());
  return writer;
}

struct Writers {
  QString language;
  QHash<QString, std::shared_ptr<icu::SimpleDateFormat>> byForm;
};

icu::SimpleDateFormat* writerOf(const QString& form) {
  static Writers writers;
  const QString language = Localization::instance().language();
  if (writers.language != language) writers = {language, {}};
  auto found = writers.byForm.constFind(form);
  if (found == writers.byForm.cend())
    found = writers.byForm.insert(form, makeWriter(language, form));
  return found->get();
}

struct Length {
  qint64 hours, minutes;
};

Length lengthOf(std::chrono::minutes duration) {
  const auto all = std::max(0min, duration).count();
  return {all / 60, all % 60};
}

QString hoursAndMinutes(Length length) {
  return QString::number(length.hours) + u"h "_s + QString::number(length.minutes) + u'm';
}

}  // namespace

QString dateText(const QDateTime& time, const QString& form) {
  if (!time.isValid()) return {};
  auto* writer = writerOf(form);
  if (!writer) return time.toString(Qt::ISODate);
  // The clock's reading is all that is written, so both sides agree on it whatever the zone.
  const QDateTime reading(time.date(), time.time(), Qt::UTC);
  icu::UnicodeString text;
  writer->format(static_cast<UDate>(reading.toMSecsSinceEpoch()), text);
  // Newer language data has rare blanks in front of "PM", which files and searches do not expect.
  return QString(reinterpret_cast<const QChar*>(text.getBuffer()), text.length())
      .replace(QChar(0x202F), u' ');
}

QString dateText(QDate day, const QString& form) {
  return dateText(QDateTime(day, QTime(12, 0), Qt::UTC), form);
}

QString dateText(kit::Instant time, const QString& form) {
  return dateText(time.toLocal().toDateTime(), form);
}

QString dayAndTimeText(kit::Instant time, const QString& dayForm) {
  return dateText(time, dayForm) + u' ' + dateText(time, u"jm"_s);
}

QString listed(const QStringList& parts) {
  return parts.join(texts().isRightToLeft() ? u"، "_s : u", "_s);
}

QString halfOfDayText(QTime time) {
  const QDateTime someDay(QDate(2000, 1, 1), time, Qt::UTC);
  return dateText(someDay, u"jm"_s).remove(dateText(someDay, u"h:mm"_s)).trimmed();
}

Qt::DayOfWeek firstDayOfWeek() {
  UErrorCode status = U_ZERO_ERROR;
  const icu::Locale locale(Localization::instance().language().toLatin1().constData());
  const std::unique_ptr<icu::Calendar> calendar(icu::Calendar::createInstance(locale, status));
  const auto first = calendar ? calendar->getFirstDayOfWeek(status) : UCAL_SUNDAY;
  return first == UCAL_SUNDAY ? Qt::Sunday : Qt::DayOfWeek(first - 1);
}

QString durationInWords(std::chrono::minutes duration) {
  const auto length = lengthOf(duration);
  if (length.hours == 0) return texts().meeting_durationMinutesFmt(length.minutes);
  return length.minutes == 0 ? texts().meeting_durationHoursFmt(length.hours)
                             : hoursAndMinutes(length);
}

QString durationInShort(std::chrono::minutes duration) {
  const auto length = lengthOf(duration);
  if (length.hours == 0) return texts().home_minutesShort(length.minutes);
  return length.minutes == 0 ? QString::number(length.hours) + u'h' : hoursAndMinutes(length);
}

}  // namespace l10n
