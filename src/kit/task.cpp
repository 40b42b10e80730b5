#include "kit/task.h"

#include <QCoreApplication>

#include "kit/log.h"
#include "kit/tasks.h"

namespace kit {
namespace {

QString errorText(const std::exception_ptr& error) {
  try {
    std::rethrow_exception(error);
  } catch (...) {
    return currentErrorText();
  }
}

Task<> runNamed(Task<> task, QString name) {
  try {
    co_await task;
  } catch (...) {
    logError(name + QStringLiteral(" failed: ") + currentErrorText());
  }
}

}  // namespace

void detail::logLostFailure(const std::exception_ptr& error) {
  logError(QStringLiteral("a task nobody waits for failed: ") + errorText(error));
}

void spawn(Task<> task, QString name) { runNamed(std::move(task), std::move(name)).detach(); }

void postNextTurn(std::function<void()> call) {
  QMetaObject::invokeMethod(QCoreApplication::instance(), std::move(call), Qt::QueuedConnection);
}

Task<> nextTurn() {
  const Completer<> turn;
  postNextTurn([turn] { turn.complete(); });
  co_await turn;
}

Task<> sleep(Clock& clock, Duration delay) {
  const Completer<> over;
  const auto timer = clock.after(delay, [over] { over.complete(); });
  co_await over;
}

}  // namespace kit
