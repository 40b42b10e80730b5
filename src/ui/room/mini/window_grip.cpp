#include "window_grip.h"

#include <QQuickWindow>

namespace ui {

void WindowGrip::mousePressEvent(QMouseEvent* event) {
  hold_ = event->globalPosition().toPoint() - window()->position();
}

void WindowGrip::mouseMoveEvent(QMouseEvent* event) {
  window()->setPosition(event->globalPosition().toPoint() - hold_);
}

}  // namespace ui
