#include "testing/testing.h"

#include <QCoreApplication>
#include <QElapsedTimer>

namespace testing_kit {

bool waitUntil(const std::function<bool()>& condition, std::chrono::milliseconds limit) {
  QElapsedTimer timer;
  timer.start();
  while (!condition()) {
    if (timer.elapsed() > limit.count()) return false;
    QCoreApplication::processEvents(QEventLoop::AllEvents, 10);
    QCoreApplication::sendPostedEvents(nullptr, QEvent::DeferredDelete);
  }
  return true;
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
