/*
 * Words the failed state of a plan page and reloads by invalidating every provider the page needs.
 */
#include "plan_page_model.h"

#include "l10n/localization.h"

namespace ui {

QString PlanPageModel::failure() const {
  return has(Missing::failed) ? l10n::texts().plan_loadFailed() : QString();
}

void PlanPageModel::reload() {
  for (const auto& need : needs_) need.reload();
}

}  // namespace ui
