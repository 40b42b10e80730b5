#include "bar_part.h"

#include "kit/tasks.h"
#include "ui/devices/device_errors.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {

void BarPart::perform(kit::Task<> work, const QString& failed) const {
  report(std::move(work), failed, life()).detach();
}

kit::Task<> BarPart::report(kit::Task<> work, QString failed, Life open) {
  try {
    co_await std::move(work);
  } catch (const std::exception&) {
    kit::logWarning(u"[room] an action failed: "_s + kit::currentErrorText());
    if (open) showAppToast(deviceErrorText(std::current_exception(), failed));
  }
}

}  // namespace ui
