#include "ui/meeting_share/phone_pin.h"

#include "data/repositories/meeting_repository.h"
#include "l10n/localization.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

kit::Task<bool> confirmAndRegenerateDialInPin(const kit::Container& container,
                                              QString meetingUuid) {
  const auto repository = container.read(data::meetingRepositoryProvider);
  const auto texts = l10n::texts();
  const auto answer = co_await kit::arrival(showAppConfirm(
      texts.meeting_newPinTitle(), texts.meeting_newPinBody(), texts.meeting_newPinConfirm()));
  if (!answer || !answer->value_or(false)) co_return false;
  bool renewed = false;
  try {
    co_await repository->regenerateDialInPin(meetingUuid);
    renewed = true;
  } catch (const std::exception&) {
    kit::logDebug(u"Dial-in PIN regeneration failed: "_s + kit::currentErrorText());
  }
  showAppToast(renewed ? l10n::texts().meeting_newPinDone() : l10n::texts().meeting_newPinFailed());
  co_return renewed;
}

}  // namespace ui
