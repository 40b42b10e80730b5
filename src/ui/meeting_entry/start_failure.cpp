#include "ui/meeting_entry/start_failure.h"

#include "ui/widgets/plan_limit_dialog.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

void showStartFailure(QString text, const QString& otherwise) {
  if (const auto at = text.indexOf(u"Exception: "); at >= 0) text.remove(at, 11);
  if (const auto refusal = core::PlanLimitRefusal::tryParse(text))
    showPlanLimitDialog(*refusal);
  else
    showAppToast(otherwise.isEmpty() ? text : otherwise);
}

}  // namespace ui
