#include "providers/meetings/meeting_filter.h"

#include <gtest/gtest.h>

using namespace Qt::StringLiterals;
using namespace providers;

namespace {

// By this device's calendar and clock.
kit::Instant at(int day, int hour, int minute = 0) {
  return kit::Instant::local(2026, 3, day, hour, minute);
}

const kit::Instant noon = at(10, 12);

data::MeetingModel meeting(const QString& id, kit::Instant start, const QString& host = u"me"_s) {
  data::MeetingModel meeting;
  meeting.meetingUuid = id;
  meeting.hostUserId = host;
  meeting.scheduledStartTime = start;
  meeting.scheduledEndTime = start + std::chrono::hours(1);
  return meeting;
}

QString shownIds(const QList<data::MeetingModel>& meetings) {
  QStringList ids;
  for (const auto& one : meetings) ids += one.meetingUuid;
  return ids.join(u' ');
}

TEST(MeetingFilter, NarrowsByDaysRoleAndWhatWasKept) {
  auto recorded = meeting(u"recorded"_s, at(9, 9));
  recorded.hasRecording = true;
  auto chatted = meeting(u"chatted"_s, at(8, 9));
  chatted.sessionHasChat = true;
  auto mine = meeting(u"personal"_s, at(11, 9));
  mine.isPersonal = true;
  const QList<data::MeetingModel> all{meeting(u"late"_s, at(12, 23, 59)),
                                      meeting(u"others"_s, at(11, 8), u"you"_s),
                                      meeting(u"after"_s, at(13, 0)), recorded, chatted, mine};
  using enum MeetingRoomsTab;
  const struct {
    MeetingFilter filter;
    const char* shown;
  } cases[] = {
      {{.tab = upcoming}, "others late after"},
      {{.tab = upcoming, .range = DayRange{QDate(2026, 3, 11), QDate(2026, 3, 12)}}, "others late"},
      {{.tab = upcoming, .role = MeetingRoleFilter::host}, "late after"},
      {{.tab = upcoming, .role = MeetingRoleFilter::participant}, "others"},
      {{.tab = upcoming, .withRecording = true}, "others late after"},
      {{.tab = previous, .withRecording = true}, "recorded"},
      {{.tab = previous, .withTranscript = true}, "chatted"},
      {{.tab = previous}, "after late personal others recorded chatted"},
  };
  for (const auto& [filter, shown] : cases)
    EXPECT_EQ(shownIds(filteredMeetings(all, filter, u"me"_s, noon)), QLatin1String(shown));
  EXPECT_EQ(shownIds(filteredMeetings(all, {.role = MeetingRoleFilter::host}, std::nullopt, noon)),
            u"others late after"_s);
}

TEST(MeetingFilter, ShowsOneMeetingOfEachSeriesAndTheNextAboveAll) {
  auto first = meeting(u"first"_s, at(11, 9));
  auto second = meeting(u"second"_s, at(12, 9));
  first.recurrenceGroupId = second.recurrenceGroupId = u"series"_s;
  auto live = meeting(u"live"_s, at(9, 23));
  live.status = data::MeetingStatus::started;
  const QList<data::MeetingModel> all{second, first, live};
  using enum MeetingRoomsTab;
  EXPECT_EQ(shownIds(filteredMeetings(all, {.tab = recurring}, {}, noon)), u"first"_s);
  const auto shown = filteredMeetings(all, {.tab = upcoming}, {}, noon);
  EXPECT_EQ(shownIds(shown), u"live first second"_s);
  EXPECT_EQ(highlightedMeeting(shown, upcoming, noon)->meetingUuid, u"first"_s);
  EXPECT_FALSE(highlightedMeeting({live}, upcoming, noon));
}

TEST(MeetingFilter, WhatRunsAtMidnightIsTodays) {
  auto live = meeting(u"live"_s, at(9, 23));
  live.status = data::MeetingStatus::started;
  EXPECT_EQ(DayGroups(MeetingRoomsTab::upcoming, noon).of(live), DayGroup::today);
  // There it is a session of that day.
  EXPECT_EQ(DayGroups(MeetingRoomsTab::previous, noon).of(live), DayGroup::next);
  // A series stands there with its next time.
  live.isRecurringRoom = true;
  live.nextOccurrence = at(11, 23);
  EXPECT_EQ(DayGroups(MeetingRoomsTab::upcoming, noon).of(live), DayGroup::next);
}

TEST(MeetingFilter, GroupsByDaysOfTheCalendar) {
  using enum MeetingRoomsTab;
  using enum DayGroup;
  const struct {
    kit::Instant start;
    MeetingRoomsTab tab;
    DayGroup group;
  } cases[] = {{at(10, 0), upcoming, today},      {at(10, 23, 59), previous, today},
               {at(11, 23, 59), upcoming, next},  {at(12, 0), upcoming, others},
               {at(9, 0), previous, next},        {at(9, 23), upcoming, others}};
  for (const auto& [start, tab, group] : cases)
    EXPECT_EQ(DayGroups(tab, noon).of(meeting(u"m"_s, start)), group) << start.toDateTime().toString().toStdString();
}

}  // namespace
