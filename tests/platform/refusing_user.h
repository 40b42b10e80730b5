// Somebody who closes every window in which the GNOME keyring asks for a password, a new one too.
#pragma once

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusPendingCall>
#include <QDBusVirtualObject>

namespace platform_test {

class RefusingUser : public QDBusVirtualObject {
 public:
  RefusingUser() {
    bus_.registerVirtualObject(QStringLiteral("/org/gnome/keyring/Prompter"), this);
    bus_.registerService(QStringLiteral("org.gnome.keyring.SystemPrompter"));
  }
  ~RefusingUser() override { QDBusConnection::disconnectFromBus(bus_.name()); }

  int questions = 0;

 private:
  QString introspect(const QString&) const override { return {}; }
  bool handleMessage(const QDBusMessage& call, const QDBusConnection&) override {
    const bool asks = call.member() == u"PerformPrompt", ends = call.member() == u"StopPrompting";
    questions += asks;
    bus_.send(call.createReply());
    auto answer = QDBusMessage::createMethodCall(
        call.service(), call.arguments().value(0).value<QDBusObjectPath>().path(),
        QStringLiteral("org.gnome.keyring.internal.Prompter.Callback"),
        ends ? QStringLiteral("PromptDone") : QStringLiteral("PromptReady"));
    if (!ends)
      answer.setArguments({asks ? QStringLiteral("no") : QString(), QVariantMap(), QString()});
    bus_.asyncCall(answer);
    return true;
  }

  QDBusConnection bus_ =
      QDBusConnection::connectToBus(QDBusConnection::SessionBus, QStringLiteral("refusing user"));
};

}  // namespace platform_test
