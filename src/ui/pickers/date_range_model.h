// What the date-range picker knows: the days chosen so far, and whether a preset chose them.
#pragma once

#include "ui/pickers/calendar_month.h"
#include "ui/pickers/date_range.h"

namespace ui {

class DateRangeModel : public CalendarMonth {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString startText READ startText NOTIFY changed FINAL)
  Q_PROPERTY(QString endText READ endText NOTIFY changed FINAL)
  Q_PROPERTY(int preset READ preset NOTIFY changed FINAL)  // -1 for a range of one's own
  Q_PROPERTY(bool canApply READ canApply NOTIFY changed FINAL)
 public:
  explicit DateRangeModel(QObject* parent = nullptr);

  // Starts anew; invalid days mean: nothing chosen yet, five years back, five years ahead.
  Q_INVOKABLE void begin(const ui::DateRange& initial, QDate firstDate, QDate lastDate);
  Q_INVOKABLE void begin(QDate firstDate, QDate lastDate) { begin({}, firstDate, lastDate); }
  void begin(const DateRange& initial, QDate firstDate, QDate lastDate, QDate today);

  Q_INVOKABLE void applyPreset(int preset);
  Q_INVOKABLE QString presetLabel(int preset) const;
  // An invalid start means no limit.
  Q_INVOKABLE ui::DateRange range() const;

  QString startText() const;
  QString endText() const;
  int preset() const { return preset_; }
  bool canApply() const;

 protected:
  void choose(QDate day) override;
  void mark(DayCell& cell, QDate day) const override;

 private:
  QDate start_, end_;
  int preset_ = -1;
};

}  // namespace ui
