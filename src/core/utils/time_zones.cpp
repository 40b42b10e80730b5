/*
 * Builds the list of zones to choose from out of a fixed table of city groups, the time's own zone
 * and the names the caller adds. Each table row gives one choice, taking over a wanted name or a
 * matching fixed distance where it can. What no row covers is appended, and the whole list is then
 * sorted by offset at the given moment.
 */
#include "core/utils/time_zones.h"

#include <algorithm>

#include "core/utils/meeting_time_zone.h"

using namespace Qt::StringLiterals;

namespace core {
namespace {

// The first name in `zones` stands for the row when no wanted name belongs to it, so the order
// within a row matters. Names are split at single spaces.
constexpr struct {
  QStringView cities;
  QStringView zones;  // any of them stands for all
} zonesOfCities[] = {
    {u"Midway/Pago Pago", u"Pacific/Pago_Pago Pacific/Midway"},
    {u"Honolulu", u"Pacific/Honolulu"},
    {u"Anchorage", u"America/Anchorage"},
    {u"Los Angeles/Vancouver", u"America/Los_Angeles America/Vancouver"},
    {u"Denver", u"America/Denver"},
    {u"Phoenix", u"America/Phoenix"},
    {u"Chicago", u"America/Chicago"},
    {u"Mexico City", u"America/Mexico_City"},
    {u"New York/Toronto", u"America/New_York America/Toronto"},
    {u"Santiago", u"America/Santiago"},
    {u"Caracas", u"America/Caracas"},
    {u"St. John's", u"America/St_Johns"},
    {u"São Paulo/Buenos Aires", u"America/Sao_Paulo America/Argentina/Buenos_Aires"},
    {u"South Georgia", u"Atlantic/South_Georgia"},
    {u"Azores", u"Atlantic/Azores"},
    {u"London/Lisbon", u"Europe/London Europe/Lisbon"},
    {u"Paris/Berlin", u"Europe/Paris Europe/Berlin"},
    {u"Lagos", u"Africa/Lagos"},
    {u"Cairo", u"Africa/Cairo"},
    {u"Johannesburg", u"Africa/Johannesburg"},
    {u"Moscow/Riyadh/Nairobi", u"Europe/Moscow Asia/Riyadh Africa/Nairobi"},
    {u"Tehran", u"Asia/Tehran"},
    {u"Dubai/Baku", u"Asia/Dubai Asia/Baku"},
    {u"Kabul", u"Asia/Kabul"},
    {u"Karachi/Tashkent", u"Asia/Karachi Asia/Tashkent"},
    {u"New Delhi/Mumbai", u"Asia/Kolkata Asia/Calcutta"},
    {u"Kathmandu", u"Asia/Kathmandu"},
    {u"Dhaka", u"Asia/Dhaka"},
    {u"Astana", u"Asia/Almaty"},
    {u"Yangon", u"Asia/Yangon"},
    {u"Bangkok/Jakarta", u"Asia/Bangkok Asia/Jakarta"},
    {u"Beijing/Singapore/Manila", u"Asia/Shanghai Asia/Singapore Asia/Manila"},
    {u"Tokyo/Seoul", u"Asia/Tokyo Asia/Seoul"},
    {u"Adelaide", u"Australia/Adelaide"},
    {u"Darwin", u"Australia/Darwin"},
    {u"Sydney", u"Australia/Sydney"},
    {u"Brisbane", u"Australia/Brisbane"},
    {u"Nouméa/Honiara", u"Pacific/Noumea Pacific/Guadalcanal"},
    {u"Auckland", u"Pacific/Auckland"},
    {u"Suva", u"Pacific/Fiji"},
    {u"Apia/Nukuʻalofa", u"Pacific/Apia Pacific/Tongatapu"},
};

// A bare distance from Greenwich is the zone of cities that never change their clocks.
bool isSame(const ClockZone& distance, const ClockZone& named, kit::Instant time) {
  // Two samples half a year apart tell summer time. In January +60 minutes fits Paris, but not at
  // the second sample, where Paris has +120; Lagos fits both.
  constexpr auto halfYear = std::chrono::hours(24 * 182);
  return distance.offsetMinutesAt(time) == named.offsetMinutesAt(time) &&
         distance.offsetMinutesAt(time) == named.offsetMinutesAt(time + halfYear);
}

}  // namespace

QString offsetText(int minutes) {
  const int size = std::abs(minutes);
  // The sign comes from `minutes`, not from the quotient, which would lose it below one hour: -30
  // gives "-0:30".
  const QString hours = (minutes < 0 ? u'-' : u'+') + QString::number(size / 60);
  return size % 60 == 0 ? hours : hours + u":%1"_s.arg(size % 60, 2, 10, QChar(u'0'));
}

QString deviceZoneText(kit::Instant time) {
  return u"GMT"_s + offsetText(time.toLocal().toDateTime().offsetFromUtc() / 60);
}

QList<ZoneChoice> zoneChoices(const ZonedTime& time, const QStringList& others) {
  QList<ZoneChoice> choices;
  const auto add = [&](const ClockZone& zone, const QString& cities) {
    const QString offset = u"GMT("_s + offsetText(zone.offsetMinutesAt(time.instant())) + u')';
    choices += {zone, cities.isEmpty() ? offset : offset + u", "_s + cities};
  };
  const auto& own = time.zone();
  QStringList named = others;
  // The own zone goes first because the search below takes the first match. With Europe/Berlin as
  // own and Europe/Paris among the others, their common row carries Berlin.
  if (own.id()) named.prepend(*own.id());
  named.removeDuplicates();
  bool hasOwn = own.id().has_value();
  for (const auto& [cities, zones] : zonesOfCities) {
    const QStringList ids = zones.toString().split(u' ');
    const auto known =
        std::ranges::find_if(named, [&](const auto& id) { return ids.contains(id); });
    auto zone = ClockZone::of(known == named.end() ? ids.first() : *known, std::nullopt);
    // All names of this row are dropped, not just the one taken, so that what remains in `named`
    // belongs to no row and gets a choice of its own below.
    named.removeIf([&](const auto& id) { return ids.contains(id); });
    // A fixed distance goes into the first row that fits and keeps its own value there, so that a
    // choice equal to the time's zone can be found in the list.
    if (!hasOwn && isSame(own, zone, time.instant())) {
      zone = own;
      hasOwn = true;
    }
    add(zone, cities.toString());
  }
  for (const auto& id : std::as_const(named))
    add(ClockZone::of(id, std::nullopt), MeetingTimeZone::city(id));
  // A fixed distance that fitted no row is shown by its offset alone.
  if (!hasOwn) add(own, {});
  // Stable, so that choices with equal offsets stay in table order, with the appended ones behind
  // them.
  std::ranges::stable_sort(choices, {}, [&](const ZoneChoice& choice) {
    return choice.zone.offsetMinutesAt(time.instant());
  });
  return choices;
}

}  // namespace core
