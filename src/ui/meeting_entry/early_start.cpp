#include "ui/meeting_entry/early_start.h"

#include "core/utils/server_time.h"
#include "kit/tasks.h"
#include "l10n/dates.h"
#include "l10n/localization.h"
#include "ui/widgets/modals.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
kit::Task<bool> confirmEarlyStartIfNeeded(std::shared_ptr<kit::Clock> clock,
                                          data::MeetingModel meeting) {
  if (meeting.isRecurringRoom || meeting.status == data::MeetingStatus::started) co_return true;
  const auto now = core::serverNow(*clock);
  if (!now.isBefore(meeting.scheduledStartTime - 30min)) co_return true;
  const auto texts = l10n::texts();
  const auto answer = co_await kit::arrival(showAppConfirm(
      texts.meeting_startEarlyTitle(),
      texts.meeting_startEarlyBody(l10n::dayAndTimeText(meeting.scheduledStartTime, u"yMMMEd"_s)),
      texts.commonStart()));
  co_return answer && answer->value_or(false);
}

}  // namespace ui
