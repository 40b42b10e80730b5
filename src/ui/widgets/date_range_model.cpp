#include "ui/widgets/date_range_model.h"

#include <algorithm>

#include "l10n/dates.h"
#include "l10n/localization.h"

namespace ui {
namespace {

QDate monthOf(QDate day) { return {day.year(), day.month(), 1}; }

QString written(QDate day, const QString& form) {
  return day.isValid() ? l10n::dateText(day, form) : QStringLiteral("—");
}

}  // namespace

DateRangeModel::DateRangeModel(QObject* parent) : QObject(parent) {
  begin({}, {}, {});
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          &DateRangeModel::changed);
}

void DateRangeModel::begin(const DateRange& initial, QDate firstDate, QDate lastDate) {
  begin(initial, firstDate, lastDate, QDate::currentDate());
}

void DateRangeModel::begin(const DateRange& initial, QDate firstDate, QDate lastDate, QDate today) {
  today_ = today;
  start_ = initial.start;
  end_ = initial.end;
  first_ = firstDate.isValid() ? firstDate : QDate(today.year() - 5, 1, 1);
  last_ = lastDate.isValid() ? lastDate : QDate(today.year() + 5, 12, 31);
  cursor_ = start_.isValid() ? start_ : today;
  month_ = monthOf(cursor_);
  preset_ = -1;
  Q_EMIT changed();
}

void DateRangeModel::applyPreset(int preset) {
  const auto range = resolveRange(AppDatePreset::Value(preset), today_);
  preset_ = preset;
  start_ = range ? range->start : QDate();
  end_ = range ? range->end : QDate();
  if (range) {
    month_ = monthOf(start_);
    cursor_ = start_;
  }
  Q_EMIT changed();
}

QString DateRangeModel::presetLabel(int preset) const {
  return label(AppDatePreset::Value(preset));
}

void DateRangeModel::tapDay(int day) {
  const QDate date = month_.addDays(day - 1);
  if (date < first_ || date > last_) return;
  preset_ = -1;
  cursor_ = date;
  if (start_.isValid() && !end_.isValid() && date >= start_) {
    end_ = date;
  } else {
    start_ = date;
    end_ = {};
  }
  Q_EMIT changed();
}

void DateRangeModel::moveMonth(int months) {
  month_ = std::clamp(month_.addMonths(months), monthOf(first_), std::max(first_, monthOf(last_)));
  cursor_ = std::clamp(month_, first_, std::max(first_, last_));
  Q_EMIT changed();
}

void DateRangeModel::moveCursor(int days, int months) {
  cursor_ = std::clamp(cursor_.addMonths(months).addDays(days), first_, std::max(first_, last_));
  month_ = monthOf(cursor_);
  Q_EMIT changed();
}

void DateRangeModel::tapCursor() { tapDay(cursor_.day()); }

DateRange DateRangeModel::range() const {
  return start_.isValid() && end_.isValid() ? DateRange{start_, end_} : DateRange{};
}

QString DateRangeModel::startText() const { return written(start_, QStringLiteral("d MMM yyyy")); }
QString DateRangeModel::endText() const { return written(end_, QStringLiteral("d MMM yyyy")); }
QString DateRangeModel::monthText() const { return written(month_, QStringLiteral("MMMM yyyy")); }

QStringList DateRangeModel::weekdays() const {
  const QDate sunday(2023, 1, 1);
  QStringList names;
  for (int day = 0; day < 7; ++day)
    names << l10n::dateText(sunday.addDays(day), QStringLiteral("EEEEE"));
  return names;
}

QList<DayCell> DateRangeModel::cells() const {
  QList<DayCell> cells(month_.dayOfWeek() % 7);
  for (int day = 0; day < month_.daysInMonth(); ++day) cells << cellOf(month_.addDays(day));
  while (cells.size() % 7 != 0) cells << DayCell();
  return cells;
}

DayCell DateRangeModel::cellOf(QDate day) const {
  DayCell cell;
  cell.day = day.day();
  cell.text = written(day, QStringLiteral("d"));
  cell.name = written(day, QStringLiteral("d MMMM yyyy"));
  cell.enabled = day >= first_ && day <= last_;
  cell.selected = day == start_ || day == end_;
  cell.today = day == today_;
  cell.cursor = day == cursor_;
  if (start_.isValid() && end_.isValid()) {
    cell.bandBefore = day > start_ && day <= end_;
    cell.bandAfter = day >= start_ && day < end_;
  }
  return cell;
}

bool DateRangeModel::canGoBack() const { return month_ > monthOf(first_); }
bool DateRangeModel::canGoForward() const { return month_ < monthOf(last_); }

bool DateRangeModel::canApply() const {
  return preset_ == AppDatePreset::AllTime || (start_.isValid() && end_.isValid());
}

}  // namespace ui
