// A web server on this machine that takes one request: where a browser returns to after a sign-in.
#pragma once

#include <QTcpServer>
#include <QTcpSocket>

#include "kit/tasks.h"
#include "kit/uri.h"

namespace services {

class LoopbackServer {
 public:
  // On a free port; throws std::runtime_error when there is none.
  LoopbackServer();

  // The browser resolves the name; we listen on the IPv4 address only.
  QString address() const;

  // The first request's address. Connections without a request do not count.
  kit::Completer<kit::Uri> request() const { return request_; }

  // Ends after the page is on its way to the browser.
  kit::Task<> answer(int status, QString html);

 private:
  void accept();
  void read(QTcpSocket* socket);

  QTcpServer server_;
  QTcpSocket* caller_ = nullptr;
  kit::Completer<kit::Uri> request_;
};

}  // namespace services
