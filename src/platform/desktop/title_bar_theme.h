// Keeps a window's title bar dark or light as the desktop's setting says.
#pragma once

#include <QDBusVariant>
#include <QObject>
#include <QWindow>

namespace platform {

class TitleBarTheme : public QObject {
  Q_OBJECT

 public:
  explicit TitleBarTheme(QWindow& window);

 private Q_SLOTS:
  void settingChanged(const QString& area, const QString& key, const QDBusVariant& value);

 private:
  void apply(const QVariant& colorScheme);

  QWindow& window_;
};

}  // namespace platform
