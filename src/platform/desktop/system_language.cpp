#include "platform/desktop/system_language.h"

#include <unistd.h>

using namespace Qt::StringLiterals;

namespace platform {
namespace {

// "fr_CA.UTF-8" is French, "fr:en" French and else English.
QStringList languagesIn(const QString& value) {
  QStringList languages;
  for (const auto& one : value.split(u':', Qt::SkipEmptyParts))
    languages += one.section(u'.', 0, 0).section(u'@', 0, 0);
  return languages;
}

// The settings as a shell would have them: the first that is there counts.
QStringList languagesOf(const QStringList& settings) {
  for (const auto& name : {u"LANGUAGE="_s, u"LC_ALL="_s, u"LC_MESSAGES="_s, u"LANG="_s})
    for (const auto& setting : settings)
      if (setting.startsWith(name) && setting != name)
        return languagesIn(setting.sliced(name.size()));
  return {};
}

}  // namespace

SystemLanguage::SystemLanguage(std::function<void(QStringList)> changed, QDBusConnection bus)
    : changed_(std::move(changed)) {
  const QString account = u"/org/freedesktop/Accounts/User"_s + QString::number(getuid());
  for (const auto& path : {u"/org/freedesktop/locale1"_s, account})
    bus.connect(QString(), path, u"org.freedesktop.DBus.Properties"_s, u"PropertiesChanged"_s, this,
                SLOT(propertiesChanged(QString, QVariantMap)));
}

void SystemLanguage::propertiesChanged(const QString&, const QVariantMap& values) {
  const auto languages = values.contains(u"Locale"_s)
                             ? languagesOf(values[u"Locale"_s].toStringList())
                             : languagesIn(values.value(u"Language"_s).toString());
  if (!languages.isEmpty()) changed_(languages);
}

}  // namespace platform
