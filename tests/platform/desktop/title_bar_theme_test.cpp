#include "platform/desktop/title_bar_theme.h"

#include <QDBusVariant>
#include <QDBusVirtualObject>
#include <QProcess>

#include "testing/testing.h"

using namespace Qt::StringLiterals;

namespace {

constexpr uint dark = 1;
constexpr uint light = 2;
const QString path = u"/org/freedesktop/portal/desktop"_s;

QVariant wrapped(const QVariant& value) { return QVariant::fromValue(QDBusVariant(value)); }

// A desktop's settings, where people prefer it dark.
class Portal : public QDBusVirtualObject {
 public:
  QString introspect(const QString&) const override { return {}; }
  bool handleMessage(const QDBusMessage& question, const QDBusConnection& bus) override {
    return bus.send(question.createReply(wrapped(wrapped(dark))));
  }
};

TEST(TitleBarThemeTest, FollowsTheDesktopWhileItRuns) {
  QProcess daemon;
  daemon.start(u"dbus-daemon"_s, {u"--session"_s, u"--nofork"_s, u"--print-address"_s});
  ASSERT_TRUE(daemon.waitForReadyRead());
  const QString address = QString::fromUtf8(daemon.readLine().trimmed());
  auto desktop = QDBusConnection::connectToBus(address, u"settings"_s);
  Portal portal;
  ASSERT_TRUE(desktop.registerVirtualObject(path, &portal));
  ASSERT_TRUE(desktop.registerService(u"org.freedesktop.portal.Desktop"_s));
  {
    QWindow window;
    const platform::TitleBarTheme theme(window,
                                        QDBusConnection::connectToBus(address, u"window"_s));
    EXPECT_TRUE(testing_kit::waitUntil([&] { return theme.isDark(); }));
    auto change =
        QDBusMessage::createSignal(path, u"org.freedesktop.portal.Settings"_s, u"SettingChanged"_s);
    change << u"org.freedesktop.appearance"_s << u"color-scheme"_s << wrapped(light);
    desktop.send(change);
    EXPECT_TRUE(testing_kit::waitUntil([&] { return !theme.isDark(); }));
  }
  for (const auto* name : {"settings", "window"})
    QDBusConnection::disconnectFromBus(QLatin1StringView(name));
  daemon.terminate();
  daemon.waitForFinished();
}

}  // namespace
