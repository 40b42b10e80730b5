// A web server on this machine that waits for one request: where a browser returns to after a
// sign-in.
#pragma once

#include <QTcpServer>
#include <QTcpSocket>

#include "kit/tasks.h"
#include "kit/uri.h"

namespace services {

class LoopbackServer {
 public:
  // On a free port; throws std::runtime_error when there is none. Any program and any web page may
  // ask here: whatever is not awaited gets this page, and the waiting goes on.
  LoopbackServer(std::function<bool(const kit::Uri&)> isAwaited, QString pageForOthers);

  // The browser resolves the name; we listen on the IPv4 address only.
  QString address() const;

  // The address of the request that was awaited.
  kit::Completer<kit::Uri> request() const { return request_; }

  // Answers it. Ends after the page is on its way to the browser.
  kit::Task<> answer(int status, QString html);

 private:
  void accept();
  void read(QTcpSocket* socket);

  const std::function<bool(const kit::Uri&)> isAwaited_;
  const QString pageForOthers_;
  QTcpServer server_;
  QTcpSocket* caller_ = nullptr;
  kit::Completer<kit::Uri> request_;
};

}  // namespace services
