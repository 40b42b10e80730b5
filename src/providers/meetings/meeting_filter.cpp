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

kit::Instant beginOf(QDate day) { return kit::Instant::local(day.year(), day.month(), day.day()); }

QDate dayOf(kit::Instant time) { return time.toLocal().toDateTime().date(); }

DayRange only(QDate day) { return {day, day}; }

}  // namespace

Meetings filteredMeetings(const Meetings& all, const MeetingFilter& filter,
                          const std::optional<QString>& userId, kit::Instant now) {
  const bool past = filter.tab == MeetingRoomsTab::previous;
  std::optional<Days> range;
  if (filter.range) range.emplace(*filter.range);
  // Meetings are large: only pointers are moved to put them into order.
  std::vector<const MeetingModel*> fitting;
  for (const auto& meeting : all) {
    if (!standsOn(filter.tab, meeting, now)) continue;
    if (range && !range->have(meeting)) continue;
    if (past && filter.withRecording && !meeting.hasRecording) continue;
    if (past && filter.withTranscript && !meeting.sessionHasChat.value_or(false)) continue;
    if (filter.role && userId &&
        meeting.isHost(userId) != (*filter.role == MeetingRoleFilter::host))
      continue;
    fitting.push_back(&meeting);
  }
  const auto isBefore = past ? startsLater : startsEarlier;
  std::ranges::stable_sort(fitting, [&](const auto* a, const auto* b) { return isBefore(*a, *b); });
  Meetings shown;
  shown.reserve(static_cast<qsizetype>(fitting.size()));
  for (const auto* meeting : fitting) shown += *meeting;
  if (filter.tab == MeetingRoomsTab::recurring) keepOneOfEachSeries(shown);
  return shown;
}

bool mayReachBefore(const Meetings& past, const MeetingFilter& filter) {
  const auto oldest = past.isEmpty() ? std::nullopt : effectiveStart(past.last());
  return !filter.range || !oldest || !oldest->isBefore(beginOf(filter.range->first));
}

std::optional<MeetingModel> highlightedMeeting(const Meetings& shown, MeetingRoomsTab tab,
                                               kit::Instant now) {
  for (const auto& meeting : shown) {
    const auto start = effectiveStart(meeting);
    if (tab == MeetingRoomsTab::previous || (start && start->isAfter(now))) return meeting;
  }
  return std::nullopt;
}

Days::Days(const DayRange& range)
    : begin_(beginOf(range.first)), end_(beginOf(range.last.addDays(1))) {}

bool Days::have(const MeetingModel& meeting) const {
  const auto start = effectiveStart(meeting);
  return start && !start->isBefore(begin_) && start->isBefore(end_);
}

DayGroups::DayGroups(MeetingRoomsTab tab, kit::Instant now)
    : isPast_(tab == MeetingRoomsTab::previous),
      now_(now),
      today_(only(dayOf(now))),
      next_(only(dayOf(now).addDays(isPast_ ? -1 : 1))) {}

DayGroup DayGroups::of(const MeetingModel& meeting) const {
  const auto start = effectiveStart(meeting);
  const bool isNextTime = meeting.isRecurringRoom && start && start->isAfter(now_);
  const bool runs = !isPast_ && meeting.status == data::MeetingStatus::started && !isNextTime;
  if (runs || today_.have(meeting)) return DayGroup::today;
  return next_.have(meeting) ? DayGroup::next : DayGroup::others;
}

bool isRetired(const MeetingModel& meeting, kit::Instant now) {
  return meeting.isPast(now) && !meeting.canStart;
}

}  // namespace providers
