#include "core/utils/time_zones.h"

#include "core/utils/meeting_time_zone.h"
#include "core/utils/zoned_time.h"
#include "testing/device_in.h"
#include "testing/testing.h"

using namespace core;
using namespace std::chrono_literals;
using namespace Qt::StringLiterals;
using testing_kit::DeviceIn;

namespace {

kit::Instant at(const QString& utc) { return *kit::Instant::parse(utc); }

QDateTime read(const ZonedTime& time) { return {time.day(), time.clock(), Qt::UTC}; }

// A choice that names cities has their clocks, on whatever day.
TEST(TimeZones, ChoicesStandForTheCitiesTheyName) {
  const DeviceIn device("Asia/Kathmandu");
  const auto winter = at(u"2026-01-15T12:00:00Z"_s), summer = at(u"2026-07-15T12:00:00Z"_s);
  const auto named = [](const QString& id) { return ClockZone::of(id, std::nullopt); };
  const auto labelOf = [](const ClockZone& zone, kit::Instant time) {
    QStringList labels;
    for (const auto& choice : zoneChoices(ZonedTime(time, zone), {u"Europe/Berlin"_s}))
      if (choice.zone == zone) labels += choice.label;
    return labels.join(u" and "_s);
  };
  const struct {
    ClockZone zone;
    QString inWinter, inSummer;
  } cases[] = {
      {named(u"America/New_York"_s), u"GMT(-5), New York/Toronto"_s,
       u"GMT(-4), New York/Toronto"_s},
      {named(u"Europe/Berlin"_s), u"GMT(+1), Paris/Berlin"_s, u"GMT(+2), Paris/Berlin"_s},
      {named(u"Africa/Lagos"_s), u"GMT(+1), Lagos"_s, u"GMT(+1), Lagos"_s},
      {named(u"Europe/Oslo"_s), u"GMT(+1), Oslo"_s, u"GMT(+2), Oslo"_s},
      // A mere distance is that of cities which never change their clocks.
      {ClockZone(330), u"GMT(+5:30), New Delhi/Mumbai"_s, u"GMT(+5:30), New Delhi/Mumbai"_s},
      {ClockZone(780), u"GMT(+13), Apia/Nukuʻalofa"_s, u"GMT(+13), Apia/Nukuʻalofa"_s},
      {ClockZone(-210), u"GMT(-3:30)"_s, u"GMT(-3:30)"_s},
      {ClockZone(-570), u"GMT(-9:30)"_s, u"GMT(-9:30)"_s},
      {ClockZone(75), u"GMT(+1:15)"_s, u"GMT(+1:15)"_s},
      {ClockZone(-5), u"GMT(-0:05)"_s, u"GMT(-0:05)"_s}};
  for (const auto& [zone, inWinter, inSummer] : cases) {
    EXPECT_EQ(labelOf(zone, winter), inWinter);
    EXPECT_EQ(labelOf(zone, summer), inSummer);
  }
  for (const auto& time : {winter, summer}) {
    QSet<QString> labels;
    const auto choices = zoneChoices(ZonedTime(time, named(u"Europe/Paris"_s)));
    for (const auto& choice : choices) labels += choice.label;
    EXPECT_EQ(labels.size(), choices.size());
    EXPECT_TRUE(std::ranges::is_sorted(
        choices, {}, [&](const auto& choice) { return choice.zone.offsetMinutesAt(time); }));
  }
}

TEST(TimeZones, NamesAreLabelledWithTheOffsetOfTheDay) {
  const DeviceIn device("Asia/Kathmandu");
  const auto winter = at(u"2026-01-15T12:00:00Z"_s), summer = at(u"2026-07-15T12:00:00Z"_s);
  const struct {
    QString zone, inWinter, inSummer;
  } cases[] = {{u"Asia/Kolkata"_s, u"(GMT+5:30) Kolkata"_s, u"(GMT+5:30) Kolkata"_s},
               {u"America/Los_Angeles"_s, u"(GMT-8:00) Los Angeles"_s, u"(GMT-7:00) Los Angeles"_s},
               {u"America/Sao_Paulo"_s, u"(GMT-3:00) Sao Paulo"_s, u"(GMT-3:00) Sao Paulo"_s},
               {u"UTC"_s, u"(GMT+0:00) UTC"_s, u"(GMT+0:00) UTC"_s},
               // An unknown one has the device's clocks and keeps its name.
               {u"Moon/Tycho_Base"_s, u"(GMT+5:45) Tycho Base"_s, u"(GMT+5:45) Tycho Base"_s}};
  for (const auto& [zone, inWinter, inSummer] : cases) {
    EXPECT_EQ(MeetingTimeZone::label(zone, winter), inWinter);
    EXPECT_EQ(MeetingTimeZone::label(zone, summer), inSummer);
  }
  const auto zones = MeetingTimeZone::pickerZones(winter);
  EXPECT_EQ(zones.size(), 27);
  EXPECT_EQ(zones.first(), u"Pacific/Midway"_s);
  EXPECT_LT(zones.indexOf(u"UTC"_s), zones.indexOf(u"Europe/London"_s));
  EXPECT_GT(MeetingTimeZone::pickerZones(summer).indexOf(u"Europe/London"_s),
            MeetingTimeZone::pickerZones(summer).indexOf(u"Atlantic/Azores"_s));
}

TEST(TimeZones, OnlyNamesOfTheWorldsListAreKnown) {
  EXPECT_TRUE(MeetingTimeZone::isKnown(u"UTC"_s));
  EXPECT_TRUE(MeetingTimeZone::isKnown(u"America/Argentina/Buenos_Aires"_s));
  for (const auto& id :
       {u""_s, u"UTC+03:00"_s, u"UTC+3"_s, u"europe/london"_s, u"../../../etc/localtime"_s,
        u"localtime"_s, u"Mars"_s, u"CET-1CEST,M3.5.0,M10.5.0/3"_s})
    EXPECT_FALSE(MeetingTimeZone::isKnown(id)) << id.toStdString();
  EXPECT_FALSE(MeetingTimeZone::isKnown(std::nullopt));
  EXPECT_EQ((DeviceIn("Asia/Tokyo"), MeetingTimeZone::deviceZone()), u"Asia/Tokyo"_s);
  EXPECT_EQ((DeviceIn("Nowhere/Land"), MeetingTimeZone::deviceZone()), u"UTC"_s);
}

// Computers, browsers and services have names for years that no list offers any more.
TEST(TimeZones, FormerNamesHaveTheirClocks) {
  const struct {
    const char* name;
    int inWinter, inSummer;
  } cases[] = {{"Europe/Kiev", 120, 180},
               {"Asia/Calcutta", 330, 330},
               {"US/Eastern", -300, -240},
               {"EST5EDT", -300, -240},
               {"CET", 60, 120},
               {"Japan", 540, 540},
               {"Mexico/General", -360, -360},
               {"Etc/GMT+3", -180, -180},
               {"GMT", 0, 0}};
  for (const auto& [name, inWinter, inSummer] : cases) {
    SCOPED_TRACE(name);
    const DeviceIn device(name);
    const ClockZone zone;
    EXPECT_EQ(zone.id(), QString::fromLatin1(name)) << "as the device says it to the service";
    EXPECT_EQ(zone.offsetMinutesAt(at(u"2026-01-15T12:00:00Z"_s)), inWinter);
    EXPECT_EQ(zone.offsetMinutesAt(at(u"2026-07-15T12:00:00Z"_s)), inSummer);
  }
}

// What is typed in a zone is the right moment, and reads the same when it is opened again, wherever
// the device stands.
TEST(ZonedTimes, WhatIsTypedIsWhatIsRead) {
  const struct {
    QString zone;
    int offset;  // for those without a name
    QString typed, moment;
  } cases[] = {
      {u"Asia/Kolkata"_s, 0, u"2026-03-02T10:00:00"_s, u"2026-03-02T04:30:00Z"_s},
      {u"Asia/Kathmandu"_s, 0, u"2026-03-01T00:15:00"_s, u"2026-02-28T18:30:00Z"_s},
      {{}, 345, u"2028-02-29T23:59:00"_s, u"2028-02-29T18:14:00Z"_s},
      {{}, -210, u"2026-12-31T22:00:00"_s, u"2027-01-01T01:30:00Z"_s},
      {u"Australia/Lord_Howe"_s, 0, u"2026-04-05T03:00:00"_s, u"2026-04-04T16:30:00Z"_s},
      // Planned in winter for summer, and the other way round.
      {u"America/New_York"_s, 0, u"2026-07-01T09:00:00"_s, u"2026-07-01T13:00:00Z"_s},
      {u"America/New_York"_s, 0, u"2026-12-01T09:00:00"_s, u"2026-12-01T14:00:00Z"_s},
      // The mornings around the change.
      {u"Europe/Berlin"_s, 0, u"2026-03-29T01:59:00"_s, u"2026-03-29T00:59:00Z"_s},
      {u"Europe/Berlin"_s, 0, u"2026-03-29T03:00:00"_s, u"2026-03-29T01:00:00Z"_s},
      {u"Europe/Berlin"_s, 0, u"2026-10-25T02:30:00"_s, u"2026-10-25T00:30:00Z"_s},
      {u"Europe/Berlin"_s, 0, u"2026-10-25T03:00:00"_s, u"2026-10-25T02:00:00Z"_s},
  };
  for (const char* device : {"UTC", "Pacific/Auckland", "America/St_Johns"}) {
    const DeviceIn there(device);
    for (const auto& [name, offset, typed, moment] : cases) {
      SCOPED_TRACE((name + u' ' + typed).toStdString() + " from " + device);
      const auto reading = at(typed + u'Z').toDateTime();
      const auto zone = ClockZone::of(name, offset);
      const ZonedTime time(reading.date(), reading.time(), zone);
      EXPECT_EQ(time.instant().toIso8601(), at(moment).toIso8601());
      // As the service gives it back, with the zone's name and without.
      EXPECT_EQ(read(ZonedTime(time.instant(), zone)), reading);
      EXPECT_EQ(read(ZonedTime(time.instant(), ClockZone::of({}, time.offsetMinutes()))), reading);
    }
  }
}

TEST(ZonedTimes, AnotherDayKeepsTheHour) {
  const ClockZone berlin = ClockZone::of(u"Europe/Berlin"_s, {});
  const ZonedTime friday(QDate(2026, 3, 27), QTime(9, 30), berlin);
  // Over the weekend the clocks change.
  const auto monday = friday.onDay(QDate(2026, 3, 30));
  EXPECT_EQ(monday.clock(), QTime(9, 30));
  EXPECT_EQ(monday.instant() - friday.instant(), kit::Duration(71h));
  EXPECT_EQ(monday.offsetMinutes(), 120);
  // The same reading in another zone is another moment.
  const auto delhi = monday.inZone(ClockZone(330));
  EXPECT_EQ(read(delhi), read(monday));
  EXPECT_EQ(delhi.instant().toIso8601(), u"2026-03-30T04:00:00.000Z"_s);
  // An hour that does not exist is the one after it.
  EXPECT_EQ(monday.onDay(QDate(2026, 3, 29)).atClock(QTime(2, 30)).clock(), QTime(3, 30));
}

TEST(ZonedTimes, WhatIsNotChangedStaysTheSameMoment) {
  const ClockZone berlin = ClockZone::of(u"Europe/Berlin"_s, {});
  // The second 02:30 of that night, with seconds.
  const ZonedTime second(at(u"2026-10-25T01:30:20Z"_s), berlin);
  EXPECT_EQ(second.clock(), QTime(2, 30, 20));
  EXPECT_EQ(second.onDay(second.day()).atClock(QTime(2, 30)).inZone(berlin), second);
}

TEST(ZonedTimes, NonsenseFromOutsideCountsAsTheDevicesZone) {
  const DeviceIn device("Asia/Dhaka");
  EXPECT_EQ(ClockZone::of(u"Moon"_s, 100000), ClockZone());
  EXPECT_EQ(ClockZone::of({}, {}).id(), u"Asia/Dhaka"_s);
  EXPECT_EQ(ClockZone::of(u"Moon"_s, -300), ClockZone(-300));
}

}  // namespace
