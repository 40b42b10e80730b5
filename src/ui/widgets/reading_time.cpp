/*
 * Runs a message's time only while a window can be seen: it is either running in timer_ or put by
 * in waiting_, never both. Expose and window state events lead through looking_ to look, which
 * moves it from one to the other.
 */
#include "ui/widgets/reading_time.h"

#include <algorithm>

#include <QGuiApplication>
#include <QWindow>

namespace ui {

ReadingTime::ReadingTime() {
  timer_.setSingleShot(true);
  connect(&timer_, &QTimer::timeout, this, &ReadingTime::over);
  connect(&looking_, &Later::due, this, &ReadingTime::look);
  qGuiApp->installEventFilter(this);
}

// Some desktops go on drawing a minimised window.
bool ReadingTime::canBeSeen() {
  const auto windows = QGuiApplication::topLevelWindows();
  return windows.isEmpty() || std::ranges::any_of(windows, [](const QWindow* window) {
           return window->isExposed() && !(window->windowStates() & Qt::WindowMinimized);
         });
}

void ReadingTime::start(int milliseconds) {
  stop();
  if (canBeSeen())
    timer_.start(milliseconds);
  else
    waiting_ = milliseconds;
}

void ReadingTime::stop() {
  timer_.stop();
  waiting_.reset();
}

// A message with 1200 left gets 3000, one with 5000 keeps them.
int ReadingTime::rest() const { return std::max(waiting_.value_or(timer_.remainingTime()), 3000); }

bool ReadingTime::eventFilter(QObject*, QEvent* event) {
  if (event->type() == QEvent::Expose || event->type() == QEvent::WindowStateChange)
    looking_.call();
  return false;
}

void ReadingTime::look() {
  // When both agree, the time is already where it belongs, and starting again would only stretch
  // it.
  if (isOver() || canBeSeen() == timer_.isActive()) return;
  const int left = rest();
  const bool isSeenAgain = waiting_.has_value();
  start(left);
  if (isSeenAgain) Q_EMIT seenAgain();
}

}  // namespace ui
