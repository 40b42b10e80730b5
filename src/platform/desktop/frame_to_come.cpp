#include "platform/desktop/frame_to_come.h"

#include <QEvent>
#include <QGuiApplication>

namespace platform {

FrameToCome::FrameToCome(QWindow& window)
    : QObject(&window), window_(window), hasKeyboard_(QGuiApplication::focusWindow() == &window) {
  window.installEventFilter(this);
}

bool FrameToCome::isAwaitedBy(const QWindow& window) { return window.findChild<FrameToCome*>(); }

bool FrameToCome::eventFilter(QObject* /*object*/, QEvent* event) {
  if (event->type() != QEvent::Expose) return false;
  if (!window_.isExposed()) {
    isHidden_ = true;
  } else if (isHidden_) {
    if (hasKeyboard_) window_.requestActivate();
    deleteLater();
  }
  return false;
}

}  // namespace platform
