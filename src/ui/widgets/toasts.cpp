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

void Toasts::show(const QString& message, int milliseconds, Action action) {
  if (suppressed) return;
  message_ = message;
  action_ = std::move(action);
  offset_ = bottomOffset;
  timer_.start(milliseconds);
  Q_EMIT changed();
}

void Toasts::act() {
  const auto run = action_.run;
  hide();
  if (run) run();
}

void Toasts::hide() {
  if (!timer_.isActive()) return;
  timer_.stop();
  Q_EMIT changed();
}

}  // namespace ui
