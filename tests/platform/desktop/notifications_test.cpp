#include "platform/desktop/notifications.h"

#include <QProcess>

#include "testing/testing.h"

using namespace Qt::StringLiterals;
using testing_kit::waitUntil;

namespace {

// A desktop's notification service on a bus of its own. It answers when the test says.
class NotificationService : public QObject {
  Q_OBJECT
  Q_CLASSINFO("D-Bus Interface", "org.freedesktop.Notifications")

 public:
  QMap<uint, QString> shown;
  uint given = 0;

 public Q_SLOTS:
  QStringList GetCapabilities() { return {u"actions"_s, u"body"_s, u"body-markup"_s}; }
  uint Notify(const QString&, uint replaces, const QString&, const QString& title,
              const QString& body, const QStringList&, const QVariantMap&, int) {
    const uint id = replaces ? replaces : ++given;
    shown[id] = title + u": "_s + body;
    return id;
  }
  void CloseNotification(uint id) { shown.remove(id); }

 Q_SIGNALS:
  void ActivationToken(uint id, const QString& token);
  void ActionInvoked(uint id, const QString& action);
  void NotificationClosed(uint id, uint reason);
};

TEST(DesktopNotificationsTest, ShowsOneForEachKeyAndHearsWhenItIsClicked) {
  QProcess bus;
  bus.start(u"dbus-daemon"_s, {u"--session"_s, u"--nofork"_s, u"--print-address"_s});
  ASSERT_TRUE(bus.waitForReadyRead());
  const QString address = QString::fromUtf8(bus.readLine().trimmed());
  const auto program = QDBusConnection::connectToBus(address, u"notifying"_s);
  auto desktop = QDBusConnection::connectToBus(address, u"notified"_s);
  NotificationService service;
  ASSERT_TRUE(desktop.registerService(u"org.freedesktop.Notifications"_s));
  ASSERT_TRUE(
      desktop.registerObject(u"/org/freedesktop/Notifications"_s, &service,
                             QDBusConnection::ExportAllSlots | QDBusConnection::ExportAllSignals));

  std::optional<platform::DesktopNotifications> notifications(std::in_place, program);
  QStringList clicks;
  QObject::connect(&*notifications, &platform::DesktopNotifications::clicked,
                   [&](int key, const QByteArray& token) {
                     clicks += QString::number(key) + u' ' + QString::fromUtf8(token);
                   });
  const auto shows = [&](const QStringList& texts) {
    return waitUntil([&] { return service.shown.values() == texts; });
  };
  // The second one comes before the desktop has answered the first.
  notifications->show(7, {u"Door"_s, u"Ann"_s});
  notifications->show(7, {u"Door"_s, u"<b>Ben</b> & Ann"_s});
  EXPECT_TRUE(shows({u"Door: &lt;b&gt;Ben&lt;/b&gt; &amp; Ann"_s}));
  notifications->show(8, {u"Door"_s, u"Cy"_s});
  EXPECT_TRUE(waitUntil([&] { return service.shown.size() == 2; }));
  notifications->withdraw(8);
  EXPECT_TRUE(waitUntil([&] { return service.shown.size() == 1; }));

  Q_EMIT service.ActivationToken(1, u"token"_s);
  Q_EMIT service.ActionInvoked(99, u"default"_s);  // of another program
  Q_EMIT service.ActionInvoked(1, u"default"_s);
  EXPECT_TRUE(waitUntil([&] { return !clicks.isEmpty(); }));
  EXPECT_EQ(clicks, QStringList{u"7 token"_s});

  // The user has closed it: the same words are news again.
  service.shown.clear();
  Q_EMIT service.NotificationClosed(1, 2);
  testing_kit::deliverEvents();
  EXPECT_TRUE(waitUntil([&] {
    notifications->show(7, {u"Door"_s, u"<b>Ben</b> & Ann"_s});
    return !service.shown.isEmpty();
  }));
  notifications.reset();
  EXPECT_TRUE(shows({})) << "nobody would answer the click";

  // Without a service nothing happens.
  desktop.unregisterService(u"org.freedesktop.Notifications"_s);
  platform::DesktopNotifications unheard(program);
  unheard.show(7, {u"Door"_s, u"Ann"_s});
  platform::DesktopNotifications lonely(QDBusConnection(u"no bus"_s));
  lonely.show(7, {u"Door"_s, u"Ann"_s});
  testing_kit::deliverEvents();

  for (const auto* name : {"notifying", "notified"})
    QDBusConnection::disconnectFromBus(QLatin1StringView(name));
  bus.terminate();
  bus.waitForFinished();
}

}  // namespace

#include "notifications_test.moc"
