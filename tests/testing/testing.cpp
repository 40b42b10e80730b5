#include "testing/testing.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QTimer>
#include <QVariantAnimation>

namespace testing_kit {

bool waitUntil(const std::function<bool()>& condition, std::chrono::milliseconds limit) {
  QElapsedTimer timer;
  timer.start();
  QTimer look;  // What other threads and programs do is no event here.
  look.start(5);
  while (!condition()) {
    if (timer.elapsed() > limit.count()) return false;
    QCoreApplication::processEvents(QEventLoop::AllEvents | QEventLoop::WaitForMoreEvents);
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
  }
  return true;
}

void rest() {
  // Longer than any of theirs, and by the same clock.
  QVariantAnimation longest;
  longest.setStartValue(0.0);
  longest.setEndValue(1.0);
  longest.setDuration(400);
  longest.start();
  waitUntil([&] { return longest.state() == QAbstractAnimation::Stopped; });
}

void deliverEvents() {
  QCoreApplication::sendPostedEvents();
  QCoreApplication::processEvents();
  QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
}

bool LogLines::contain(const QString& text) const {
  return std::any_of(lines.begin(), lines.end(),
                     [&](const QString& line) { return line.contains(text); });
}

}  // namespace testing_kit
