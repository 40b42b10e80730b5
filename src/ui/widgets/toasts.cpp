#include "ui/widgets/toasts.h"

namespace ui {

Toasts& Toasts::instance() {
  static Toasts toasts;
  return toasts;
}

Toasts* Toasts::create(QQmlEngine*, QJSEngine*) {
  QJSEngine::setObjectOwnership(&instance(), QJSEngine::CppOwnership);
  return &instance();
}

Toasts::Toasts() {
  timer_.setSingleShot(true);
  connect(&timer_, &QTimer::timeout, this, &Toasts::changed);
}

void Toasts::show(const QString& message, int milliseconds) {
  if (suppressed) return;
  message_ = message;
  offset_ = bottomOffset;
  timer_.start(milliseconds);
  Q_EMIT changed();
}

void Toasts::hide() {
  if (!timer_.isActive()) return;
  timer_.stop();
  Q_EMIT changed();
}

}  // namespace ui
