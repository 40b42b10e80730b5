/*
 * Keeps one offset for the whole process between the steady clock and the service's time, and
 * reads the service's time stamps. Exact milliseconds replace the offset, while the dates of
 * answers only shift it when they jump. serverNow() adds it to the steady clock.
 */
#include "core/utils/server_time.h"

#include <algorithm>

#include <QLocale>

namespace core {
namespace {

kit::Duration serverClockOffset{0};
// The same by the dates of the answers, which tell whole seconds and were on their way for a while.
std::optional<kit::Duration> dateAhead;
constexpr kit::Duration dateIsVague = std::chrono::seconds(5);

// "+06:00" or "-0500" at the end.
bool endsWithOffset(QStringView text) {
  const auto isDigits = [](QStringView part) {
    return part.size() == 2 &&
           std::ranges::all_of(part, [](QChar c) { return c >= u'0' && c <= u'9'; });
  };
  // A bare date is not mistaken for an offset: in "2026-03-01" the two characters before "-01" are
  // "3-", not digits.
  if (!isDigits(text.last(std::min<qsizetype>(2, text.size())))) return false;
  text.chop(2);
  if (text.endsWith(u':')) text.chop(1);
  if (!isDigits(text.last(std::min<qsizetype>(2, text.size())))) return false;
  text.chop(2);
  return text.endsWith(u'+') || text.endsWith(u'-');
}

}  // namespace

void updateServerClockOffset(std::int64_t serverMillis, const kit::Clock& clock) {
  if (serverMillis <= 0) return;
  serverClockOffset = kit::Instant::localMillis(serverMillis) - clock.steadyNow();
}

void hearServerDate(const QString& date, const kit::Clock& clock) {
  QDateTime heard =
      QLocale::c().toDateTime(date, QStringLiteral("ddd, dd MMM yyyy hh:mm:ss 'GMT'"));
  if (!heard.isValid()) return;
  heard.setTimeSpec(Qt::UTC);
  const auto ahead = kit::Instant::localMillis(heard.toMSecsSinceEpoch()) - clock.steadyNow();
  // Measured against the last date that was kept, so a constant lag of the dates cancels out. With
  // 10 s kept, 12 s changes nothing, but 20 s adds 10 s to the offset.
  const auto moved = ahead - dateAhead.value_or(serverClockOffset);
  const bool isNews = moved > dateIsVague || moved < -dateIsVague;
  if (isNews) serverClockOffset += moved;
  // A small move must not replace the kept date, or a slow drift would never add up to five
  // seconds.
  if (isNews || !dateAhead) dateAhead = ahead;
}

kit::Instant serverNow(const kit::Clock& clock) { return clock.steadyNow() + serverClockOffset; }

std::optional<kit::Instant> parseServerTime(const QString& text) {
  if (text.isEmpty()) return std::nullopt;
  const bool zoned = text.endsWith(u'Z') || endsWithOffset(text);
  const auto instant = zoned ? kit::Instant::parse(text) : kit::Instant::parse(text + u'Z');
  if (!instant) return std::nullopt;
  return instant->toLocal();
}

std::optional<kit::Instant> parseServerTime(const kit::Json& value) {
  if (!value.is_string()) return std::nullopt;
  return parseServerTime(value.get<QString>());
}

}  // namespace core
