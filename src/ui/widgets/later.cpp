#include "ui/widgets/later.h"

namespace ui {

void Later::call() {
  if (std::exchange(asked_, true)) return;
  const auto ask = [this] {
    asked_ = false;
    Q_EMIT due();
  };
  QMetaObject::invokeMethod(this, ask, Qt::QueuedConnection);
}

}  // namespace ui
