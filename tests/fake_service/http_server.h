// A small HTTP server on loopback that answers as the test says, also badly.
#pragma once

#include <functional>

#include <QHash>
#include <QPointer>
#include <QTcpServer>
#include <QTcpSocket>

namespace fake_service {

struct ServerCall {
  QByteArray method;
  QByteArray target;                      // path and query as sent
  QHash<QByteArray, QByteArray> headers;  // names in lower case
  QByteArray body;
};

struct ServerAnswer {
  int status = 200;
  QByteArray body;
  QByteArray contentType = "application/json";
  QList<QByteArray> headers;  // whole lines
  qsizetype cutAfter = -1;    // hangs up behind so many bytes of the body
  bool silent = false;        // never answers
  bool drips = false;         // the body comes byte by byte, see drip()
  bool hangUp = false;        // ends the connection in place of an answer
};

class HttpServer {
 public:
  HttpServer();

  std::function<ServerAnswer(const ServerCall&)> answer;
  QList<ServerCall> calls;
  int connections = 0;  // so far

  QString address() const;
  // Sends another byte of the answers that drip.
  void drip(qsizetype size = 1);
  // Ends all connections with a last word that answers no call, as services do with idle ones.
  void sayFarewell();

 private:
  struct Drops {
    QPointer<QTcpSocket> socket;
    QByteArray rest;
  };
  void serve(QTcpSocket* socket);

  QTcpServer server_;
  QList<Drops> dripping_;
};

}  // namespace fake_service
