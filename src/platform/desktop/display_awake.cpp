#include "platform/desktop/display_awake.h"

#include <optional>

#include <QCoreApplication>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>

#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

QDBusMessage call(const QString& method) {
  const QString name = u"org.freedesktop.ScreenSaver"_s;
  return QDBusMessage::createMethodCall(name, u"/org/freedesktop/ScreenSaver"_s, name, method);
}

}  // namespace

// Outlives its owner when the answer comes late, so that nothing stays inhibited.
struct DisplayAwake::Request {
  QDBusConnection bus;
  bool wanted = true;
  std::optional<uint> cookie;

  void release() {
    if (cookie) bus.send(call(u"UnInhibit"_s) << *cookie);
  }
};

DisplayAwake::DisplayAwake(const QString& reason, const QDBusConnection& bus)
    : request_(new Request{bus}) {
  if (!bus.isConnected()) return;
  auto* answer = new QDBusPendingCallWatcher(
      bus.asyncCall(call(u"Inhibit"_s) << QCoreApplication::applicationName() << reason));
  QObject::connect(
      answer, &QDBusPendingCallWatcher::finished, answer, [answer, request = request_] {
        const QDBusPendingReply<uint> reply = *answer;
        answer->deleteLater();
        if (reply.isError()) {
          kit::logInfo(u"[host] the display may go dark: "_s + reply.error().message());
          return;
        }
        request->cookie = reply.value();
        if (!request->wanted) request->release();
      });
}

DisplayAwake::~DisplayAwake() {
  request_->wanted = false;
  request_->release();
}

}  // namespace platform
