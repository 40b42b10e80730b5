#include "platform/desktop/end_request.h"

#include <fcntl.h>
#include <unistd.h>
#include <array>
#include <csignal>

#include <QCoreApplication>

#include "kit/log.h"

namespace platform {
namespace {

// A signal may come at any moment: all that its handler does is to write.
std::array<int, 2> ends{-1, -1};

}  // namespace

EndRequest::EndRequest() {
  QCoreApplication::instance()->installEventFilter(this);
  if (pipe2(ends.data(), O_CLOEXEC | O_NONBLOCK) != 0) {
    kit::logWarning(QStringLiteral("The system's wish to end will not be heard"));
    return;
  }
  reader_ = std::make_unique<QSocketNotifier>(ends[0], QSocketNotifier::Read);
  connect(reader_.get(), &QSocketNotifier::activated, this, [this] {
    reader_->setEnabled(false);
    QCoreApplication::exit();
  });
  struct sigaction action{};
  action.sa_handler = [](int) { [[maybe_unused]] const auto written = write(ends[1], "", 1); };
  // Whoever asks a second time does not want to wait.
  action.sa_flags = static_cast<int>(SA_RESETHAND) | SA_RESTART;
  for (const int one : {SIGTERM, SIGINT}) sigaction(one, &action, nullptr);
  // With `nohup` a program outlives its terminal.
  struct sigaction hangUp{};
  sigaction(SIGHUP, nullptr, &hangUp);
  if (hangUp.sa_handler != SIG_IGN) sigaction(SIGHUP, &action, nullptr);
}

// What the desktop's session manager says.
bool EndRequest::eventFilter(QObject* watched, QEvent* event) {
  if (event->type() != QEvent::Quit) return QObject::eventFilter(watched, event);
  QCoreApplication::exit();
  return true;
}

// An event loop of its own would end with the program's.
void finish(const kit::Task<>& task) {
  while (!task.done()) QCoreApplication::processEvents(QEventLoop::WaitForMoreEvents);
}

}  // namespace platform
