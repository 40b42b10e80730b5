#include "core/utils/meeting_time_zone.h"

#include <map>

#include <unicode/timezone.h>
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

// Those that places have today.
const QSet<QByteArray>& presentNames() {
  static const auto names = [] {
    QSet<QByteArray> names;
    // The others are mere distances ("UTC+03:00") and, in newer Qt, files like "localtime".
    for (const auto& id : QTimeZone::availableTimeZoneIds())
      if (id.contains('/') || id == "UTC") names += id;
    return names;
  }();
  return names;
}

// Computers and browsers keep former names for years ("Europe/Kiev", "US/Eastern"), or have one of
// no place ("EST5EDT"). The Unicode library knows them all. The toolkit, asked for any name, would
// also take a path or a rule for one. Invalid when there is no such zone.
QTimeZone zoneNamed(const QString& id) {
  const QByteArray name = id.toUtf8();
  if (presentNames().contains(name)) return QTimeZone(name);
  const auto former = icu::UnicodeString::fromUTF8(name.toStdString());
  for (int i = 0; i < icu::TimeZone::countEquivalentIDs(former); ++i) {
    std::string same;
    icu::TimeZone::getEquivalentID(former, i).toUTF8String(same);
    if (const auto present = QByteArray::fromStdString(same); presentNames().contains(present))
      return QTimeZone(present);
  }
  char region[4];
  UErrorCode status = U_ZERO_ERROR;
  icu::TimeZone::getRegion(former, region, sizeof region, status);
  return U_SUCCESS(status) ? QTimeZone(name) : QTimeZone();
}

}  // namespace

QString MeetingTimeZone::deviceZone() {
  const QString id = QString::fromUtf8(QTimeZone::systemTimeZoneId());
  return isKnown(id) ? id : u"UTC"_s;
}

bool MeetingTimeZone::isKnown(const std::optional<QString>& id) {
  return id && zoneNamed(*id).isValid();
}

int MeetingTimeZone::offsetMinutesOn(const std::optional<QString>& id, kit::Instant time) {
  QTimeZone zone = id ? zoneNamed(*id) : QTimeZone();
  if (!zone.isValid()) zone = zoneNamed(deviceZone());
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
