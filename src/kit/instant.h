// A moment in time with microseconds, which also knows whether it is spoken of in UTC or in local
// time.
#pragma once

#include <algorithm>
#include <chrono>
#include <cstdint>
#include <optional>

#include <QDateTime>
#include <QString>

namespace kit {

using Duration = std::chrono::microseconds;

class Instant {
 public:
  constexpr Instant() = default;
  constexpr Instant(std::int64_t microsSinceEpoch, bool utc)
      : micros_(microsSinceEpoch), utc_(utc) {}

  // What others say may be any number: it is cut to the years that can be written.
  static constexpr Instant utcMillis(std::int64_t millis) { return {microsOf(millis), true}; }
  static constexpr Instant localMillis(std::int64_t millis) { return {microsOf(millis), false}; }

  // The calendar's fields, read in UTC or in the local zone. Overflowing fields carry over
  // (day 32 is the next month's first), so whole days can be added across clock changes.
  static Instant utc(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
                     int millisecond = 0);
  static Instant local(int year, int month, int day, int hour = 0, int minute = 0, int second = 0,
                       int millisecond = 0);

  // Strict ISO-8601. A zone ("Z", "+06:00") gives a UTC instant, no zone means local time.
  static std::optional<Instant> parse(QStringView text);

  constexpr std::int64_t micros() const { return micros_; }
  constexpr std::int64_t millis() const {
    return micros_ >= 0 ? micros_ / 1000 : -((-micros_ + 999) / 1000);
  }
  constexpr bool isUtc() const { return utc_; }
  constexpr Instant toUtc() const { return {micros_, true}; }
  constexpr Instant toLocal() const { return {micros_, false}; }

  // In its own zone; QDateTime keeps milliseconds only.
  QDateTime toDateTime() const;

  // "2026-03-01T09:30:00.000Z"; the "Z" stands only behind UTC, microseconds only when there are
  // any.
  QString toIso8601() const;

  bool isBefore(Instant other) const { return micros_ < other.micros_; }
  bool isAfter(Instant other) const { return micros_ > other.micros_; }

  friend constexpr Instant operator+(Instant at, Duration by) {
    return {at.micros_ + by.count(), at.utc_};
  }
  friend constexpr Instant operator-(Instant at, Duration by) {
    return {at.micros_ - by.count(), at.utc_};
  }
  friend constexpr Duration operator-(Instant a, Instant b) {
    return Duration{a.micros_ - b.micros_};
  }

  // Equal instants are the same moment, however it is spoken of.
  friend constexpr bool operator==(Instant a, Instant b) { return a.micros_ == b.micros_; }

 private:
  static constexpr std::int64_t microsOf(std::int64_t millis) {
    constexpr std::int64_t most = 253'402'300'799'999;  // the end of the year 9999
    return std::clamp(millis, -most, most) * 1000;
  }

  std::int64_t micros_ = 0;
  bool utc_ = true;
};

}  // namespace kit
