// How a meeting repeats, as the form shows it and as the service is told. Weekdays are counted from
// 1, Monday, to 7, Sunday.
#pragma once

#include <QDate>
#include <QList>
#include <QQmlEngine>

#include "data/models/meeting.h"
#include "data/models/meeting_requests.h"

namespace ui {

namespace RecurrenceEnd {
Q_NAMESPACE
QML_ELEMENT
enum Value { Never, ByDate, AfterOccurrences };
Q_ENUM_NS(Value)
}  // namespace RecurrenceEnd

struct Recurrence {
  Q_GADGET
  QML_VALUE_TYPE(recurrence)
  Q_PROPERTY(bool on MEMBER on)
  Q_PROPERTY(QString unit MEMBER unit)
  Q_PROPERTY(int interval MEMBER interval)
  Q_PROPERTY(QList<int> weekDays MEMBER weekDays)
  Q_PROPERTY(bool byWeekday MEMBER byWeekday)
  Q_PROPERTY(int monthDay MEMBER monthDay)
  Q_PROPERTY(int nth MEMBER nth)
  Q_PROPERTY(int nthWeekday MEMBER nthWeekday)
  Q_PROPERTY(int end MEMBER end)
  Q_PROPERTY(QDate endDate MEMBER endDate)
  Q_PROPERTY(int occurrences MEMBER occurrences)
  Q_PROPERTY(bool hasTimes READ hasTimes)

 public:
  bool on = false;
  QString unit =
      QStringLiteral("DAY");  // or "WEEK", "MONTH", and "NOFIXED" for a room without times
  int interval = 1;
  QList<int> weekDays;  // in the order in which they were chosen
  // Monthly: on a day of the month, or on its nth weekday, where -1 is the last one.
  bool byWeekday = false;
  int monthDay = 1;
  int nth = 1;
  int nthWeekday = 1;
  int end = RecurrenceEnd::Never;
  QDate endDate;
  int occurrences = 1;
  // The monthly pattern is that of a meeting which exists; it cannot be changed.
  bool patternIsFixed = false;

  // For a first meeting on this day.
  static Recurrence from(QDate start);
  // That of a meeting whose own is known; what the meeting does not tell stays.
  void read(const data::MeetingDetails& meeting);

  bool hasTimes() const { return unit != u"NOFIXED"; }
  // The first meeting has moved: the patterns that came from its day go along.
  void move(QDate from, QDate to);
  void toggleDay(int weekday);

  void write(data::MeetingCreateRequest& request) const;
  // The monthly pattern of a meeting that exists stays as it is.
  void write(data::MeetingUpdateRequest& request) const;

  friend bool operator==(const Recurrence&, const Recurrence&) = default;

 private:
  void takePatternsFrom(QDate start);
  std::optional<QString> endDateText() const;
  QStringList dayNames() const;
};

}  // namespace ui
