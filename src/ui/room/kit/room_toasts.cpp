#include "room_toasts.h"

namespace ui {

RoomToasts& RoomToasts::instance() {
  static RoomToasts toasts;
  return toasts;
}

RoomToasts* RoomToasts::create(QQmlEngine*, QJSEngine*) {
  QJSEngine::setObjectOwnership(&instance(), QJSEngine::CppOwnership);
  return &instance();
}

RoomToasts::RoomToasts() {
  timer_.setSingleShot(true);
  connect(&timer_, &QTimer::timeout, this, &RoomToasts::hide);
}

void RoomToasts::show(RoomToast toast, std::optional<int> milliseconds) {
  toast_ = std::move(toast);
  timer_.stop();
  if (milliseconds) timer_.start(*milliseconds);
  Q_EMIT changed();
}

void RoomToasts::hide() {
  timer_.stop();
  if (!toast_) return;
  toast_.reset();
  Q_EMIT changed();
}

QString RoomToasts::label(Choice choice) const {
  return toast_ && (*toast_).*choice ? ((*toast_).*choice)->label : QString();
}

void RoomToasts::choosePrimary() { choose(&RoomToast::primary); }
void RoomToasts::chooseSecondary() { choose(&RoomToast::secondary); }

void RoomToasts::choose(Choice choice) {
  if (!toast_ || !((*toast_).*choice)) return;
  const auto run = ((*toast_).*choice)->run;
  hide();
  if (run) run();
}

}  // namespace ui
