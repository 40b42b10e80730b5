// Keeps the display from going dark and locking.
#pragma once

#include <memory>

#include <QDBusConnection>
#include <QString>

namespace platform {

// On while it lives. The reason is shown by some desktops. Does nothing where nobody answers.
class DisplayAwake {
 public:
  explicit DisplayAwake(const QString& reason,
                        const QDBusConnection& bus = QDBusConnection::sessionBus());
  ~DisplayAwake();
  DisplayAwake(const DisplayAwake&) = delete;
  DisplayAwake& operator=(const DisplayAwake&) = delete;

 private:
  struct Request;
  std::shared_ptr<Request> request_;
};

}  // namespace platform
