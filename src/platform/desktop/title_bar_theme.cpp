#include "platform/desktop/title_bar_theme.h"

#include "platform/desktop/x11.h"

using namespace Qt::StringLiterals;

namespace platform {

TitleBarTheme::TitleBarTheme(QWindow& window, QDBusConnection bus)
    : window_(window),
      setting_(
          u"org.freedesktop.appearance"_s, u"color-scheme"_s,
          [this](const QVariant& scheme) { apply(scheme); }, std::move(bus)) {}

void TitleBarTheme::apply(const QVariant& colorScheme) {
  constexpr uint prefersDark = 1;
  isDark_ = colorScheme.toUInt() == prefersDark;
  setX11Text(window_, "_GTK_THEME_VARIANT", isDark_ ? "dark" : "light");
}

}  // namespace platform
