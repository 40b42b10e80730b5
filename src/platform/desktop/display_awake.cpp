#include "platform/desktop/display_awake.h"

#include <vector>

#include <QCoreApplication>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>
#include <QThread>

#include "kit/log.h"
#include "platform/desktop/x11.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

// Desktops differ in who darkens the display, who locks it and who sends the machine to sleep.
// Whoever is there is asked; one of them may well pass it on to another.
struct Keeper {
  const char* service;
  const char* path;
  const char* interface;
  const char* release;
  bool wantsKinds = false;  // of what is to be put off, and a window
};

constexpr Keeper keepers[] = {
    {"org.freedesktop.ScreenSaver", "/org/freedesktop/ScreenSaver", "org.freedesktop.ScreenSaver",
     "UnInhibit"},
    {"org.gnome.SessionManager", "/org/gnome/SessionManager", "org.gnome.SessionManager",
     "Uninhibit", true},
    {"org.freedesktop.PowerManagement", "/org/freedesktop/PowerManagement/Inhibit",
     "org.freedesktop.PowerManagement.Inhibit", "UnInhibit"},
};

QDBusMessage call(const Keeper& keeper, const char* method) {
  return QDBusMessage::createMethodCall(
      QLatin1StringView(keeper.service), QLatin1StringView(keeper.path),
      QLatin1StringView(keeper.interface), QLatin1StringView(method));
}

QDBusMessage inhibition(const Keeper& keeper, const QString& reason) {
  constexpr uint noWindow = 0, idleness = 8;
  auto message = call(keeper, "Inhibit") << QCoreApplication::applicationName();
  if (!keeper.wantsKinds) return message << reason;
  return message << noWindow << reason << idleness;
}

}  // namespace

// Outlives its owner when an answer comes late, so that nothing stays inhibited.
struct DisplayAwake::Request {
  QDBusConnection bus;
  bool wanted = true;
  std::vector<QDBusMessage> releases;

  void release() {
    for (const auto& message : std::exchange(releases, {})) bus.send(message);
  }
};

DisplayAwake::DisplayAwake(const QString& reason, const QDBusConnection& bus)
    : request_(new Request{bus}) {
  // Where nobody is asked, the X server itself darkens the display.
  suspendScreenSaverOnX11(true);
  if (!bus.isConnected()) return;
  for (const Keeper& keeper : keepers) {
    auto* answer = new QDBusPendingCallWatcher(bus.asyncCall(inhibition(keeper, reason)));
    QObject::connect(answer, &QDBusPendingCallWatcher::finished, answer,
                     [answer, &keeper, request = request_] {
                       const QDBusPendingReply<uint> reply = *answer;
                       answer->deleteLater();
                       if (reply.isError())
                         return kit::logInfo(u"[host] does not keep the display awake: "_s +
                                             reply.error().message());
                       request->releases.push_back(call(keeper, keeper.release) << reply.value());
                       if (!request->wanted) request->release();
                     });
  }
}

DisplayAwake::~DisplayAwake() {
  suspendScreenSaverOnX11(false);
  // When a session ends, GNOME stops waiting for all goodbyes as soon as anybody takes back such a
  // wish. Those of a program that ends lapse by themselves.
  if (QThread::currentThread()->loopLevel() == 0) return;
  request_->wanted = false;
  request_->release();
}

}  // namespace platform
