#include "platform/desktop/system_language.h"

#include <QDBusMessage>
#include <QProcess>

#include "testing/testing.h"

using namespace Qt::StringLiterals;

namespace {

TEST(SystemLanguageTest, IsToldWhenItChanges) {
  QProcess bus;
  bus.start(u"dbus-daemon"_s, {u"--session"_s, u"--nofork"_s, u"--print-address"_s});
  ASSERT_TRUE(bus.waitForReadyRead());
  const QString address = QString::fromUtf8(bus.readLine().trimmed());
  const auto program = QDBusConnection::connectToBus(address, u"program"_s);
  const auto system = QDBusConnection::connectToBus(address, u"system"_s);
  QStringList languages;
  const platform::SystemLanguage watch([&](const QStringList& next) { languages = next; }, program);

  // The bus may not yet know that somebody listens, so it is told until it was heard.
  const auto becomes = [&](const QString& property, const QVariant& value,
                           const QStringList& expected) {
    return testing_kit::waitUntil([&] {
      auto change =
          QDBusMessage::createSignal(u"/org/freedesktop/locale1"_s,
                                     u"org.freedesktop.DBus.Properties"_s, u"PropertiesChanged"_s);
      change << u"org.freedesktop.locale1"_s << QVariantMap{{property, value}} << QStringList();
      system.send(change);
      return languages == expected;
    });
  };
  EXPECT_TRUE(
      becomes(u"Locale"_s, QStringList{u"LANG=de_DE.UTF-8"_s, u"LANGUAGE="_s}, {u"de_DE"_s}));
  EXPECT_TRUE(becomes(u"Locale"_s, QStringList{u"LANG=en_US.UTF-8"_s, u"LANGUAGE=fr_CA:en"_s},
                      {u"fr_CA"_s, u"en"_s}));
  EXPECT_TRUE(becomes(u"Language"_s, u"es_ES.UTF-8"_s, {u"es_ES"_s}));

  for (const auto* name : {"program", "system"})
    QDBusConnection::disconnectFromBus(QLatin1StringView(name));
  bus.terminate();
  bus.waitForFinished();
}

}  // namespace
