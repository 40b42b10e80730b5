#include "kit/instant.h"

#include <QTimeZone>

namespace kit {
namespace {

constexpr std::int64_t microsPerSecond = 1'000'000;

// Days since 1970-01-01 of a date in the Gregorian calendar, for any year.
constexpr std::int64_t daysFromCivil(std::int64_t year, int month, int day) {
  year -= month <= 2;
  const std::int64_t era = (year >= 0 ? year : year - 399) / 400;
  const auto yearOfEra = year - era * 400;
  const auto dayOfYear = (153 * (month + (month > 2 ? -3 : 9)) + 2) / 5 + day - 1;
  return era * 146097 + yearOfEra * 365 + yearOfEra / 4 - yearOfEra / 100 + dayOfYear - 719468;
}

std::int64_t secondsFromFields(int year, int month, int day, int hour, int minute, int second) {
  const int months = month - 1;
  const int years = months >= 0 ? months / 12 : (months - 11) / 12;
  const auto days = daysFromCivil(year + years, months - years * 12 + 1, 1) + day - 1;
  return days * 86400 + hour * 3600LL + minute * 60LL + second;
}

// Where the local clock shows these seconds; inside a gap of the clock, the moment after it.
std::int64_t localToUtcSeconds(std::int64_t localSeconds) {
  const auto fields = QDateTime::fromSecsSinceEpoch(localSeconds, Qt::UTC);
  return QDateTime(fields.date(), fields.time(), Qt::LocalTime).toSecsSinceEpoch();
}

// Reads fixed-width numbers from the front of a text.
class Reader {
 public:
  explicit Reader(QStringView text) : rest_(text) {}

  bool atEnd() const { return rest_.isEmpty(); }
  bool skip(char16_t c) {
    if (rest_.isEmpty() || rest_.front() != c) return false;
    rest_ = rest_.sliced(1);
    return true;
  }
  bool digitsFollow(qsizetype count) const {
    if (rest_.size() < count) return false;
    for (qsizetype i = 0; i < count; ++i)
      if (rest_[i] < u'0' || rest_[i] > u'9') return false;
    return true;
  }
  std::optional<int> number(qsizetype digits) {
    if (!digitsFollow(digits)) return std::nullopt;
    int value = 0;
    for (qsizetype i = 0; i < digits; ++i) value = value * 10 + (rest_[i].unicode() - u'0');
    rest_ = rest_.sliced(digits);
    return value;
  }

 private:
  QStringView rest_;
};

// The digits behind the seconds' point; those past the sixth are dropped.
std::optional<int> readFraction(Reader& in) {
  if (!in.digitsFollow(1)) return std::nullopt;
  int micros = 0;
  int digits = 0;
  for (; in.digitsFollow(1); ++digits) {
    const int digit = *in.number(1);
    if (digits < 6) micros = micros * 10 + digit;
  }
  for (; digits < 6; ++digits) micros *= 10;
  return micros;
}

struct TimeOfDay {
  int hour = 0, minute = 0, second = 0, micros = 0;
};

std::optional<TimeOfDay> readTime(Reader& in) {
  TimeOfDay time;
  const auto hour = in.number(2);
  if (!hour) return std::nullopt;
  time.hour = *hour;
  const bool colons = in.skip(u':');
  if (!colons && !in.digitsFollow(2)) return time;
  const auto minute = in.number(2);
  if (!minute) return std::nullopt;
  time.minute = *minute;
  if (colons ? !in.skip(u':') : !in.digitsFollow(2)) return time;
  const auto second = in.number(2);
  if (!second) return std::nullopt;
  time.second = *second;
  if (in.skip(u'.') || in.skip(u',')) {
    const auto micros = readFraction(in);
    if (!micros) return std::nullopt;
    time.micros = *micros;
  }
  return time;
}

// Seconds east of UTC; none when no zone is written. False when what follows is no zone.
bool readZone(Reader& in, std::optional<int>& offset) {
  in.skip(u' ');
  if (in.atEnd()) return true;
  if (in.skip(u'Z') || in.skip(u'z')) {
    offset = 0;
    return in.atEnd();
  }
  const int sign = in.skip(u'-') ? -1 : in.skip(u'+') ? 1 : 0;
  const auto hours = in.number(2);
  if (sign == 0 || !hours) return false;
  int minutes = 0;
  if (!in.atEnd()) {
    in.skip(u':');
    const auto read = in.number(2);
    if (!read) return false;
    minutes = *read;
  }
  offset = sign * (*hours * 3600 + minutes * 60);
  return in.atEnd();
}

}  // namespace

Instant Instant::utc(int year, int month, int day, int hour, int minute, int second,
                     int millisecond) {
  return {secondsFromFields(year, month, day, hour, minute, second) * microsPerSecond +
              millisecond * 1000LL,
          true};
}

Instant Instant::local(int year, int month, int day, int hour, int minute, int second,
                       int millisecond) {
  const auto seconds = localToUtcSeconds(secondsFromFields(year, month, day, hour, minute, second));
  return {seconds * microsPerSecond + millisecond * 1000LL, false};
}

std::optional<Instant> Instant::parse(QStringView text) {
  Reader in(text);
  const int sign = in.skip(u'-') ? -1 : (in.skip(u'+'), 1);
  const auto year = in.number(4);
  const bool dashes = in.skip(u'-');
  const auto month = in.number(2);
  if (!year || !month || (dashes && !in.skip(u'-'))) return std::nullopt;
  const auto day = in.number(2);
  if (!day) return std::nullopt;

  TimeOfDay time;
  std::optional<int> offset;
  if (!in.atEnd()) {
    if (!in.skip(u'T') && !in.skip(u't') && !in.skip(u' ')) return std::nullopt;
    const auto read = readTime(in);
    if (!read || !readZone(in, offset)) return std::nullopt;
    time = *read;
  }
  const auto seconds =
      secondsFromFields(sign * *year, *month, *day, time.hour, time.minute, time.second);
  if (offset) return Instant{(seconds - *offset) * microsPerSecond + time.micros, true};
  return Instant{localToUtcSeconds(seconds) * microsPerSecond + time.micros, false};
}

QDateTime Instant::toDateTime() const {
  return QDateTime::fromMSecsSinceEpoch(millis(), utc_ ? Qt::UTC : Qt::LocalTime);
}

QString Instant::toIso8601() const {
  const auto fields = toDateTime();
  QString text = fields.toString(u"yyyy-MM-ddTHH:mm:ss.zzz");
  if (const auto rest = micros_ - millis() * 1000; rest != 0)
    text += QString::number(rest).rightJustified(3, u'0');
  if (utc_) text += u'Z';
  return text;
}

}  // namespace kit
