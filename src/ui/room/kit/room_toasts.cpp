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
  connect(&time_, &ReadingTime::over, this, &RoomToasts::next);
  connect(&time_, &ReadingTime::seenAgain, this, &RoomToasts::review);
}

void RoomToasts::show(RoomToast toast, std::optional<int> milliseconds) {
  Entry entry{std::move(toast), milliseconds};
  const auto replaces = [subject = entry.toast.subject](const Entry& other) {
    return !subject.isEmpty() && other.toast.subject == subject;
  };
  // Nobody is about to answer what cannot be seen: that waits, too.
  const bool isAnew = shown_ && replaces(*shown_) && !ReadingTime::canBeSeen();
  if (entry.asks() || isAnew) waiting_.removeIf(replaces);
  if (!shown_ || isAnew) return present(std::move(entry));
  if (entry.asks()) {
    waiting_ += std::move(entry);
    return;
  }
  if (shown_->asks()) waiting_.prepend(rest());
  present(std::move(entry));
}

RoomToasts::Entry RoomToasts::rest() const {
  Entry entry = *shown_;
  if (entry.milliseconds) entry.milliseconds = time_.rest();
  return entry;
}

void RoomToasts::present(Entry entry) {
  shown_ = std::move(entry);
  time_.stop();
  if (shown_->milliseconds) time_.start(*shown_->milliseconds);
  Q_EMIT changed();
}

void RoomToasts::next() {
  waiting_.removeIf([](const Entry& entry) { return !entry.holds(); });
  if (!waiting_.isEmpty()) return present(waiting_.takeFirst());
  time_.stop();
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
