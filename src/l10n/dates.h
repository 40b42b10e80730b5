// Dates, times and lengths of time as the chosen language writes them. For the main thread.
//
// A form names the fields to show; order, words and the 12 or 24 hours are the language's, the
// digits are those that counts have:
//   "yMMMEd" Fri, Jan 9, 2026     "yMMMd" Jan 9, 2026     "yMMMMd" January 9, 2026
//   "MMMEd"  Fri, Jan 9           "MMMd"  Jan 9           "yMMMM"  January 2026
//   "jm"     8:05 PM              "EEEE"  Friday          "EEEEE"  F
// One with blanks or signs in it, like "d MMM y, hh:mm a", is how English shall write them: 9 Jan
// 2026, 08:05 PM. The other languages write the same fields their own way.
#pragma once

#include <chrono>

#include "kit/instant.h"

namespace l10n {

QString dateText(const QDateTime& time, const QString& form);
QString dateText(QDate day, const QString& form);
// In the zone of this device.
QString dateText(kit::Instant time, const QString& form);
// The day in the given form and the time of day: "Jan 9, 2026 8:05 PM".
QString dayAndTimeText(kit::Instant time, const QString& dayForm);
// One behind the other, with the comma of the language: "Today, 8:05 PM".
QString listed(const QStringList& parts);
// "PM" alone, for clocks that set it apart; nothing where the day has 24 hours.
QString halfOfDayText(QTime time);

// The day with which a week begins.
Qt::DayOfWeek firstDayOfWeek();

// "2 hours", "45 minutes", "1h 30m".
QString durationInWords(std::chrono::minutes duration);
// "2h", "45 min", "1h 30m".
QString durationInShort(std::chrono::minutes duration);

}  // namespace l10n
