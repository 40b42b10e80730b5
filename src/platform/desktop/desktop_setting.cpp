#include "platform/desktop/desktop_setting.h"

#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>

using namespace Qt::StringLiterals;

namespace platform {
namespace {

// The settings portal, which GNOME, KDE and others answer alike.
const QString settingsService = u"org.freedesktop.portal.Desktop"_s;
const QString settingsPath = u"/org/freedesktop/portal/desktop"_s;
const QString settingsInterface = u"org.freedesktop.portal.Settings"_s;

}  // namespace

DesktopSetting::DesktopSetting(QString area, QString key, Tell tell, QDBusConnection bus)
    : area_(std::move(area)), key_(std::move(key)), tell_(std::move(tell)) {
  if (!bus.isConnected()) return;
  bus.connect(settingsService, settingsPath, settingsInterface, u"SettingChanged"_s, this,
              SLOT(settingChanged(QDBusMessage)));
  auto question =
      QDBusMessage::createMethodCall(settingsService, settingsPath, settingsInterface, u"Read"_s);
  question << area_ << key_;
  auto* answer = new QDBusPendingCallWatcher(bus.asyncCall(question), this);
  connect(answer, &QDBusPendingCallWatcher::finished, this, [this, answer] {
    const QDBusPendingReply<QDBusVariant> reply = *answer;
    if (!reply.isError()) this->tell(reply.value().variant());
    answer->deleteLater();
  });
}

void DesktopSetting::settingChanged(const QDBusMessage& message) {
  const QVariantList change = message.arguments();  // Area, key and value.
  if (change.size() == 3 && change[0] == area_ && change[1] == key_) tell(change[2]);
}

void DesktopSetting::tell(QVariant value) const {
  // "Read" wraps its value twice, a change once.
  while (value.canConvert<QDBusVariant>()) value = value.value<QDBusVariant>().variant();
  tell_(value);
}

}  // namespace platform
