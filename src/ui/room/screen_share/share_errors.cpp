#include "share_errors.h"

#include "data/failure.h"
#include "kit/log.h"
#include "l10n/localization.h"
#include "media/media_types.h"

using namespace Qt::StringLiterals;

namespace ui {

QString shareErrorText(const std::exception_ptr& error) {
  using enum media::MediaProblem;
  const auto texts = l10n::texts();
  auto problem = other;
  try {
    std::rethrow_exception(error);
  } catch (const data::Failure& refusal) {
    return refusal.text();
  } catch (const media::MediaError& failure) {
    kit::logWarning(u"[screenshare] "_s + QString::fromUtf8(failure.what()));
    problem = failure.problem();
  } catch (const std::exception& failure) {
    kit::logWarning(u"[screenshare] "_s + QString::fromUtf8(failure.what()));
  }
  switch (problem) {
    case sourceGone:
      return texts.room_screenSourceNotFound();
    case notAllowed:
      return texts.room_shareDisabledByHost();
    case notOffered:
      return texts.room_shareNotOffered();
    case noAnswer:
      return texts.room_shareNoAnswer();
    default:
      return texts.room_unableToStartScreenShare();
  }
}

}  // namespace ui
