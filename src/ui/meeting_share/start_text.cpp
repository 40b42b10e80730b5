#include "ui/meeting_share/start_text.h"

#include "l10n/dates.h"
#include "l10n/localization.h"
#include "providers/meetings/meeting_order.h"

namespace ui {

QString startText(const data::MeetingModel& meeting, const QString& form) {
  const auto start = providers::effectiveStart(meeting);
  return start ? l10n::dateText(*start, form) : l10n::texts().meeting_recurrenceNoFixedTime();
}

}  // namespace ui
