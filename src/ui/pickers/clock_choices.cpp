#include "ui/pickers/clock_choices.h"

#include <algorithm>
#include <optional>

#include "l10n/dates.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

constexpr int noon = 12 * 60;
constexpr int wholeDay = 24 * 60;
constexpr int quarter = 15;

QDateTime timeAt(int minutes) {
  return {QDate(2000, 1, 1), QTime(minutes / 60, minutes % 60), Qt::UTC};
}

// What somebody typed, in digits of any script: "9", "30" and what else stands there.
struct Typed {
  QStringList numbers;
  QString rest;
};

Typed readTyped(const QString& text) {
  Typed typed;
  bool inNumber = false;
  for (const QChar c : text) {
    if (c.isDigit()) {
      if (!inNumber) typed.numbers += QString();
      typed.numbers.last() += QString::number(c.digitValue());
    } else if (c.isLetter()) {
      typed.rest += c.toCaseFolded();
    }
    inNumber = c.isDigit();
  }
  return typed;
}

struct HourAndMinute {
  int hour, minute;
};

// "9 30" and "930" alike; "93" is on its way to "930".
std::optional<HourAndMinute> clockOf(const QStringList& numbers) {
  if (numbers.isEmpty() || numbers.size() > 2) return std::nullopt;
  QString hour = numbers[0], minute = numbers.value(1);
  if (numbers.size() == 1 && (hour.size() > 2 || hour.toInt() > 24)) {
    const qsizetype hourDigits = hour.size() > 3 ? 2 : 1;
    minute = hour.sliced(hourDigits);
    hour.truncate(hourDigits);
  }
  if (hour.size() > 2 || minute.size() > 2) return std::nullopt;
  const HourAndMinute clock{hour.toInt() % 24, minute.leftJustified(2, u'0').toInt()};
  if (hour.toInt() > 24 || clock.minute > 59) return std::nullopt;
  return clock;
}

bool namesHalf(const QString& rest, const QString& half, QChar latin) {
  return !rest.isEmpty() && (rest.startsWith(latin) || half.toCaseFolded().startsWith(rest));
}

}  // namespace

QList<int> timesMeantBy(const QString& text) {
  const auto typed = readTyped(text);
  const auto clock = clockOf(typed.numbers);
  if (!clock) return {};
  const int literal = clock->hour * 60 + clock->minute;
  const QString morning = l10n::halfOfDayText(QTime(9, 0));
  const QString evening = l10n::halfOfDayText(QTime(21, 0));
  const int early = literal % noon, late = early + noon;
  if (clock->hour <= 12) {
    if (namesHalf(typed.rest, evening, u'p')) return {late};
    if (namesHalf(typed.rest, morning, u'a')) return {early};
  }
  const bool twoHalves = !morning.isEmpty();
  if (clock->hour > 12 || clock->hour == 0 || typed.numbers[0].startsWith(u'0')) return {literal};
  if (!twoHalves) return {literal};
  constexpr int workBegins = 7 * 60;
  return early >= workBegins ? QList{early, late} : QList{late, early};
}

ClockChoices::ClockChoices(QObject* parent) : Choices(parent) { refresh(); }

QString ClockChoices::textOf(const QVariant& minutes) const {
  const int time = minutes.toInt();
  return time >= 0 && time < wholeDay ? l10n::dateText(timeAt(time), u"jm"_s) : QString();
}

QList<Choices::Choice> ClockChoices::found(const QString& query) const {
  QList<int> times = timesMeantBy(query);
  if (query.isEmpty()) {
    for (int time = 0; time < wholeDay; time += quarter) times += time;
    // The chosen time is always among them.
    const auto place = std::ranges::lower_bound(times, value().toInt());
    if (place == times.end() || *place != value().toInt()) times.insert(place, value().toInt());
  }
  QList<Choice> rows;
  for (const int time : times) rows += {textOf(time), time};
  return rows;
}

}  // namespace ui
