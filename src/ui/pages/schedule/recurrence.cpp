#include "recurrence.h"

#include <array>

using namespace Qt::StringLiterals;

namespace ui {
namespace {

const std::array<QString, 7>& weekdayNames() {
  static const std::array names{u"MONDAY"_s, u"TUESDAY"_s,  u"WEDNESDAY"_s, u"THURSDAY"_s,
                                u"FRIDAY"_s, u"SATURDAY"_s, u"SUNDAY"_s};
  return names;
}

// Weekdays by name, separated by commas; what is none is left out.
QList<int> readWeekdays(const QString& text) {
  QList<int> days;
  for (const auto& part : text.split(u',')) {
    const auto& names = weekdayNames();
    const auto found = std::ranges::find(names, part.trimmed().toUpper());
    const int day = static_cast<int>(found - names.begin()) + 1;
    if (found != names.end() && !days.contains(day)) days += day;
  }
  return days;
}

}  // namespace

Recurrence Recurrence::from(QDate start) {
  Recurrence recurrence;
  recurrence.weekDays = {start.dayOfWeek()};
  recurrence.endDate = start.addDays(7);
  recurrence.takePatternsFrom(start);
  return recurrence;
}

void Recurrence::takePatternsFrom(QDate start) {
  const int week = (start.day() - 1) / 7;
  monthDay = start.day();
  nth = week < 4 ? week + 1 : -1;
  nthWeekday = start.dayOfWeek();
}

void Recurrence::move(QDate from, QDate to) {
  if (weekDays.isEmpty() || weekDays == QList{from.dayOfWeek()}) weekDays = {to.dayOfWeek()};
  if (!patternIsFixed) takePatternsFrom(to);
  // What nobody has chosen is offered as before: so long after the first meeting.
  if (end != RecurrenceEnd::ByDate) endDate = endDate.addDays(from.daysTo(to));
}

void Recurrence::toggleDay(int weekday) {
  if (!weekDays.removeOne(weekday)) weekDays += weekday;
}

void Recurrence::read(const data::MeetingDetails& meeting) {
  on = true;
  const QString told = meeting.recurrenceUnit.value_or(QString());
  unit = meeting.noFixedTime ? u"NOFIXED"_s : told.isEmpty() ? unit : told;
  interval = static_cast<int>(meeting.recurrenceInterval.value_or(interval));
  if (const auto days = readWeekdays(meeting.recurrenceDaysOfWeek.value_or(QString()));
      !days.isEmpty())
    weekDays = days;

  patternIsFixed = true;
  byWeekday = meeting.recurrenceMonthlyMode == u"NTH_WEEKDAY"_s;
  monthDay = static_cast<int>(meeting.recurrenceDayOfMonth.value_or(monthDay));
  nth = static_cast<int>(meeting.recurrenceNth.value_or(nth));
  if (const auto days = readWeekdays(meeting.recurrenceNthWeekday.value_or(QString()));
      !days.isEmpty())
    nthWeekday = days.first();

  const QString lastDay = meeting.recurrenceEndDate.value_or(QString());
  if (const auto times = meeting.recurrenceOccurrences.value_or(0); times > 0) {
    end = RecurrenceEnd::AfterOccurrences;
    occurrences = static_cast<int>(times);
  } else if (!lastDay.isEmpty()) {
    end = RecurrenceEnd::ByDate;
    const auto last = QDate::fromString(lastDay.left(10), Qt::ISODate);
    if (last.isValid()) endDate = last;
  }
}

std::optional<QString> Recurrence::endDateText() const {
  if (end != RecurrenceEnd::ByDate) return std::nullopt;
  return endDate.toString(Qt::ISODate);
}

QStringList Recurrence::dayNames() const {
  QStringList names;
  for (const int day : weekDays) names += weekdayNames()[day - 1];
  return names;
}

void Recurrence::write(data::MeetingCreateRequest& request) const {
  request.recurringRoom = on;
  request.noFixedTime = on && !hasTimes();
  if (!on || !hasTimes()) return;
  request.recurrenceUnit = unit;
  request.recurrenceInterval = interval;
  request.recurrenceEndDate = endDateText();
  if (end == RecurrenceEnd::AfterOccurrences) request.recurrenceOccurrences = occurrences;
  if (unit == u"WEEK") request.recurrenceDaysOfWeek = dayNames();
  if (unit != u"MONTH") return;
  request.recurrenceMonthlyMode = byWeekday ? u"NTH_WEEKDAY"_s : u"DAY_OF_MONTH"_s;
  if (byWeekday) {
    request.recurrenceNth = nth;
    request.recurrenceNthWeekday = weekdayNames()[nthWeekday - 1];
  } else {
    request.recurrenceDayOfMonth = monthDay;
  }
}

void Recurrence::write(data::MeetingUpdateRequest& request) const {
  static const std::array rules{u"NONE"_s, u"BY_DATE"_s, u"AFTER_OCCURRENCES"_s};
  request.recurrenceEndRule = rules[end];
  request.recurrenceUnit = unit;
  request.recurrenceInterval = interval;
  request.recurrenceEndDate = endDateText();
  if (end == RecurrenceEnd::AfterOccurrences) request.recurrenceOccurrences = occurrences;
  if (unit == u"WEEK") request.recurrenceDaysOfWeek = dayNames();
}

}  // namespace ui
