// The time zones that a meeting can be put into: hours from Greenwich, with a few cities that have
// them in winter.
#pragma once

#include <span>

#include <QString>

namespace core {

struct TimeZoneOption {
  int offsetMinutes;
  QStringView cities;

  static QString formatOffset(int minutes);  // "+5:30", "-11"
  QString label() const;                     // "GMT(+5:30), New Delhi/Mumbai"
};

// From west to east.
std::span<const TimeZoneOption> timeZoneOptions();

// The label of the option with this offset, or the bare "GMT(-9:30)".
QString timeZoneLabel(int offsetMinutes);

}  // namespace core
