#include "platform/desktop/frame_to_come.h"

#include <QEvent>
#include <QGuiApplication>

#include "platform/desktop/window_control.h"

namespace platform {

FrameToCome::FrameToCome(QWindow& window, Qt::WindowStates states)
    : QObject(&window),
      window_(window),
      states_(states),
      toFront_(QGuiApplication::focusWindow() == &window) {
  window.installEventFilter(this);
}

bool FrameToCome::isAwaitedBy(const QWindow& window) { return window.findChild<FrameToCome*>(); }

bool FrameToCome::bringsToFront(QWindow& window) {
  auto* const frame = window.findChild<FrameToCome*>();
  if (frame) frame->toFront_ = true;
  return frame;
}

bool FrameToCome::eventFilter(QObject* /*object*/, QEvent* event) {
  if (event->type() != QEvent::Expose) return false;
  if (!window_.isExposed()) {
    isHidden_ = true;
  } else if (isHidden_) {
    window_.removeEventFilter(this);
    setParent(nullptr);
    deleteLater();
    if (states_) window_.setWindowStates(states_);
    if (toFront_) bringToFront(window_);
  }
  return false;
}

}  // namespace platform
