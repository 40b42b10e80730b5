// Notices when somebody changes the language of the system, or of his account, while the program
// runs.
#pragma once

#include <functional>

#include <QDBusConnection>
#include <QObject>
#include <QStringList>

namespace platform {

class SystemLanguage : public QObject {
  Q_OBJECT

 public:
  // Calls with the languages, the preferred one first. Nothing happens where nobody tells.
  explicit SystemLanguage(std::function<void(QStringList)> changed,
                          QDBusConnection bus = QDBusConnection::systemBus());

 private Q_SLOTS:
  void propertiesChanged(const QString& interface, const QVariantMap& values);

 private:
  std::function<void(QStringList)> changed_;
};

}  // namespace platform
