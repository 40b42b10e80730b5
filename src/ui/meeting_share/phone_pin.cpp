#include "ui/meeting_share/phone_pin.h"

#include "core/errors/unanswered.h"
#include "data/repositories/meeting_repository.h"
#include "l10n/localization.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

kit::Task<bool> confirmAndRegenerateDialInPin(const kit::Container& container,
                                              data::MeetingModel meeting) {
  const auto repository = container.read(data::meetingRepositoryProvider);
  const auto texts = l10n::texts();
  const auto answer = co_await kit::arrival(showAppConfirm(
      texts.meeting_newPinTitle(), texts.meeting_newPinBody(), texts.meeting_newPinConfirm()));
  if (!answer || !answer->value_or(false)) co_return false;
  std::exception_ptr failure;
  try {
    co_await repository->regenerateDialInPin(meeting.meetingUuid);
  } catch (const std::exception&) {
    kit::logDebug(u"Dial-in PIN regeneration failed: "_s + kit::currentErrorText());
    failure = std::current_exception();
  }
  const bool refused = failure && core::isRefusal(failure);
  bool renewed = !failure;
  if (failure && !refused) {
    try {
      const auto found = co_await repository->getMeetingById(meeting.meetingUuid);
      renewed = found.dialInPin != meeting.dialInPin;
    } catch (const std::exception&) {
      // Nobody knows yet.
    }
  }
  showAppToast(renewed ? l10n::texts().meeting_newPinDone() : l10n::texts().meeting_newPinFailed());
  co_return !refused;
}

}  // namespace ui
