#include "ui/pickers/day_choice.h"

#include "l10n/dates.h"

namespace ui {

DayChoice::DayChoice(QObject* parent) : CalendarMonth(parent) { begin({}, {}); }

void DayChoice::setDay(QDate day) {
  if (day == day_) return;
  day_ = day;
  Q_EMIT changed();
}

QString DayChoice::text() const { return l10n::dateText(day_, QStringLiteral("EEE, MMM dd, y")); }

Qt::DayOfWeek DayChoice::firstDayOfWeek() const { return l10n::firstDayOfWeek(); }

void DayChoice::begin(QDate firstDate, QDate lastDate) {
  const QDate today = QDate::currentDate();
  setLimits(firstDate.isValid() ? firstDate : QDate(2000, 1, 1),
            lastDate.isValid() ? lastDate : QDate(2100, 1, 1), today);
  show(day_.isValid() ? day_ : today);
  Q_EMIT changed();
}

}  // namespace ui
