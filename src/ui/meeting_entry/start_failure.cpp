#include "ui/meeting_entry/start_failure.h"

#include "core/errors/error_texts.h"
#include "core/errors/plan_limit_refusal.h"
#include "l10n/localization.h"
#include "ui/widgets/modals.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

void showStartFailure(QString text, const QString& otherwise) {
  if (const auto at = text.indexOf(u"Exception: "); at >= 0) text.remove(at, 11);
  const auto texts = l10n::texts();
  if (const auto refusal = core::PlanLimitRefusal::tryParse(text))
    showAppNotice(texts.planLimit_title(), core::planLimitMessage(texts, *refusal));
  else
    showAppToast(otherwise.isEmpty() ? core::apiErrorText(texts, text) : otherwise);
}

}  // namespace ui
