#include "core/utils/meeting_time_zone.h"

#include <map>

#include <QTimeZone>

using namespace Qt::StringLiterals;

namespace core {
namespace {

constexpr QStringView offeredZones[] = {
    u"Pacific/Midway",   u"America/Los_Angeles", u"America/Denver",   u"America/Chicago",
    u"America/New_York", u"America/Sao_Paulo",   u"Atlantic/Azores",  u"UTC",
    u"Europe/London",    u"Europe/Paris",        u"Europe/Berlin",    u"Europe/Istanbul",
    u"Europe/Moscow",    u"Asia/Dubai",          u"Asia/Karachi",     u"Asia/Kolkata",
    u"Asia/Kathmandu",   u"Asia/Dhaka",          u"Asia/Yangon",      u"Asia/Bangkok",
    u"Asia/Singapore",   u"Asia/Shanghai",       u"Asia/Tokyo",       u"Asia/Seoul",
    u"Australia/Perth",  u"Australia/Sydney",    u"Pacific/Auckland",
};

}  // namespace

QString MeetingTimeZone::deviceZone() {
  const QString id = QString::fromUtf8(QTimeZone::systemTimeZoneId());
  return isKnown(id) ? id : u"UTC"_s;
}

bool MeetingTimeZone::isKnown(const std::optional<QString>& id) {
  // "UTC+03:00" and the like are no names of a zone.
  return id && !id->isEmpty() && !id->startsWith(u"UTC+") && !id->startsWith(u"UTC-") &&
         QTimeZone::isTimeZoneIdAvailable(id->toUtf8());
}

int MeetingTimeZone::offsetMinutesOn(const std::optional<QString>& id, kit::Instant time) {
  const QTimeZone zone((isKnown(id) ? *id : deviceZone()).toUtf8());
  return zone.offsetFromUtc(time.toUtc().toDateTime()) / 60;
}

QString MeetingTimeZone::city(const QString& id) {
  return id.section(u'/', -1).replace(u'_', u' ');
}

QString MeetingTimeZone::label(const QString& id, kit::Instant now) {
  const int offset = offsetMinutesOn(id, now);
  const QTime size = QTime(0, 0).addSecs(std::abs(offset) * 60);
  return (offset < 0 ? u"(GMT-"_s : u"(GMT+"_s) + size.toString(u"h:mm"_s) + u") "_s + city(id);
}

QStringList MeetingTimeZone::pickerZones(kit::Instant now) {
  std::multimap<int, QString> fromWest;
  for (const auto offered : offeredZones)
    if (const QString id = offered.toString(); isKnown(id))
      fromWest.emplace(offsetMinutesOn(id, now), id);
  QStringList zones;
  for (const auto& [offset, id] : fromWest) zones << id;
  return zones;
}

}  // namespace core
