// By which address this computer reaches others. What was open at an address that is gone is dead,
// but would hang for half a minute before anybody found out: such connections are ended at once.
// So are those that a new way out has cut off, as a VPN does, when nobody answers there.
#pragma once

#include <memory>

#include <QHostAddress>
#include <QObject>
#include <QSocketNotifier>
#include <QTimer>

namespace platform {

class OwnAddress : public QObject {
  Q_OBJECT

 public:
  explicit OwnAddress(QObject* parent = nullptr);
  ~OwnAddress() override;

 Q_SIGNALS:
  // After a change of the network, or of its cable.
  void changed();

 private:
  void readNews();
  void look();

  QList<QHostAddress> used_;
  int news_;
  std::unique_ptr<QSocketNotifier> reader_;
  QTimer settling_;
  QTimer asking_;
};

}  // namespace platform
