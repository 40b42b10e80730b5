// Ends the program's event loop when the system asks for it, as when somebody logs out. Without
// this it would be gone at once, and the others in a meeting would see its user for a while longer.
// No window is asked whether it may close: nobody is there to answer.
#pragma once

#include <memory>

#include <QDBusConnection>
#include <QObject>
#include <QSocketNotifier>

#include "kit/task.h"

namespace platform {

class EndRequest : public QObject {
  Q_OBJECT
 public:
  explicit EndRequest(const QDBusConnection& bus = QDBusConnection::sessionBus());

 protected:
  bool eventFilter(QObject* watched, QEvent* event) override;

 private Q_SLOTS:
  void agree();

 private:
  void followSession();

  QDBusConnection bus_;
  QString place_;  // at the session manager's
  std::unique_ptr<QSocketNotifier> reader_;
};

// What the program still does when it has ended: runs the events until the task is over, however
// often the system asks meanwhile.
void finish(const kit::Task<>& task);

}  // namespace platform
