#include "ui/widgets/toasts.h"

#include "l10n/localization.h"

namespace ui {

Toasts& Toasts::instance() {
  static Toasts toasts;
  return toasts;
}

Toasts* Toasts::create(QQmlEngine*, QJSEngine*) {
  QJSEngine::setObjectOwnership(&instance(), QJSEngine::CppOwnership);
  return &instance();
}

Toasts::Toasts() { connect(&time_, &ReadingTime::over, this, &Toasts::next); }

void Toasts::setBottomOffset(qreal offset) {
  bottomOffset_ = offset;
  Q_EMIT changed();
}

void Toasts::suppress(bool on) {
  suppressed_ = on;
  if (!on && !isVisible() && !waiting_.isEmpty()) next();
}

void Toasts::show(const QString& message, int milliseconds) {
  if (suppressed_) return;
  if (isVisible() && shown_.hasTurn) {
    shown_.milliseconds = time_.rest();
    waiting_.prepend(shown_);
  }
  present({message, milliseconds});
}

void Toasts::show(const QString& message, int milliseconds, Action action) {
  const bool isNext = !suppressed_ && (!isVisible() || (!shown_.hasTurn && waiting_.isEmpty()));
  // Said again, it is not said twice.
  waiting_.removeIf([&](const Toast& toast) { return toast.message == message; });
  Toast toast{message, milliseconds, std::move(action), true};
  if (isNext || (isVisible() && shown_.hasTurn && shown_.message == message))
    present(std::move(toast));
  else
    waiting_.append(std::move(toast));
}

void Toasts::present(Toast toast) {
  shown_ = std::move(toast);
  offset_ = bottomOffset_;
  time_.start(shown_.milliseconds);
  Q_EMIT changed();
}

void Toasts::next() {
  if (suppressed_ || waiting_.isEmpty())
    Q_EMIT changed();
  else
    present(waiting_.takeFirst());
}

void Toasts::act() {
  // Its button is still there while it fades.
  if (!isVisible()) return;
  const auto run = shown_.action.run;
  time_.stop();
  next();
  if (run) run();
}

void Toasts::hide() {
  waiting_.clear();
  if (!isVisible()) return;
  time_.stop();
  Q_EMIT changed();
}

void showSavedToast(const QString& path) { showAppToast(l10n::texts().common_savedAs(path), 8000); }

}  // namespace ui
