// The named time zones of the world ("Asia/Kolkata"), with their summer times.
#pragma once

#include <optional>

#include <QStringList>

#include "kit/instant.h"

namespace core {

struct MeetingTimeZone {
  // That of this device; "UTC" when it has none that is known.
  static QString deviceZone();
  static bool isKnown(const std::optional<QString>& id);
  // Minutes east of Greenwich at that moment; unknown zones count as the device's.
  static int offsetMinutesOn(const std::optional<QString>& id, kit::Instant time);
  static QString city(const QString& id);
  // "(GMT+5:30) Kolkata", as it is now.
  static QString label(const QString& id, kit::Instant now);
  // Those offered to choose from, from west to east as it is now.
  static QStringList pickerZones(kit::Instant now);
};

}  // namespace core
