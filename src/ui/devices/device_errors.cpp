#include "ui/devices/device_errors.h"

#include "l10n/localization.h"
#include "media/media_types.h"
#include "providers/rights/rights.h"

namespace ui {

QString deviceErrorText(const std::exception_ptr& error, const QString& fallback) {
  const auto texts = l10n::texts();
  try {
    std::rethrow_exception(error);
  } catch (const providers::NotAllowed& refusal) {
    return refusal.text();
  } catch (const media::MediaError& failure) {
    switch (failure.problem()) {
      case media::MediaProblem::deviceBusy:
        return texts.room_deviceInUse();
      case media::MediaProblem::deviceMissing:
        return texts.room_deviceNotFound();
      default:
        return fallback;
    }
  } catch (...) {
    return fallback;
  }
}

}  // namespace ui
