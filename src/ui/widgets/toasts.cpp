#include "ui/widgets/toasts.h"

#include <QGuiApplication>

#include "l10n/localization.h"

namespace ui {
namespace {

// Beside another program the window may be in sight, and yet nobody reads it.
bool isUserHere() { return QGuiApplication::applicationState() == Qt::ApplicationActive; }

}  // namespace

Toasts& Toasts::instance() {
  static Toasts toasts;
  return toasts;
}

Toasts* Toasts::create(QQmlEngine*, QJSEngine*) {
  QJSEngine::setObjectOwnership(&instance(), QJSEngine::CppOwnership);
  return &instance();
}

Toasts::Toasts() {
  connect(&time_, &ReadingTime::over, this, [this] {
    if (shown_.hasTurn && !isUserHere()) leaveUnread();
    next();
  });
  connect(qGuiApp, &QGuiApplication::applicationStateChanged, this, [this] {
    if (isUserHere()) return bringBack();
    // Whoever goes on after half of its time has read it. A button he may want later.
    const bool isRead = shown_.action.label.isEmpty() && 2 * time_.passed() >= shown_.milliseconds;
    shown_.milliseconds = isRead ? 0 : time_.rest();
  });
}

void Toasts::leaveUnread() {
  if (shown_.milliseconds <= 0) return;  // he has seen it long enough
  unread_ += shown_;
  if (!shown_.later.isEmpty()) unread_.last().message = std::exchange(unread_.last().later, {});
}

void Toasts::setOverlooked(bool on) {
  if (std::exchange(overlooked_, on) == on) return;
  if (!on) {
    if (isUserHere()) bringBack();
    return;
  }
  const bool isInTurn = isVisible() && shown_.hasTurn;
  if (isInTurn) leaveUnread();
  unread_ += std::exchange(waiting_, {});
  if (!isInTurn) return;
  time_.stop();
  Q_EMIT changed();
}

void Toasts::bringBack() {
  if (overlooked_) return;
  const bool isInTurn = isVisible() && shown_.hasTurn;
  // Its button may be what he comes back for.
  const bool stays =
      isInTurn && (!shown_.action.label.isEmpty() || (unread_.isEmpty() && shown_.later.isEmpty()));
  if (isInTurn && !stays) leaveUnread();
  waiting_ = std::exchange(unread_, {}) + waiting_;
  if (stays)
    time_.start(std::max(shown_.milliseconds, time_.rest()));
  else if (isInTurn || !isVisible())
    next();
}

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
    if (isUserHere()) {
      shown_.milliseconds = time_.rest();
      waiting_.prepend(shown_);
    } else {
      leaveUnread();
    }
  }
  present({message, milliseconds});
}

void Toasts::show(const QString& message, int milliseconds, Action action, const QString& later) {
  const bool isNext = !suppressed_ && (!isVisible() || (!shown_.hasTurn && waiting_.isEmpty()));
  // Said again, it is not said twice.
  for (auto* const others : {&waiting_, &unread_})
    others->removeIf([&](const Toast& toast) { return toast.message == message; });
  Toast toast{message, milliseconds, std::move(action), true, later};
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
  unread_.clear();
  if (!isVisible()) return;
  time_.stop();
  Q_EMIT changed();
}

void showSavedToast(const QString& path) { showAppToast(l10n::texts().common_savedAs(path), 8000); }

}  // namespace ui
