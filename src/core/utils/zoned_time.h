// A moment and the clock it is read by: what a form shows and changes when somebody plans a meeting
// for people in another zone.
#pragma once

#include <optional>

#include "kit/instant.h"

namespace core {

// A named zone, whose clocks know summer time, or a fixed distance from Greenwich.
class ClockZone {
 public:
  // That of this device.
  ClockZone();
  explicit ClockZone(int offsetMinutes) : offsetMinutes_(offsetMinutes) {}
  // As a meeting or a person's settings have it: by name when it is known, else by distance.
  static ClockZone of(const std::optional<QString>& id, std::optional<int> offsetMinutes);

  const std::optional<QString>& id() const { return id_; }
  int offsetMinutesAt(kit::Instant time) const;

  friend bool operator==(const ClockZone&, const ClockZone&) = default;

 private:
  std::optional<QString> id_;
  int offsetMinutes_ = 0;  // without a name
};

// Keeps the moment, not the reading: a form that changes nothing saves exactly what it got, also in
// the hour that autumn has twice.
class ZonedTime {
 public:
  explicit ZonedTime(kit::Instant time, ClockZone zone = {});
  // A reading that the clocks skip in spring means the one an hour later, one that they show twice
  // the first.
  ZonedTime(QDate day, QTime clock, ClockZone zone);

  kit::Instant instant() const { return instant_; }
  const ClockZone& zone() const { return zone_; }
  int offsetMinutes() const { return zone_.offsetMinutesAt(instant_); }
  QDate day() const { return reading().date(); }
  QTime clock() const { return reading().time(); }

  // The same reading otherwise, on another day, at another hour, or on the clocks of another zone.
  ZonedTime onDay(QDate day) const;
  ZonedTime atClock(QTime clock) const;  // to the minute
  ZonedTime inZone(const ClockZone& zone) const;

  friend bool operator==(const ZonedTime&, const ZonedTime&) = default;

 private:
  QDateTime reading() const;

  kit::Instant instant_;
  ClockZone zone_;
};

}  // namespace core
