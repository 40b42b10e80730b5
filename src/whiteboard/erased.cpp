#include "whiteboard/erased.h"

#include "kit/random.h"

namespace whiteboard {

QList<WbOp> WbErased::takeLast(const QString& by) {
  QList<WbOp> ops;
  for (const auto& mark : marks_.take(marks_.lastKey())) {
    WbOp op = mark->op;
    // The author and the time stay, and with them the place; so does the epoch, for the next clear.
    op.id = op.id.section(u'_', 0, -2) + u'_' + kit::SystemRandom().uuid();
    op.by = by;
    ops += op;
  }
  return ops;
}

}  // namespace whiteboard
