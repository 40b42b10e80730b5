#include "ui/pickers/calendar_month.h"

#include <algorithm>

#include "l10n/dates.h"
#include "l10n/localization.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

QDate monthOf(QDate day) { return {day.year(), day.month(), 1}; }

}  // namespace

CalendarMonth::CalendarMonth(QObject* parent) : QObject(parent) {
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          &CalendarMonth::changed);
}

void CalendarMonth::setLimits(QDate first, QDate last, QDate today) {
  first_ = first;
  last_ = std::max(first, last);
  today_ = today;
}

QDate CalendarMonth::within(QDate day) const { return std::clamp(day, first_, last_); }

void CalendarMonth::show(QDate day) {
  cursor_ = within(day);
  month_ = monthOf(cursor_);
}

void CalendarMonth::tapDay(int day) {
  const QDate date = month_.addDays(day - 1);
  if (date != within(date)) return;
  cursor_ = date;
  choose(date);
  Q_EMIT changed();
}

void CalendarMonth::moveMonth(int months) {
  month_ = monthOf(within(month_.addMonths(months)));
  cursor_ = within(month_);
  Q_EMIT changed();
}

void CalendarMonth::moveCursor(int days, int months) {
  show(cursor_.addMonths(months).addDays(days));
  Q_EMIT changed();
}

QString CalendarMonth::monthText() const { return l10n::dateText(month_, u"MMMM yyyy"_s); }

QStringList CalendarMonth::weekdays() const {
  const QDate sunday(2023, 1, 1);
  QStringList names;
  for (int day = 0; day < 7; ++day)
    names << l10n::dateText(sunday.addDays(firstDayOfWeek() + day), u"EEEEE"_s);
  return names;
}

QList<DayCell> CalendarMonth::cells() const {
  QList<DayCell> cells((month_.dayOfWeek() - firstDayOfWeek() + 7) % 7);
  for (int i = 0; i < month_.daysInMonth(); ++i) {
    const QDate day = month_.addDays(i);
    DayCell cell;
    cell.day = day.day();
    cell.text = l10n::dateText(day, u"d"_s);
    cell.name = l10n::dateText(day, u"EEEE, d MMMM yyyy"_s);
    cell.enabled = day == within(day);
    cell.today = day == today_;
    cell.cursor = day == cursor_;
    mark(cell, day);
    cells << cell;
  }
  while (cells.size() % 7 != 0) cells << DayCell();
  return cells;
}

bool CalendarMonth::canGoBack() const { return month_ > monthOf(first_); }
bool CalendarMonth::canGoForward() const { return month_ < monthOf(last_); }

}  // namespace ui
