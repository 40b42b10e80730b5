// Networks that are not as they should be.
#pragma once

#include <memory>

#include <QSslCertificate>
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

// A way to a port here that can be closed: whoever uses it is cut off, and whoever tries it is
// refused. What does not lead through it goes on.
class Gate {
 public:
  // A secure one has this certificate.
  explicit Gate(quint16 port, bool isSecure = false);
  static QSslCertificate certificate();

  quint16 port() const { return port_; }
  void close();
  void open();

 private:
  const std::unique_ptr<QTcpServer> server_;
  quint16 port_ = 0;
};

}  // namespace testing_kit
