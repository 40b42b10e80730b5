#include "platform/desktop/system_language.h"

#include <QDBusMessage>

#include "private_bus.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;

namespace {

TEST(SystemLanguageTest, IsToldWhenItChanges) {
  platform_test::PrivateBus bus;
  const auto program = bus.connect(u"program"_s);
  const auto system = bus.connect(u"system"_s);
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
}

}  // namespace
