#include "ui/pickers/date_range.h"

#include "l10n/dates.h"
#include "l10n/localization.h"

namespace ui {

QString DateRange::text() const {
  const auto day = [](QDate date) { return l10n::dateText(date, QStringLiteral("d MMM")); };
  return day(start) + QStringLiteral(" – ") + day(end);
}

std::optional<DateRange> resolveRange(AppDatePreset::Value preset, QDate today) {
  const QDate month(today.year(), today.month(), 1);
  switch (preset) {
    case AppDatePreset::Today:
      return DateRange{today, today};
    case AppDatePreset::Yesterday:
      return DateRange{today.addDays(-1), today.addDays(-1)};
    case AppDatePreset::Last7:
      return DateRange{today.addDays(-6), today};
    case AppDatePreset::Last30:
      return DateRange{today.addDays(-29), today};
    case AppDatePreset::ThisMonth:
      return DateRange{month, today};
    case AppDatePreset::LastMonth:
      return DateRange{month.addMonths(-1), month.addDays(-1)};
    case AppDatePreset::Next7:
      return DateRange{today, today.addDays(6)};
    case AppDatePreset::Next30:
      return DateRange{today, today.addDays(29)};
    case AppDatePreset::AllTime:
      break;
  }
  return std::nullopt;
}

QString label(AppDatePreset::Value preset) {
  const auto texts = l10n::texts();
  switch (preset) {
    case AppDatePreset::Today:
      return texts.dateRange_today();
    case AppDatePreset::Yesterday:
      return texts.dateRange_yesterday();
    case AppDatePreset::Last7:
      return texts.meetings_rangeLast7();
    case AppDatePreset::Last30:
      return texts.meetings_rangeLast30();
    case AppDatePreset::ThisMonth:
      return texts.dateRange_thisMonth();
    case AppDatePreset::LastMonth:
      return texts.dateRange_lastMonth();
    case AppDatePreset::Next7:
      return texts.meetings_rangeNext7();
    case AppDatePreset::Next30:
      return texts.meetings_rangeNext30();
    case AppDatePreset::AllTime:
      return texts.dateRange_allTime();
  }
  return {};
}

}  // namespace ui
