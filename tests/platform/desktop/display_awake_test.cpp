#include "platform/desktop/display_awake.h"

#include <optional>

#include <QDBusMessage>
#include <QDBusVirtualObject>
#include <QEventLoop>
#include <QTimer>

#include "private_bus.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;

namespace {

// A desktop's screen saver on a bus of its own.
class ScreenSaver : public QObject {
  Q_OBJECT
  Q_CLASSINFO("D-Bus Interface", "org.freedesktop.ScreenSaver")

 public:
  QList<uint> held;
  uint given = 0;

 public Q_SLOTS:
  uint Inhibit(const QString&, const QString&) {
    held += ++given;
    return given;
  }
  void UnInhibit(uint cookie) { held.removeOne(cookie); }
};

// While the program runs, other than reset().
void release(std::optional<platform::DisplayAwake>& awake) {
  QEventLoop program;
  QTimer::singleShot(0, &program, [&] {
    awake.reset();
    program.quit();
  });
  program.exec();
}

TEST(DisplayAwakeTest, HoldsTheScreenSaverWhileItLives) {
  platform_test::PrivateBus bus;
  const auto program = bus.connect(u"program"_s);
  auto desktop = bus.connect(u"desktop"_s);
  ScreenSaver saver;
  ASSERT_TRUE(desktop.registerService(u"org.freedesktop.ScreenSaver"_s));
  ASSERT_TRUE(desktop.registerObject(u"/org/freedesktop/ScreenSaver"_s, &saver,
                                     QDBusConnection::ExportAllSlots));

  std::optional<platform::DisplayAwake> awake(std::in_place, u"In a meeting"_s, program);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return saver.held.size() == 1; }));
  testing_kit::deliverEvents();
  release(awake);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return saver.held.isEmpty(); }));

  // Ended before the desktop has answered.
  awake.emplace(u"In a meeting"_s, program);
  release(awake);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return saver.given == 2 && saver.held.isEmpty(); }));

  // A program that ends takes nothing back: its session might not wait for its goodbye then.
  awake.emplace(u"In a meeting"_s, program);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return saver.given == 3; }));
  awake.reset();
  awake.emplace(u"In a meeting"_s, program);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return saver.given == 4; }));
  release(awake);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return !saver.held.contains(4); }));
  EXPECT_THAT(saver.held, testing::ElementsAre(3));
}

// Some desktops have no screen saver that could be asked, others let the machine sleep all the
// same.
class Keepers : public QDBusVirtualObject {
 public:
  QStringList asked, released;

  QString introspect(const QString&) const override { return {}; }
  bool handleMessage(const QDBusMessage& message, const QDBusConnection& bus) override {
    const bool isRelease = message.signature() == "u"_L1;
    const QString cookie = isRelease ? message.arguments().first().toString() : QString();
    (isRelease ? released : asked) +=
        message.interface() + u'.' + message.member() + u' ' + message.signature() + cookie;
    return bus.send(message.createReply(uint(asked.size())));
  }
};

TEST(DisplayAwakeTest, AsksWhoeverLetsItSleep) {
  platform_test::PrivateBus bus;
  const auto program = bus.connect(u"program"_s);
  auto desktop = bus.connect(u"desktop"_s);
  Keepers keepers;
  ASSERT_TRUE(desktop.registerVirtualObject(u"/org"_s, &keepers, QDBusConnection::SubPath));
  for (const auto& name : {u"org.gnome.SessionManager"_s, u"org.freedesktop.PowerManagement"_s})
    ASSERT_TRUE(desktop.registerService(name));

  std::optional<platform::DisplayAwake> awake(std::in_place, u"In a meeting"_s, program);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return keepers.asked.size() == 2; }));
  EXPECT_THAT(keepers.asked,
              testing::ElementsAre(u"org.gnome.SessionManager.Inhibit susu"_s,
                                   u"org.freedesktop.PowerManagement.Inhibit.Inhibit ss"_s));
  release(awake);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return keepers.released.size() == 2; }));
  EXPECT_THAT(keepers.released, testing::UnorderedElementsAre(
                                    u"org.gnome.SessionManager.Uninhibit u1"_s,
                                    u"org.freedesktop.PowerManagement.Inhibit.UnInhibit u2"_s));
}

}  // namespace

#include "display_awake_test.moc"
