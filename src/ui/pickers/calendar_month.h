// A month of days to choose from, with the day that the keyboard is on. What choosing means is up
// to those who derive from it.
#pragma once

#include <QDate>
#include <QObject>
#include <QQmlEngine>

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
  QString text, name;  // "9", "Friday, 9 January 2026"
  bool enabled = false, selected = false, today = false, cursor = false;
  bool bandBefore = false, bandAfter = false;  // the range goes on toward that neighbour
};

class CalendarMonth : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_UNCREATABLE("DayChoice and DateRangeModel are some")
  Q_PROPERTY(QString monthText READ monthText NOTIFY changed FINAL)
  Q_PROPERTY(QStringList weekdays READ weekdays NOTIFY changed FINAL)
  Q_PROPERTY(QList<ui::DayCell> cells READ cells NOTIFY changed FINAL)
  Q_PROPERTY(bool canGoBack READ canGoBack NOTIFY changed FINAL)
  Q_PROPERTY(bool canGoForward READ canGoForward NOTIFY changed FINAL)
 public:
  explicit CalendarMonth(QObject* parent = nullptr);

  Q_INVOKABLE void tapDay(int day);
  Q_INVOKABLE void moveMonth(int months);
  // The keyboard's day; it takes the month on show with it.
  Q_INVOKABLE void moveCursor(int days, int months = 0);
  Q_INVOKABLE void tapCursor() { tapDay(cursor_.day()); }

  QString monthText() const;
  QStringList weekdays() const;
  QList<DayCell> cells() const;
  bool canGoBack() const;
  bool canGoForward() const;

 Q_SIGNALS:
  void changed();

 protected:
  void setLimits(QDate first, QDate last, QDate today);
  void show(QDate day);
  QDate today() const { return today_; }

  virtual void choose(QDate day) = 0;
  // Selected, or in a range.
  virtual void mark(DayCell& cell, QDate day) const = 0;
  virtual Qt::DayOfWeek firstDayOfWeek() const { return Qt::Sunday; }

 private:
  QDate within(QDate day) const;

  QDate month_, first_, last_, today_, cursor_;
};

}  // namespace ui
