#include "platform/desktop/display_awake.h"

#include <optional>

#include <QDBusConnection>
#include <QProcess>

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

TEST(DisplayAwakeTest, HoldsTheScreenSaverWhileItLives) {
  QProcess bus;
  bus.start(u"dbus-daemon"_s, {u"--session"_s, u"--nofork"_s, u"--print-address"_s});
  ASSERT_TRUE(bus.waitForReadyRead());
  const QString address = QString::fromUtf8(bus.readLine().trimmed());
  const auto program = QDBusConnection::connectToBus(address, u"program"_s);
  auto desktop = QDBusConnection::connectToBus(address, u"desktop"_s);
  ScreenSaver saver;
  ASSERT_TRUE(desktop.registerService(u"org.freedesktop.ScreenSaver"_s));
  ASSERT_TRUE(desktop.registerObject(u"/org/freedesktop/ScreenSaver"_s, &saver,
                                     QDBusConnection::ExportAllSlots));

  std::optional<platform::DisplayAwake> awake(std::in_place, u"In a meeting"_s, program);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return saver.held.size() == 1; }));
  testing_kit::deliverEvents();
  awake.reset();
  EXPECT_TRUE(testing_kit::waitUntil([&] { return saver.held.isEmpty(); }));

  // Ended before the desktop has answered.
  awake.emplace(u"In a meeting"_s, program);
  awake.reset();
  EXPECT_TRUE(testing_kit::waitUntil([&] { return saver.given == 2 && saver.held.isEmpty(); }));

  for (const auto* name : {"program", "desktop"})
    QDBusConnection::disconnectFromBus(QLatin1StringView(name));
  bus.terminate();
  bus.waitForFinished();
}

}  // namespace

#include "display_awake_test.moc"
