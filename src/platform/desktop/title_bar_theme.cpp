#include "platform/desktop/title_bar_theme.h"

#include <QDBusConnection>
#include <QDBusMessage>
#include <QDBusPendingCallWatcher>
#include <QDBusPendingReply>

#include "platform/desktop/x11.h"

using namespace Qt::StringLiterals;

namespace platform {
namespace {

// The settings portal, which GNOME, KDE and others answer alike.
const QString service = u"org.freedesktop.portal.Desktop"_s;
const QString path = u"/org/freedesktop/portal/desktop"_s;
const QString interface = u"org.freedesktop.portal.Settings"_s;
const QString appearance = u"org.freedesktop.appearance"_s;
const QString colorSchemeKey = u"color-scheme"_s;

}  // namespace

TitleBarTheme::TitleBarTheme(QWindow& window) : window_(window) {
  auto bus = QDBusConnection::sessionBus();
  if (!bus.isConnected()) return;
  bus.connect(service, path, interface, u"SettingChanged"_s, this,
              SLOT(settingChanged(QString, QString, QDBusVariant)));
  auto question = QDBusMessage::createMethodCall(service, path, interface, u"Read"_s);
  question << appearance << colorSchemeKey;
  auto* answer = new QDBusPendingCallWatcher(bus.asyncCall(question), this);
  connect(answer, &QDBusPendingCallWatcher::finished, this, [this, answer] {
    const QDBusPendingReply<QDBusVariant> reply = *answer;
    if (!reply.isError()) apply(reply.value().variant());
    answer->deleteLater();
  });
}

void TitleBarTheme::settingChanged(const QString& area, const QString& key,
                                   const QDBusVariant& value) {
  if (area == appearance && key == colorSchemeKey) apply(value.variant());
}

void TitleBarTheme::apply(const QVariant& colorScheme) {
  // "Read" wraps its value twice.
  const QVariant value = colorScheme.canConvert<QDBusVariant>()
                             ? colorScheme.value<QDBusVariant>().variant()
                             : colorScheme;
  constexpr uint prefersDark = 1;
  const bool dark = value.toUInt() == prefersDark;
  setX11Text(window_, "_GTK_THEME_VARIANT", dark ? "dark" : "light");
}

}  // namespace platform
