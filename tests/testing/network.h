// Networks that are not as they should be.
#pragma once

#include <QStringList>
#include <QTcpServer>

namespace testing_kit {

// While it lives, a name leads to a port here, and before that to an IPv6 address at which nobody
// answers.
class DeafAddress {
 public:
  explicit DeafAddress(quint16 port);
  ~DeafAddress();
  DeafAddress(const DeafAddress&) = delete;
  DeafAddress& operator=(const DeafAddress&) = delete;

  // False where there is no IPv6 at all.
  bool isPossible() const { return !sockets_.isEmpty(); }
  static QString name();

 private:
  QList<int> sockets_;
};

// While it lives, the desktop's settings name this proxy, which leads every name to this computer.
class OnlyWayOut {
 public:
  OnlyWayOut();
  ~OnlyWayOut();
  OnlyWayOut(const OnlyWayOut&) = delete;
  OnlyWayOut& operator=(const OnlyWayOut&) = delete;

  QStringList asked;  // "host:port"

 private:
  void serve(QTcpSocket* client);

  QTcpServer server_;
};

}  // namespace testing_kit
