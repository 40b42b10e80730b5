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
  connect(&timer_, &QTimer::timeout, this, &RoomToasts::next);
}

void RoomToasts::show(RoomToast toast, std::optional<int> milliseconds) {
  Entry entry{std::move(toast), milliseconds};
  if (!shown_) return present(std::move(entry));
  if (!entry.asks()) {
    if (shown_->asks()) waiting_.prepend(rest());
    return present(std::move(entry));
  }
  if (!entry.toast.subject.isEmpty())
    waiting_.removeIf(
        [&](const Entry& other) { return other.toast.subject == entry.toast.subject; });
  waiting_ += std::move(entry);
}

// Of the one that is shown, when it comes back: time enough to read it again.
RoomToasts::Entry RoomToasts::rest() const {
  Entry entry = *shown_;
  if (entry.milliseconds) entry.milliseconds = std::max(timer_.remainingTime(), 3000);
  return entry;
}

void RoomToasts::present(Entry entry) {
  shown_ = std::move(entry);
  timer_.stop();
  if (shown_->milliseconds) timer_.start(*shown_->milliseconds);
  Q_EMIT changed();
}

void RoomToasts::next() {
  waiting_.removeIf([](const Entry& entry) { return !entry.holds(); });
  if (!waiting_.isEmpty()) return present(waiting_.takeFirst());
  timer_.stop();
  if (std::exchange(shown_, std::nullopt)) Q_EMIT changed();
}

void RoomToasts::review() {
  if (shown_ && !shown_->holds()) next();
}

void RoomToasts::hide() {
  waiting_.clear();
  next();
}

QString RoomToasts::label(Choice choice) const {
  return shown_ && shown_->toast.*choice ? (shown_->toast.*choice)->label : QString();
}

void RoomToasts::choosePrimary() { choose(&RoomToast::primary); }
void RoomToasts::chooseSecondary() { choose(&RoomToast::secondary); }

void RoomToasts::choose(Choice choice) {
  if (!shown_ || !(shown_->toast.*choice)) return;
  const auto run = (shown_->toast.*choice)->run;
  next();
  if (run) run();
}

}  // namespace ui
