#include "core/utils/zoned_time.h"

#include "core/utils/meeting_time_zone.h"

using namespace std::chrono_literals;

namespace core {
namespace {

// No clock on earth is further from Greenwich; more than that is nonsense from outside.
constexpr int furthestMinutes = 14 * 60;

kit::Instant momentOf(QDate day, QTime clock, const ClockZone& zone) {
  const auto asIfUtc = kit::Instant::utcMillis(QDateTime(day, clock, Qt::UTC).toMSecsSinceEpoch());
  // The clocks may be set anew around that time: one of the two offsets then fits, or both, or, for
  // a reading that they skip, none.
  const auto momentWith = [&](int offset) { return asIfUtc - std::chrono::minutes(offset); };
  const int before = zone.offsetMinutesAt(asIfUtc - 24h);
  const int after = zone.offsetMinutesAt(asIfUtc + 24h);
  const auto fits = [&](int offset) { return zone.offsetMinutesAt(momentWith(offset)) == offset; };
  return fits(after) && !fits(before) ? momentWith(after) : momentWith(before);
}

}  // namespace

ClockZone::ClockZone() : id_(MeetingTimeZone::deviceZone()) {}

ClockZone ClockZone::of(const std::optional<QString>& id, std::optional<int> offsetMinutes) {
  ClockZone zone;
  if (MeetingTimeZone::isKnown(id))
    zone.id_ = id;
  else if (offsetMinutes && *offsetMinutes >= -furthestMinutes && *offsetMinutes <= furthestMinutes)
    zone = ClockZone(*offsetMinutes);
  return zone;
}

int ClockZone::offsetMinutesAt(kit::Instant time) const {
  return id_ ? MeetingTimeZone::offsetMinutesOn(id_, time) : offsetMinutes_;
}

ZonedTime::ZonedTime(kit::Instant time, ClockZone zone)
    : instant_(time.toUtc()), zone_(std::move(zone)) {}

ZonedTime::ZonedTime(QDate day, QTime clock, ClockZone zone)
    : instant_(momentOf(day, clock, zone)), zone_(std::move(zone)) {}

QDateTime ZonedTime::reading() const {
  return (instant_ + std::chrono::minutes(offsetMinutes())).toDateTime();
}

ZonedTime ZonedTime::onDay(QDate day) const {
  return day == this->day() ? *this : ZonedTime(day, clock(), zone_);
}

ZonedTime ZonedTime::atClock(QTime clock) const {
  const QTime now = this->clock();
  const bool same = clock.hour() == now.hour() && clock.minute() == now.minute();
  return same ? *this : ZonedTime(day(), clock, zone_);
}

ZonedTime ZonedTime::inZone(const ClockZone& zone) const {
  return zone == zone_ ? *this : ZonedTime(day(), clock(), zone);
}

}  // namespace core
