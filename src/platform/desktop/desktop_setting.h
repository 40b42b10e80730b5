// A setting of the desktop, as it is and as it changes.
#pragma once

#include <functional>

#include <QDBusConnection>
#include <QDBusMessage>
#include <QObject>
#include <QVariant>

namespace platform {

class DesktopSetting : public QObject {
  Q_OBJECT

 public:
  using Tell = std::function<void(const QVariant& value)>;

  // Tells nothing where the desktop has no such setting.
  DesktopSetting(QString area, QString key, Tell tell, QDBusConnection bus);

 private Q_SLOTS:
  void settingChanged(const QDBusMessage& message);

 private:
  void tell(QVariant value) const;

  QString area_;
  QString key_;
  Tell tell_;
};

}  // namespace platform
