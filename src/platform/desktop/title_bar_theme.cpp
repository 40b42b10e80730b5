#include "platform/desktop/title_bar_theme.h"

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

TitleBarTheme::TitleBarTheme(QWindow& window, QDBusConnection bus) : window_(window) {
  if (!bus.isConnected()) return;
  bus.connect(service, path, interface, u"SettingChanged"_s, this,
              SLOT(settingChanged(QDBusMessage)));
  auto question = QDBusMessage::createMethodCall(service, path, interface, u"Read"_s);
  question << appearance << colorSchemeKey;
  auto* answer = new QDBusPendingCallWatcher(bus.asyncCall(question), this);
  connect(answer, &QDBusPendingCallWatcher::finished, this, [this, answer] {
    const QDBusPendingReply<QDBusVariant> reply = *answer;
    if (!reply.isError()) apply(reply.value().variant());
    answer->deleteLater();
  });
}

void TitleBarTheme::settingChanged(const QDBusMessage& message) {
  const QVariantList change = message.arguments();  // Area, key and value.
  if (change.size() == 3 && change[0] == appearance && change[1] == colorSchemeKey)
    apply(change[2]);
}

void TitleBarTheme::apply(const QVariant& colorScheme) {
  // "Read" wraps its value twice, a change once.
  QVariant value = colorScheme;
  while (value.canConvert<QDBusVariant>()) value = value.value<QDBusVariant>().variant();
  constexpr uint prefersDark = 1;
  isDark_ = value.toUInt() == prefersDark;
  setX11Text(window_, "_GTK_THEME_VARIANT", isDark_ ? "dark" : "light");
}

}  // namespace platform
