// The program's own network connections, also those of its libraries. Whoever uses one that is
// ended here notices at once, and connects anew or gives up; a dead line would keep him waiting.
#pragma once

#include <QHostAddress>
#include <QList>
#include <QTimer>

namespace platform {

struct OpenConnection {
  QHostAddress own;
  QHostAddress peer;
};
QList<OpenConnection> openConnections();

void endConnectionsFrom(const QList<QHostAddress>& own);
void endConnectionsTo(const QList<QHostAddress>& others, quint16 port);

// For the time of connecting to a server. Where it has IPv6 and IPv4, and this computer's IPv6 is
// dead, whoever connects would wait at the first address for as long as he has; so he goes on to
// the next one after a second.
class PromptConnecting {
 public:
  // Who connects is `socket`, which must outlive this object, or else a library.
  explicit PromptConnecting(const QString& host, const QObject* socket = nullptr);
  ~PromptConnecting();
  PromptConnecting(const PromptConnecting&) = delete;
  PromptConnecting& operator=(const PromptConnecting&) = delete;

 private:
  const QObject* const socket_;
  QTimer looking_;
};

}  // namespace platform
