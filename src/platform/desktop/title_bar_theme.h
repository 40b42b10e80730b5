// Keeps a window's title bar dark or light as the desktop's setting says.
#pragma once

#include <QWindow>

#include "platform/desktop/desktop_setting.h"

namespace platform {

class TitleBarTheme {
 public:
  explicit TitleBarTheme(QWindow& window, QDBusConnection bus = QDBusConnection::sessionBus());

  bool isDark() const { return isDark_; }

 private:
  void apply(const QVariant& colorScheme);

  QWindow& window_;
  bool isDark_ = false;
  DesktopSetting setting_;
};

}  // namespace platform
