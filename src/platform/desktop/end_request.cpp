#include "platform/desktop/end_request.h"

#include <fcntl.h>
#include <unistd.h>
#include <array>
#include <csignal>

#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>
#include <QGuiApplication>

#include "kit/log.h"
#include "platform/desktop/x11.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

const QString manager = u"org.gnome.SessionManager"_s;
const QString client = u"org.gnome.SessionManager.ClientPrivate"_s;

// A signal may come at any moment: all that its handler does is to write.
std::array<int, 2> ends{-1, -1};

}  // namespace

EndRequest::EndRequest(const QDBusConnection& bus) : bus_(bus) {
  QCoreApplication::instance()->installEventFilter(this);
  if (QGuiApplication::platformName() == "xcb"_L1)
    outliveSessionManagerOnX11();
  else
    followSession();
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

// On X11 the toolkit does this. On Wayland GNOME's desktop is gone before it ends its programs, and
// the toolkit ends this one with it, without a goodbye. Who is registered is waited for.
void EndRequest::followSession() {
  if (!bus_.isConnected()) return;
  auto call = QDBusMessage::createMethodCall(manager, u"/org/gnome/SessionManager"_s, manager,
                                             u"RegisterClient"_s);
  call << QGuiApplication::desktopFileName() << QString();
  auto* const answer = new QDBusPendingCallWatcher(bus_.asyncCall(call), this);
  connect(answer, &QDBusPendingCallWatcher::finished, this, [this, answer] {
    answer->deleteLater();
    const QDBusPendingReply<QDBusObjectPath> reply = *answer;
    if (reply.isError()) return;  // another desktop
    place_ = reply.value().path();
    bus_.connect(manager, place_, client, u"QueryEndSession"_s, this, SLOT(agree()));
    for (const auto& end : {u"EndSession"_s, u"Stop"_s})
      bus_.connect(manager, place_, client, end, QCoreApplication::instance(), SLOT(quit()));
  });
}

void EndRequest::agree() {
  auto call = QDBusMessage::createMethodCall(manager, place_, client, u"EndSessionResponse"_s);
  bus_.asyncCall(call << true << QString());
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
