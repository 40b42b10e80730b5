#include "core/utils/time_zones.h"

#include <algorithm>

using namespace Qt::StringLiterals;

namespace core {
namespace {

constexpr TimeZoneOption zoneOptions[] = {
    {-660, u"Midway/Pago Pago"},
    {-600, u"Honolulu"},
    {-540, u"Anchorage"},
    {-480, u"Los Angeles/Vancouver"},
    {-420, u"Denver/Phoenix"},
    {-360, u"Chicago/Mexico City"},
    {-300, u"New York/Toronto"},
    {-240, u"Santiago/Caracas"},
    {-210, u"St. John's"},
    {-180, u"São Paulo/Buenos Aires"},
    {-120, u"South Georgia"},
    {-60, u"Azores"},
    {0, u"London/Lisbon"},
    {60, u"Paris/Berlin/Lagos"},
    {120, u"Cairo/Johannesburg"},
    {180, u"Moscow/Riyadh/Nairobi"},
    {210, u"Tehran"},
    {240, u"Dubai/Baku"},
    {270, u"Kabul"},
    {300, u"Karachi/Tashkent"},
    {330, u"New Delhi/Mumbai"},
    {345, u"Kathmandu"},
    {360, u"Dhaka/Astana"},
    {390, u"Yangon"},
    {420, u"Bangkok/Jakarta"},
    {480, u"Beijing/Singapore/Manila"},
    {540, u"Tokyo/Seoul"},
    {570, u"Adelaide/Darwin"},
    {600, u"Sydney/Brisbane"},
    {660, u"Nouméa/Honiara"},
    {720, u"Auckland/Suva"},
    {780, u"Apia/Nukuʻalofa"},
};

}  // namespace

QString TimeZoneOption::formatOffset(int minutes) {
  const int size = std::abs(minutes);
  const QString hours = (minutes < 0 ? u'-' : u'+') + QString::number(size / 60);
  return size % 60 == 0 ? hours : hours + u":%1"_s.arg(size % 60, 2, 10, QChar(u'0'));
}

QString TimeZoneOption::label() const {
  return u"GMT("_s + formatOffset(offsetMinutes) + u"), "_s + cities.toString();
}

std::span<const TimeZoneOption> timeZoneOptions() { return zoneOptions; }

QString timeZoneLabel(int offsetMinutes) {
  const auto* option =
      std::ranges::find(zoneOptions, offsetMinutes, &TimeZoneOption::offsetMinutes);
  return option != std::end(zoneOptions)
             ? option->label()
             : u"GMT("_s + TimeZoneOption::formatOffset(offsetMinutes) + u')';
}

}  // namespace core
