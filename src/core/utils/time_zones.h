// The time zones that a meeting can be put into. One that names cities is theirs, with its summer
// time; cities stand together when their clocks agree all year.
#pragma once

#include <QStringList>

#include "core/utils/zoned_time.h"

namespace core {

// How far from Greenwich: "+5:30", "-11".
QString offsetText(int minutes);
// The zone in which this device tells a time: "GMT+5:30".
QString deviceZoneText(kit::Instant time);

struct ZoneChoice {
  ClockZone zone;
  QString label;  // "GMT(+5:30), New Delhi/Mumbai"
};

// From west to east, as the clocks are at that time. The time's own zone is one of them, and so are
// `others`, by their names.
QList<ZoneChoice> zoneChoices(const ZonedTime& time, const QStringList& others = {});

}  // namespace core
