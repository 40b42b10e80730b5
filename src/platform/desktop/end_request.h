// Tells when the system asks the program to end, as when somebody logs out. Without this it would
// be gone at once, and the others in a meeting would see its user for a while longer.
#pragma once

#include <memory>

#include <QObject>
#include <QSocketNotifier>

namespace platform {

class EndRequest : public QObject {
  Q_OBJECT

 public:
  explicit EndRequest(QObject* parent = nullptr);

 Q_SIGNALS:
  void asked();

 private:
  std::unique_ptr<QSocketNotifier> reader_;
};

}  // namespace platform
