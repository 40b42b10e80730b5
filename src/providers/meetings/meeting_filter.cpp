#include "providers/meetings/meeting_filter.h"

#include <algorithm>

#include <QSet>

#include "providers/meetings/meeting_order.h"

namespace providers {
namespace {

using data::MeetingModel;
using Meetings = QList<MeetingModel>;

bool isRecurring(const MeetingModel& meeting) {
  return meeting.isRecurringRoom || !meeting.recurrenceGroupId.value_or(QString()).isEmpty();
}

bool standsOn(MeetingRoomsTab tab, const MeetingModel& meeting, kit::Instant now) {
  if (tab == MeetingRoomsTab::previous) return true;
  if (meeting.isPersonal || meeting.isPast(now)) return false;
  return tab != MeetingRoomsTab::recurring || isRecurring(meeting);
}

bool isWithin(const DayRange& range, const MeetingModel& meeting) {
  const QDateTime start = effectiveStart(meeting).toLocal().toDateTime();
  return start > range.first.startOfDay() && start < range.last.addDays(1).startOfDay();
}

// Of every series the first one.
void keepOneOfEachSeries(Meetings& meetings) {
  QSet<QString> seen;
  meetings.removeIf([&](const MeetingModel& meeting) {
    const QString series = meeting.recurrenceGroupId.value_or(QString());
    const QString key = series.isEmpty() ? meeting.meetingUuid : series;
    if (seen.contains(key)) return true;
    seen += key;
    return false;
  });
}

QDate dayOf(kit::Instant time) { return time.toLocal().toDateTime().date(); }

}  // namespace

Meetings filteredMeetings(const Meetings& all, const MeetingFilter& filter,
                          const std::optional<QString>& userId, kit::Instant now) {
  const bool past = filter.tab == MeetingRoomsTab::previous;
  Meetings shown;
  for (const auto& meeting : all) {
    if (!standsOn(filter.tab, meeting, now)) continue;
    if (filter.range && !isWithin(*filter.range, meeting)) continue;
    if (past && filter.withRecording && !meeting.hasRecording) continue;
    if (past && filter.withTranscript && !meeting.sessionHasChat.value_or(false)) continue;
    if (filter.role && userId &&
        meeting.isHost(userId) != (*filter.role == MeetingRoleFilter::host))
      continue;
    shown += meeting;
  }
  std::ranges::stable_sort(shown, past ? startsLater : startsEarlier);
  if (filter.tab == MeetingRoomsTab::recurring) keepOneOfEachSeries(shown);
  return shown;
}

std::optional<MeetingModel> highlightedMeeting(const Meetings& shown, MeetingRoomsTab tab,
                                               kit::Instant now) {
  for (const auto& meeting : shown)
    if (tab == MeetingRoomsTab::previous || effectiveStart(meeting).micros() > now.micros())
      return meeting;
  return std::nullopt;
}

DayGroup dayGroupOf(const MeetingModel& meeting, MeetingRoomsTab tab, kit::Instant now) {
  const auto days = dayOf(now).daysTo(dayOf(effectiveStart(meeting)));
  if (days == 0) return DayGroup::today;
  return days == (tab == MeetingRoomsTab::previous ? -1 : 1) ? DayGroup::next : DayGroup::others;
}

bool isRetired(const MeetingModel& meeting, kit::Instant now) {
  return meeting.isPast(now) && !meeting.canStart;
}

}  // namespace providers
