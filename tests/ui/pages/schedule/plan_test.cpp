#include "meeting_plan.h"

#include "core/utils/server_time.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;
using core::ClockZone;
using kit::Instant;
using ui::MeetingPlan;
using ui::Recurrence;

namespace {

Instant at(const char* utc) { return *Instant::parse(QString::fromLatin1(utc)); }

MeetingPlan plannedIn(const ClockZone& zone) {
  return MeetingPlan(at("2026-01-05T08:10:00Z"), zone);
}

// What the service gives back for what it was sent.
data::MeetingModel stored(const data::MeetingCreateRequest& sent) {
  data::MeetingModel meeting;
  meeting.title = sent.title;
  meeting.scheduledStartTime = *core::parseServerTime(sent.scheduledStartTime.toIso8601());
  meeting.scheduledEndTime = *core::parseServerTime(sent.scheduledEndTime.toIso8601());
  meeting.hostTzOffsetMinutes = sent.hostTzOffsetMinutes;
  meeting.hostTimeZone = sent.hostTimeZone;
  return meeting;
}

TEST(PlannedTime, IsSentAsTypedAndShownAgainInItsZone) {
  struct Case {
    const char* zone;  // or a number of minutes
    QDate day;
    QTime clock;
    const char* utc;
    int offset;
  };
  const Case cases[] = {
      {"Asia/Kolkata", {2026, 3, 10}, {10, 0}, "2026-03-10T04:30:00Z", 330},
      {"330", {2026, 3, 10}, {10, 0}, "2026-03-10T04:30:00Z", 330},
      {"345", {2026, 12, 31}, {0, 15}, "2026-12-30T18:30:00Z", 345},
      {"-210", {2026, 2, 28}, {23, 30}, "2026-03-01T03:00:00Z", -210},
      // Planned in winter, held in summer, and the week in between.
      {"Europe/Berlin", {2026, 3, 28}, {9, 0}, "2026-03-28T08:00:00Z", 60},
      {"Europe/Berlin", {2026, 3, 30}, {9, 0}, "2026-03-30T07:00:00Z", 120},
      {"America/New_York", {2026, 3, 9}, {9, 0}, "2026-03-09T13:00:00Z", -240},
      {"America/St_Johns", {2026, 7, 31}, {23, 45}, "2026-08-01T02:15:00Z", -150},
      {"Pacific/Auckland", {2026, 4, 30}, {8, 0}, "2026-04-29T20:00:00Z", 720},
  };
  for (const auto& one : cases) {
    SCOPED_TRACE(std::string(one.zone) + " " + one.utc);
    bool isNumber = false;
    const int minutes = QByteArray(one.zone).toInt(&isNumber);
    MeetingPlan plan =
        plannedIn(isNumber ? ClockZone(minutes) : ClockZone::of(QString::fromLatin1(one.zone), {}));
    plan.title = u"Review"_s;
    plan.moveTo(one.day);
    plan.start = plan.start.atClock(one.clock);
    const auto sent = plan.createRequest({});
    EXPECT_EQ(sent.scheduledStartTime, at(one.utc));
    EXPECT_EQ(sent.scheduledEndTime, at(one.utc) + 30min);
    EXPECT_EQ(sent.hostTzOffsetMinutes, one.offset);
    EXPECT_EQ(sent.hostTimeZone.has_value(), !isNumber);

    const MeetingPlan opened(stored(sent));
    EXPECT_EQ(opened.start.day(), one.day);
    EXPECT_EQ(opened.start.clock(), one.clock);
    MeetingPlan longer = opened;
    longer.length += 15min;
    const auto changes = longer.updateRequest(opened, {});
    EXPECT_EQ(changes.scheduledStartTime, sent.scheduledStartTime);
    EXPECT_EQ(changes.scheduledEndTime, sent.scheduledEndTime + 15min);
    EXPECT_EQ(changes.hostTzOffsetMinutes, one.offset);
  }
}

// The service keeps what it is not told, and a distance has no name to tell.
TEST(PlannedTime, IsReadByTheDistanceThatReplacedANamedZone) {
  const MeetingPlan filled = plannedIn(ClockZone::of(u"Asia/Kolkata"_s, {}));
  auto meeting = stored(filled.createRequest({}));
  MeetingPlan plan = filled;
  plan.start = plan.start.inZone(ClockZone(60)).atClock(QTime(10, 0));
  const auto changes = plan.updateRequest(filled, {});
  EXPECT_FALSE(changes.hostTimeZone);
  meeting.scheduledStartTime = *changes.scheduledStartTime;
  meeting.hostTzOffsetMinutes = changes.hostTzOffsetMinutes;
  const MeetingPlan opened(meeting);
  EXPECT_EQ(opened.start.clock(), QTime(10, 0));
  EXPECT_EQ(opened.start.offsetMinutes(), 60);
}

TEST(PlannedTime, IsReadInItsZoneAlsoWhenItWasPlannedInAnotherSeason) {
  auto meeting = stored(plannedIn(ClockZone::of(u"America/New_York"_s, {})).createRequest({}));
  meeting.createdAt = at("2026-01-05T08:10:00Z");
  meeting.scheduledStartTime = at("2026-03-16T14:00:00Z");
  const MeetingPlan opened(meeting);
  EXPECT_EQ(opened.start.clock(), QTime(10, 0));
  EXPECT_EQ(opened.start.zone().id(), u"America/New_York"_s);
  // That of another place, though New York has it in summer.
  meeting.hostTzOffsetMinutes = -240;
  meeting.scheduledStartTime = at("2026-01-16T14:00:00Z");
  EXPECT_EQ(MeetingPlan(meeting).start.clock(), QTime(10, 0));
}

TEST(PlannedTime, BeginsAtTheNextFullHour) {
  const MeetingPlan plan(at("2026-12-31T18:10:00Z"), ClockZone(330));
  EXPECT_EQ(plan.start.day(), QDate(2027, 1, 1));
  EXPECT_EQ(plan.start.clock(), QTime(0, 0));
  EXPECT_EQ(plan.recurrence.endDate, QDate(2027, 1, 8));
}

TEST(UserDefaults, FillWhatNobodyHasTouched) {
  const auto now = at("2026-07-06T08:10:00Z");
  const MeetingPlan began(now, ClockZone(0));
  data::UserSettings settings;
  settings.timeZone = u"Asia/Tokyo"_s;
  settings.defaultMeetingDurationMinutes = 45;
  settings.defaultWaitingRoom = true;
  settings.recordingLocation = u"local"_s;

  MeetingPlan plan = began;
  plan.recurrence.on = true;
  plan.applyDefaults(settings, began, now);
  // Never in the past on the clocks of the other zone.
  EXPECT_EQ(plan.start.instant(), at("2026-07-06T09:00:00Z"));
  EXPECT_EQ(plan.start.clock(), QTime(18, 0));
  EXPECT_EQ(plan.length, 45min);
  EXPECT_TRUE(plan.options.waitingRoom && plan.recurrence.on);
  EXPECT_EQ(plan.options.recordingLocation, u"LOCAL"_s);

  plan = began;
  plan.moveTo({2026, 7, 9});
  plan.length = 90min;
  plan.applyDefaults(settings, began, now);
  EXPECT_EQ(plan.start.instant(), at("2026-07-09T09:00:00Z"));
  EXPECT_EQ(plan.length, 90min);
  EXPECT_TRUE(plan.options.waitingRoom);
}

TEST(Patterns, FollowTheDayOfTheFirstMeeting) {
  struct Case {
    QDate day;
    int nth;
  };
  for (const auto& [day, nth] : {Case{{2026, 1, 1}, 1}, Case{{2026, 1, 22}, 4},
                                 Case{{2026, 1, 28}, 4}, Case{{2026, 1, 29}, -1}})
    EXPECT_EQ(Recurrence::from(day).nth, nth) << day.day();

  const QDate monday(2026, 1, 5), wednesday(2026, 1, 14);
  auto series = Recurrence::from(monday);
  series.move(monday, wednesday);
  EXPECT_EQ(series.weekDays, QList{3});
  EXPECT_EQ(series.monthDay, 14);
  EXPECT_EQ(series.nthWeekday, 3);
  series.toggleDay(5);
  series.move(wednesday, monday);
  EXPECT_EQ(series.weekDays, QList({3, 5}));
}

TEST(Series, TellTheServiceOnlyWhatBelongsToThem) {
  MeetingPlan plan = plannedIn(ClockZone(0));
  auto& series = plan.recurrence;
  const auto keys = [&] {
    QStringList names;
    const auto json = plan.createRequest({}).toJson();
    for (const auto& [key, value] : json.items())
      if (key.starts_with("recurrence"))
        names += QString::fromStdString(key.substr(10) + "=" + value.dump()).remove(u'"');
    return names.join(u' ');
  };
  series.unit = u"WEEK"_s;
  EXPECT_EQ(keys(), u""_s);
  series.on = true;
  series.toggleDay(5);
  EXPECT_EQ(keys(), u"Unit=WEEK Interval=1 DaysOfWeek=[MONDAY,FRIDAY]"_s);
  series.end = ui::RecurrenceEnd::ByDate;
  series.unit = u"DAY"_s;
  EXPECT_EQ(keys(), u"Unit=DAY Interval=1 EndDate=2026-01-12"_s);
  series.end = ui::RecurrenceEnd::AfterOccurrences;
  series.occurrences = 10;
  series.unit = u"MONTH"_s;
  EXPECT_EQ(keys(),
            u"Unit=MONTH Interval=1 Occurrences=10 MonthlyMode=DAY_OF_MONTH DayOfMonth=5"_s);
  series.byWeekday = true;
  series.nth = -1;
  series.nthWeekday = 5;
  EXPECT_EQ(
      keys(),
      u"Unit=MONTH Interval=1 Occurrences=10 MonthlyMode=NTH_WEEKDAY Nth=-1 NthWeekday=FRIDAY"_s);
  series.unit = u"NOFIXED"_s;
  EXPECT_EQ(keys(), u""_s);
  EXPECT_TRUE(plan.createRequest({}).noFixedTime && plan.createRequest({}).recurringRoom);
}

TEST(Series, AreReadFromTheirMeeting) {
  data::MeetingModel meeting;
  meeting.isRecurringRoom = true;
  meeting.scheduledStartTime = at("2026-01-05T09:00:00Z");
  meeting.scheduledEndTime = at("2026-01-05T10:00:00Z");
  meeting.hostTzOffsetMinutes = 0;
  meeting.recurrenceUnit = u"WEEK"_s;
  meeting.recurrenceInterval = 2;
  meeting.recurrenceDaysOfWeek = u"mon, tuesday,FRIDAY"_s;
  meeting.recurrenceEndDate = u"someday"_s;
  const MeetingPlan filled(meeting);
  const auto& series = filled.recurrence;
  EXPECT_TRUE(series.on);
  EXPECT_EQ(series.weekDays, QList({2, 5}));
  EXPECT_EQ(series.end, int(ui::RecurrenceEnd::ByDate));
  EXPECT_EQ(series.endDate, QDate(2026, 1, 12));
  MeetingPlan plan = filled;
  plan.recurrence.toggleDay(3);
  const auto sent = plan.updateRequest(filled, {});
  EXPECT_EQ(sent.recurrenceEndRule, u"BY_DATE"_s);
  EXPECT_EQ(sent.recurrenceInterval, 2);
  meeting.noFixedTime = true;
  EXPECT_FALSE(ui::hasChangeableSeries(meeting));

  // Without an end, in a service's other words.
  meeting.noFixedTime = false;
  meeting.recurrenceUnit = meeting.recurrenceEndDate = u""_s;
  meeting.recurrenceOccurrences = 0;
  const MeetingPlan endless(meeting);
  EXPECT_EQ(endless.recurrence.end, int(ui::RecurrenceEnd::Never));
  EXPECT_EQ(endless.recurrence.unit, Recurrence().unit);
}

TEST(MeetingRequests, KeepWithinThePlan) {
  MeetingPlan plan = plannedIn(ClockZone(0));
  EXPECT_EQ(plan.createRequest({}).maxParticipants, 1000);
  EXPECT_EQ(plan.createRequest({.participants = 50}).maxParticipants, 50);
  const auto place = [&](bool cloud, bool local) {
    return plan.createRequest({.cloudRecording = cloud, .localRecording = local}).recordingLocation;
  };
  EXPECT_EQ(place(false, true), u"LOCAL"_s);
  EXPECT_EQ(place(false, false), u"CLOUD"_s);
  plan.options.recordingLocation = u"LOCAL"_s;
  EXPECT_EQ(place(true, false), u"CLOUD"_s);
  EXPECT_EQ(place(true, true), u"LOCAL"_s);
}

TEST(MeetingRequests, ChangeNothingThatNobodyTouched) {
  data::MeetingModel meeting;
  meeting.title = u"Review"_s;
  meeting.isPasswordProtected = true;
  meeting.scheduledStartTime = at("2026-01-05T09:00:00Z");
  meeting.scheduledEndTime = at("2026-01-05T10:00:00Z");
  meeting.hostTzOffsetMinutes = 75;  // no computer's
  const auto changesAfter = [&](auto change) {
    const MeetingPlan filled(meeting);
    MeetingPlan plan = filled;
    change(plan);
    kit::Json changes = plan.updateRequest(filled, {}).toJson();
    for (const auto* always : {"title", "waitingRoomEnabled", "dialInEnabled", "hostVideoOn",
                               "participantVideoOn", "participantScreenShareOn"})
      changes.erase(always);
    return changes.dump();
  };
  const struct {
    std::function<void(MeetingPlan&)> change;
    const char* sent;
  } cases[] = {
      {[](auto&) {}, R"({"isPasswordProtected":true})"},
      {[](auto& plan) { plan.passcode = u"2468"_s; },
       R"({"isPasswordProtected":true,"meetingPassword":"2468"})"},
      {[](auto& plan) { plan.options.secretPasscode = false; }, R"({"isPasswordProtected":false})"},
      {[](auto& plan) { plan.agenda = u" "_s; },
       R"({"description":"","isPasswordProtected":true})"},
      {[](auto& plan) { plan.options.participantAudio = false; },
       R"({"isPasswordProtected":true,"participantAudioOn":false})"},
      {[](auto& plan) { plan.moveTo({2026, 1, 6}); },
       R"({"scheduledStartTime":"2026-01-06T09:00:00.000Z","scheduledEndTime":)"
       R"("2026-01-06T10:00:00.000Z","isPasswordProtected":true,"hostTzOffsetMinutes":75})"},
  };
  for (const auto& one : cases) EXPECT_EQ(changesAfter(one.change), one.sent);
  // One that the service tells goes with its switch.
  meeting.meetingPassword = u"1357"_s;
  EXPECT_EQ(changesAfter([](auto&) {}), R"({"isPasswordProtected":true,"meetingPassword":"1357"})");
}

}  // namespace
