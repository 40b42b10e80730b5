#include "core/utils/server_time.h"

#include <algorithm>

namespace core {
namespace {

kit::Duration serverClockOffset{0};

// "+06:00" or "-0500" at the end.
bool endsWithOffset(QStringView text) {
  const auto isDigits = [](QStringView part) {
    return part.size() == 2 &&
           std::ranges::all_of(part, [](QChar c) { return c >= u'0' && c <= u'9'; });
  };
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
  serverClockOffset = kit::Instant::localMillis(serverMillis) - clock.now();
}

kit::Instant serverNow(const kit::Clock& clock) { return clock.now() + serverClockOffset; }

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
