#include "meeting_row.h"

#include "core/utils/time_zones.h"
#include "l10n/dates.h"
#include "l10n/localization.h"
#include "providers/meetings/meeting_order.h"
#include "ui/meeting_share/start_text.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using data::MeetingModel;
using providers::effectiveStart;
using providers::MeetingRoomsTab;

const QString dayForm = u"d MMM y"_s;
const QString hourForm = u"hh:mm a"_s;
const QString momentForm = u"d MMM y, hh:mm a"_s;

bool isPast(const MeetingRow& row) {
  return row.tab == MeetingRoomsTab::previous || row.meeting.isPastForListing(row.now);
}

QString minutesBetween(kit::Instant from, kit::Instant to) {
  return l10n::texts().home_minutesShort(int((to.micros() - from.micros()) / 60'000'000));
}

QString dayText(const MeetingRow& row) {
  return row.group == providers::DayGroup::today ? l10n::texts().chat_today()
                                                 : startText(row.meeting, dayForm);
}

// In a list: when it begins; of a past one also how long it was.
QString when(const MeetingRow& row) {
  const auto start = effectiveStart(row.meeting);
  const QString begin = startText(row.meeting, momentForm);
  const auto end = row.meeting.effectiveEnd();
  if (!isPast(row) || !start || !end) return begin;
  return l10n::listed(
      {begin + u" - "_s + l10n::dateText(*end, hourForm), minutesBetween(*start, *end)});
}

// Where it stands alone: "Today, 03:00 PM - 03:30 PM".
QString hours(const MeetingRow& row) {
  const auto start = effectiveStart(row.meeting);
  if (!start) return dayText(row);
  const QString begin = l10n::listed({dayText(row), l10n::dateText(*start, hourForm)});
  const auto end = row.meeting.effectiveEnd();
  return end ? begin + u" - "_s + l10n::dateText(*end, hourForm) : begin;
}

QString startsIn(const MeetingRow& row) {
  const auto start = effectiveStart(row.meeting);
  const int minutes = start ? int((start->micros() - row.now.micros()) / 60'000'000) : 0;
  if (minutes < 1 || row.tab == MeetingRoomsTab::previous) return {};
  const auto texts = l10n::texts();
  if (minutes < 60) return texts.meetings_startsIn(minutes);
  const int hours = minutes / 60;
  return hours < 24 ? texts.meetings_startsInHours(hours) : texts.meetings_startsInDays(hours / 24);
}

int peopleOf(const MeetingModel& meeting) {
  return int(meeting.sessionParticipants.value_or(meeting.invitedCount));
}

QString role(const MeetingRow& row) {
  const auto texts = l10n::texts();
  return row.mine ? texts.report_colHost() : texts.room_participant();
}

// Why there is nothing to enter any more.
QString closedAs(const MeetingRow& row) {
  const auto texts = l10n::texts();
  switch (row.meeting.status) {
    case data::MeetingStatus::ended:
      return texts.meeting_statusEnded();
    case data::MeetingStatus::cancelled:
      return texts.meeting_statusCancelled();
    default:
      return row.meeting.isExpired(row.now) ? texts.meeting_statusExpired() : QString();
  }
}

}  // namespace

QVariant keyOfMeeting(const MeetingRow& row) { return row.meeting.rowKey(); }

QList<MeetingRows::Column> meetingColumns() {
  return {
      {"rowKey", keyOfMeeting},
      {"meetingUuid", [](const auto& row) { return row.meeting.meetingUuid; }},
      {"title", [](const auto& row) { return row.meeting.title; }},
      {"day", &MeetingRow::day},
      {"when", when},
      {"hours", hours},
      {"startsIn", startsIn},
      {"people",
       [](const auto& row) {
         return l10n::texts().meetings_participantsCount(peopleOf(row.meeting));
       }},
      {"role", role},
      {"mine", &MeetingRow::mine},
      {"past", [](const auto& row) { return row.tab == MeetingRoomsTab::previous; }},
      {"running",
       [](const auto& row) { return row.meeting.status == data::MeetingStatus::started; }},
      {"closedAs", closedAs},
      {"canStart",
       [](const auto& row) {
         return row.mine && (row.tab != MeetingRoomsTab::previous || row.meeting.canStart);
       }},
      // Somebody's own room stays, and with it the number in his invitations.
      {"canDelete", [](const auto& row) { return row.mine && !row.meeting.isPersonal; }},
      {"recurring",
       [](const auto& row) {
         return row.meeting.isRecurringRoom ||
                !row.meeting.recurrenceGroupId.value_or(QString()).isEmpty();
       }},
      {"retired", [](const auto& row) { return providers::isRetired(row.meeting, row.now); }},
      {"hasRecording", [](const auto& row) { return row.meeting.hasRecording; }},
      {"hasTranscript",
       [](const auto& row) {
         return row.meeting.sessionId && row.meeting.sessionHasChat.value_or(false);
       }},
  };
}

QVariantMap meetingValues(const MeetingRow& row) {
  QVariantMap values;
  for (const auto& column : meetingColumns())
    values[QString::fromLatin1(column.role)] = column.value(row);
  return values;
}

QVariantList meetingFacts(const MeetingRow& row) {
  const auto texts = l10n::texts();
  const auto& meeting = row.meeting;
  const auto start = effectiveStart(meeting);
  QVariantList facts;
  const auto add = [&](const char* icon, const QString& label, const QString& value) {
    facts += QVariantMap{
        {u"icon"_s, QString::fromLatin1(icon)}, {u"label"_s, label}, {u"value"_s, value}};
  };
  add("calendar-blank", texts.meeting_dateLabel(), dayText(row));
  if (start) add("clock", texts.adminColTime(), l10n::dateText(*start, hourForm));
  if (meeting.sessionId) {
    add("play-circle", texts.meetings_sessionStart(), startText(meeting, momentForm));
    add("stop-circle", texts.meetings_sessionEnd(),
        meeting.sessionEndedAt ? l10n::dateText(*meeting.sessionEndedAt, momentForm)
                               : texts.meetings_sessionOngoing());
  }
  // The planned end of a standing room may lie long before a session that still runs.
  const auto end = meeting.effectiveEnd().value_or(meeting.scheduledEndTime);
  if (start && row.tab == MeetingRoomsTab::previous && !end.isBefore(*start))
    add("timer", texts.meeting_duration(), minutesBetween(*start, end));
  if (start) add("globe", texts.meeting_timeZone(), core::deviceZoneText(*start));
  add("user", texts.report_colHost(), meeting.hostFullName());
  add("users", texts.meeting_participantsSection(), texts.meetings_invitedCount(peopleOf(meeting)));
  return facts;
}

}  // namespace ui
