// Tells that the customer's plan allows no more. Users of this header link `core` too.
#pragma once

#include "core/errors/error_texts.h"
#include "core/errors/plan_limit_refusal.h"
#include "l10n/localization.h"
#include "ui/widgets/modals.h"

namespace ui {

// Done when the dialog is closed.
inline QFuture<QVariant> showPlanLimitDialog(const core::PlanLimitRefusal& refusal) {
  const auto texts = l10n::texts();
  return showAppNotice(texts.planLimit_title(), core::planLimitMessage(texts, refusal));
}

}  // namespace ui
