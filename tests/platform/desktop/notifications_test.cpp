#include "platform/desktop/notifications.h"

#include <QDBusMessage>
#include <QGuiApplication>

#include "private_bus.h"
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
  QString name;  // as the service calls itself
  QStringList actions;
  QVariantMap hints;

 public Q_SLOTS:
  QString GetServerInformation(QString&, QString&, QString&) { return name; }
  QStringList GetCapabilities() { return {u"actions"_s, u"body"_s, u"body-markup"_s}; }
  uint Notify(const QString&, uint replaces, const QString&, const QString& title,
              const QString& body, const QStringList& offered, const QVariantMap& details, int) {
    actions = offered;
    hints = details;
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

class DesktopNotificationsTest : public testing::Test {
 protected:
  void SetUp() override {
    ASSERT_TRUE(desktop.registerService(u"org.freedesktop.Notifications"_s));
    ASSERT_TRUE(desktop.registerObject(
        u"/org/freedesktop/Notifications"_s, &service,
        QDBusConnection::ExportAllSlots | QDBusConnection::ExportAllSignals));
  }
  // What the service has said before this has been heard then.
  void hear() const {
    const QString name = u"org.freedesktop.Notifications"_s;
    program.call(QDBusMessage::createMethodCall(name, u"/org/freedesktop/Notifications"_s, name,
                                                u"GetCapabilities"_s),
                 QDBus::BlockWithGui);
    testing_kit::deliverEvents();
  }

  platform_test::PrivateBus bus;
  const QDBusConnection program = bus.connect(u"notifying"_s);
  QDBusConnection desktop = bus.connect(u"notified"_s);
  NotificationService service;
};

TEST_F(DesktopNotificationsTest, ShowsOneForEachKeyAndHearsWhenItIsClicked) {
  service.name = u"Plasma"_s;
  QGuiApplication::setDesktopFileName(u"entry"_s);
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
  notifications->show(7, {u"Door"_s, u"<b>Ben</b> & Ann"_s, u"View"_s});
  EXPECT_TRUE(shows({u"Door: &lt;b&gt;Ben&lt;/b&gt; &amp; Ann"_s}));
  notifications->show(8, {u"Door"_s, u"Cy"_s, u"View"_s});
  EXPECT_TRUE(waitUntil([&] { return service.shown.size() == 2; }));
  notifications->withdraw(8);
  EXPECT_TRUE(waitUntil([&] { return service.shown.size() == 1; }));

  Q_EMIT service.ActivationToken(1, u"token"_s);
  Q_EMIT service.ActionInvoked(99, u"default"_s);  // of another program
  Q_EMIT service.ActionInvoked(1, u"default"_s);
  EXPECT_TRUE(waitUntil([&] { return !clicks.isEmpty(); }));
  EXPECT_EQ(clicks, QStringList{u"7 token"_s});
  EXPECT_EQ(service.actions, QStringList({u"default"_s, u"View"_s}))
      << "without the first nobody tells of the click, without the second Xfce does not";
  EXPECT_EQ(service.hints, QVariantMap({{u"desktop-entry"_s, u"entry"_s}, {u"resident"_s, true}}));
  EXPECT_TRUE(shows({})) << "it has been read";

  // The user has closed it: the same words are news again.
  const auto showsAgain = [&] {
    return waitUntil([&] {
      notifications->show(7, {u"Door"_s, u"<b>Ben</b> & Ann"_s, u"View"_s});
      return !service.shown.isEmpty();
    });
  };
  EXPECT_TRUE(showsAgain());
  hear();
  service.shown.clear();
  Q_EMIT service.NotificationClosed(service.given, 2);
  testing_kit::deliverEvents();
  EXPECT_TRUE(showsAgain());
  notifications.reset();
  EXPECT_TRUE(shows({})) << "nobody would answer the click";

  // Without a service nothing happens.
  desktop.unregisterService(u"org.freedesktop.Notifications"_s);
  platform::DesktopNotifications unheard(program);
  unheard.show(7, {u"Door"_s, u"Ann"_s});
  platform::DesktopNotifications lonely(QDBusConnection(u"no bus"_s));
  lonely.show(7, {u"Door"_s, u"Ann"_s});
  testing_kit::deliverEvents();
}

// Only critical ones are seen while a screen is shared, and these never go by.
TEST_F(DesktopNotificationsTest, PlasmaShowsThatSomebodyWaitsUntilTheUserIsBack) {
  service.name = u"Plasma"_s;
  platform::DesktopNotifications notifications(program);
  notifications.show(7, {u"Door"_s, u"Ann"_s, u"View"_s, true});
  ASSERT_TRUE(waitUntil([&] { return service.shown.size() == 1; }));
  EXPECT_EQ(service.hints.value(u"urgency"_s), QVariant::fromValue(uchar(2)));
  EXPECT_FALSE(service.hints.contains(u"resident"_s)) << "after a crash a click could not close it";
  hear();
  Q_EMIT qGuiApp->applicationStateChanged(Qt::ApplicationActive);
  EXPECT_TRUE(waitUntil([&] { return service.shown.isEmpty(); }));
}

// GNOME's tells nothing of a click, and lets no program come to the front by itself.
TEST_F(DesktopNotificationsTest, AServiceThatOpensTheWindowIsLeftToDoIt) {
  service.name = u"gnome-shell"_s;
  platform::DesktopNotifications notifications(program);
  QList<int> clicks;
  QObject::connect(&notifications, &platform::DesktopNotifications::clicked,
                   [&](int key) { clicks += key; });
  for (const int key : {7, 8}) {
    notifications.show(key, {u"Door"_s, u"Ann"_s});
    ASSERT_TRUE(waitUntil([&] { return service.shown.size() == key - 6; }));
    EXPECT_TRUE(service.actions.isEmpty());
    EXPECT_FALSE(service.hints.contains(u"resident"_s)) << "it would not end with the click";
  }
  hear();
  constexpr uint byUser = 2, byItself = 1;
  Q_EMIT service.NotificationClosed(1, byItself);
  Q_EMIT service.NotificationClosed(2, byUser);
  hear();
  Q_EMIT qGuiApp->applicationStateChanged(Qt::ApplicationActive);
  EXPECT_TRUE(waitUntil([&] { return !clicks.isEmpty(); }));
  EXPECT_EQ(clicks, QList<int>{8});
}

}  // namespace

#include "notifications_test.moc"
