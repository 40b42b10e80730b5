// Keeps a window's title bar dark or light as the desktop's setting says.
#pragma once

#include <QDBusConnection>
#include <QDBusMessage>
#include <QObject>
#include <QWindow>

namespace platform {

class TitleBarTheme : public QObject {
  Q_OBJECT

 public:
  explicit TitleBarTheme(QWindow& window, QDBusConnection bus = QDBusConnection::sessionBus());

  bool isDark() const { return isDark_; }

 private Q_SLOTS:
  void settingChanged(const QDBusMessage& message);

 private:
  void apply(const QVariant& colorScheme);

  QWindow& window_;
  bool isDark_ = false;
};

}  // namespace platform
