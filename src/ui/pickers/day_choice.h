// One day, chosen on a calendar.
#pragma once

#include "ui/pickers/calendar_month.h"

namespace ui {

class DayChoice : public CalendarMonth {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QDate day READ day WRITE setDay NOTIFY changed FINAL)
  Q_PROPERTY(QString text READ text NOTIFY changed FINAL)  // "Fri, Jan 09, 2026"
 public:
  explicit DayChoice(QObject* parent = nullptr);

  QDate day() const { return day_; }
  void setDay(QDate day);
  QString text() const;

  // Shows the month of the chosen day, or of the first that may be chosen from today on. Invalid
  // limits mean the years from 2000 to 2100.
  Q_INVOKABLE void begin(QDate firstDate, QDate lastDate);

 Q_SIGNALS:
  void picked(QDate day);

 protected:
  void choose(QDate day) override { Q_EMIT picked(day); }
  void mark(DayCell& cell, QDate day) const override { cell.selected = day == day_; }
  Qt::DayOfWeek firstDayOfWeek() const override;

 private:
  QDate day_;
};

}  // namespace ui
