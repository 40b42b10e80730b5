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

Toasts::Toasts() {
  timer_.setSingleShot(true);
  connect(&timer_, &QTimer::timeout, this, &Toasts::next);
}

void Toasts::setBottomOffset(qreal offset) {
  bottomOffset_ = offset;
  Q_EMIT changed();
}

void Toasts::show(const QString& message, int milliseconds) {
  if (suppressed) return;
  if (isVisible() && shown_.hasTurn) {
    shown_.milliseconds = timer_.remainingTime();
    waiting_.prepend(shown_);
  }
  present({message, milliseconds});
}

void Toasts::show(const QString& message, int milliseconds, Action action) {
  if (suppressed) return;
  const bool isNext = !isVisible() || (!shown_.hasTurn && waiting_.isEmpty());
  // Said again, it is not said twice.
  waiting_.removeIf([&](const Toast& toast) { return toast.message == message; });
  Toast toast{message, milliseconds, std::move(action), true};
  if (isNext || (shown_.hasTurn && shown_.message == message))
    present(std::move(toast));
  else
    waiting_.append(std::move(toast));
}

void Toasts::present(Toast toast) {
  shown_ = std::move(toast);
  offset_ = bottomOffset_;
  timer_.start(shown_.milliseconds);
  Q_EMIT changed();
}

void Toasts::next() {
  if (suppressed) waiting_.clear();
  if (waiting_.isEmpty())
    Q_EMIT changed();
  else
    present(waiting_.takeFirst());
}

void Toasts::act() {
  // Its button is still there while it fades.
  if (!isVisible()) return;
  const auto run = shown_.action.run;
  timer_.stop();
  next();
  if (run) run();
}

void Toasts::hide() {
  waiting_.clear();
  if (!timer_.isActive()) return;
  timer_.stop();
  Q_EMIT changed();
}

void showSavedToast(const QString& path) { showAppToast(l10n::texts().common_savedAs(path), 8000); }

}  // namespace ui
