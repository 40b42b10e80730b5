#include "ui/pickers/date_range_model.h"

#include "l10n/dates.h"

namespace ui {
namespace {

QString written(QDate day) {
  return day.isValid() ? l10n::dateText(day, QStringLiteral("d MMM yyyy")) : QStringLiteral("—");
}

}  // namespace

DateRangeModel::DateRangeModel(QObject* parent) : CalendarMonth(parent) { begin({}, {}, {}); }

void DateRangeModel::begin(const DateRange& initial, QDate firstDate, QDate lastDate) {
  begin(initial, firstDate, lastDate, QDate::currentDate());
}

void DateRangeModel::begin(const DateRange& initial, QDate firstDate, QDate lastDate, QDate today) {
  setLimits(firstDate.isValid() ? firstDate : QDate(today.year() - 5, 1, 1),
            lastDate.isValid() ? lastDate : QDate(today.year() + 5, 12, 31), today);
  start_ = initial.start;
  end_ = initial.end;
  preset_ = -1;
  show(start_.isValid() ? start_ : today);
  Q_EMIT changed();
}

void DateRangeModel::applyPreset(int preset) {
  const auto range = resolveRange(AppDatePreset::Value(preset), today());
  preset_ = preset;
  start_ = range ? range->start : QDate();
  end_ = range ? range->end : QDate();
  if (range) show(start_);
  Q_EMIT changed();
}

QString DateRangeModel::presetLabel(int preset) const {
  return label(AppDatePreset::Value(preset));
}

void DateRangeModel::choose(QDate day) {
  preset_ = -1;
  if (start_.isValid() && !end_.isValid() && day >= start_) {
    end_ = day;
  } else {
    start_ = day;
    end_ = {};
  }
}

void DateRangeModel::mark(DayCell& cell, QDate day) const {
  cell.selected = day == start_ || day == end_;
  if (start_.isValid() && end_.isValid()) {
    cell.bandBefore = day > start_ && day <= end_;
    cell.bandAfter = day >= start_ && day < end_;
  }
}

DateRange DateRangeModel::range() const {
  return start_.isValid() && end_.isValid() ? DateRange{start_, end_} : DateRange{};
}

QString DateRangeModel::startText() const { return written(start_); }
QString DateRangeModel::endText() const { return written(end_); }

bool DateRangeModel::canApply() const {
  return preset_ == AppDatePreset::AllTime || (start_.isValid() && end_.isValid());
}

}  // namespace ui
