// A Secret Service whose secrets are locked, and whose user closes every question for the password.
#pragma once

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusObjectPath>
#include <QDBusVariant>
#include <QDBusVirtualObject>

#include "platform/secrets_question.h"

namespace platform_test {

class LockedSecrets : public QDBusVirtualObject {
 public:
  LockedSecrets() {
    bus_.registerVirtualObject(root_, this, QDBusConnection::SubPath);
    bus_.registerService(QStringLiteral("org.freedesktop.secrets"));
  }
  ~LockedSecrets() override { QDBusConnection::disconnectFromBus(bus_.name()); }

  int questions = 0;
  // As GNOME's in a new user's first session: it has a name for it only.
  bool hasCollection = true;
  // Whether the program knew of all of them.
  bool wereExpected = true;

 private:
  using Paths = QList<QDBusObjectPath>;

  QString introspect(const QString&) const override { return {}; }
  bool handleMessage(const QDBusMessage& call, const QDBusConnection&) override {
    const QString method = call.member();
    const QDBusObjectPath item(root_ + QStringLiteral("/collection/login/1"));
    const QDBusObjectPath collection(root_ + QStringLiteral("/collection/login"));
    const QDBusObjectPath question(root_ + QStringLiteral("/prompt/1"));
    if (!hasCollection && call.path() == collection.path())
      return bus_.send(call.createErrorReply(QDBusError::UnknownMethod, method));
    if (method == u"SearchItems") return answer(call, {list({}), list({item})});
    if (method == u"ReadAlias") return answer(call, {QVariant::fromValue(collection)});
    if (method == u"Unlock") return answer(call, {list({}), QVariant::fromValue(question)});
    if (method == u"Prompt") return ask(call);
    if (method == u"OpenSession" && call.arguments().value(0).toString() == u"plain")
      return answer(call, {QVariant::fromValue(QDBusVariant(QString())),
                           QVariant::fromValue(QDBusObjectPath(root_ + QStringLiteral("/s")))});
    const QString error = method == u"OpenSession"
                              ? QStringLiteral("org.freedesktop.DBus.Error.NotSupported")
                              : QStringLiteral("org.freedesktop.Secret.Error.IsLocked");
    return bus_.send(call.createErrorReply(error, method));
  }

  static QVariant list(const Paths& paths) { return QVariant::fromValue(paths); }
  bool answer(const QDBusMessage& call, const QVariantList& values) {
    return bus_.send(call.createReply(values));
  }
  bool ask(const QDBusMessage& call) {
    ++questions;
    wereExpected &= platform::SecretsQuestion::isPossible();
    answer(call, {});
    auto closed = QDBusMessage::createSignal(
        call.path(), QStringLiteral("org.freedesktop.Secret.Prompt"), QStringLiteral("Completed"));
    closed.setArguments({true, QVariant::fromValue(QDBusVariant(list({})))});
    return bus_.send(closed);
  }

  const QString root_ = QStringLiteral("/org/freedesktop/secrets");
  QDBusConnection bus_ =
      QDBusConnection::connectToBus(QDBusConnection::SessionBus, QStringLiteral("locked secrets"));
};

}  // namespace platform_test
