// What the date-range picker knows: the days chosen so far, the month on show, what may be chosen.
#pragma once

#include <QVariantList>

#include "ui/widgets/date_range.h"

namespace ui {

// One cell of the month on show. Cells before the first and after the last day have no number.
struct DayCell {
  Q_GADGET
  QML_VALUE_TYPE(dayCell)
  Q_PROPERTY(int day MEMBER day)
  Q_PROPERTY(QString text MEMBER text)
  Q_PROPERTY(QString name MEMBER name)
  Q_PROPERTY(bool enabled MEMBER enabled)
  Q_PROPERTY(bool selected MEMBER selected)
  Q_PROPERTY(bool today MEMBER today)
  Q_PROPERTY(bool cursor MEMBER cursor)
  Q_PROPERTY(bool bandBefore MEMBER bandBefore)
  Q_PROPERTY(bool bandAfter MEMBER bandAfter)
 public:
  int day = 0;
  QString text, name;  // "9", "9 January 2026"
  bool enabled = false, selected = false, today = false, cursor = false;
  bool bandBefore = false, bandAfter = false;  // the range goes on toward that neighbour
};

class DateRangeModel : public QObject {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(QString startText READ startText NOTIFY changed FINAL)
  Q_PROPERTY(QString endText READ endText NOTIFY changed FINAL)
  Q_PROPERTY(QString monthText READ monthText NOTIFY changed FINAL)
  Q_PROPERTY(QStringList weekdays READ weekdays NOTIFY changed FINAL)
  Q_PROPERTY(QList<ui::DayCell> cells READ cells NOTIFY changed FINAL)
  Q_PROPERTY(int preset READ preset NOTIFY changed FINAL)  // -1 for a range of one's own
  Q_PROPERTY(bool canGoBack READ canGoBack NOTIFY changed FINAL)
  Q_PROPERTY(bool canGoForward READ canGoForward NOTIFY changed FINAL)
  Q_PROPERTY(bool canApply READ canApply NOTIFY changed FINAL)
 public:
  explicit DateRangeModel(QObject* parent = nullptr);

  // Starts anew; invalid days mean: nothing chosen yet, five years back, five years ahead.
  Q_INVOKABLE void begin(const ui::DateRange& initial, QDate firstDate, QDate lastDate);
  Q_INVOKABLE void begin(QDate firstDate, QDate lastDate) { begin({}, firstDate, lastDate); }
  void begin(const DateRange& initial, QDate firstDate, QDate lastDate, QDate today);

  Q_INVOKABLE void applyPreset(int preset);
  Q_INVOKABLE QString presetLabel(int preset) const;
  Q_INVOKABLE void tapDay(int day);
  Q_INVOKABLE void moveMonth(int months);
  // The keyboard's day; it takes the month on show with it.
  Q_INVOKABLE void moveCursor(int days, int months = 0);
  Q_INVOKABLE void tapCursor();
  // An invalid start means no limit.
  Q_INVOKABLE ui::DateRange range() const;

  QString startText() const;
  QString endText() const;
  QString monthText() const;
  QStringList weekdays() const;
  QList<DayCell> cells() const;
  int preset() const { return preset_; }
  bool canGoBack() const;
  bool canGoForward() const;
  bool canApply() const;

 Q_SIGNALS:
  void changed();

 private:
  DayCell cellOf(QDate day) const;

  QDate start_, end_, month_, first_, last_, today_, cursor_;
  int preset_ = -1;
};

}  // namespace ui
