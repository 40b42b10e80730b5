// The program's own network connections, also those of its libraries. Whoever uses one that is
// ended here notices at once, and connects anew or gives up; a dead line would keep him waiting.
#pragma once

#include <chrono>

#include <QAbstractSocket>
#include <QHostAddress>
#include <QList>
#include <QNetworkProxy>
#include <QTimer>
#include <QUrl>

namespace platform {

struct OpenConnection {
  QHostAddress own;
  QHostAddress peer;
};
QList<OpenConnection> openConnections();

void endConnectionsFrom(const QList<QHostAddress>& own);

// The address from which this computer would open a connection to somebody; none without a way.
QHostAddress wayTo(const QHostAddress& peer);

// For connections that would begin at another address now. Behind a VPN that was switched on nobody
// hears them, beside a cable that was plugged in they go on: so the system asks the other end every
// second, and those are ended where nothing has come back for so long.
void askOldWays();
void endUnheardOldWays(std::chrono::milliseconds silence);
// Whether this is one of them.
bool isOldWay(const QAbstractSocket& connection);

// Whether all that was sent over it has been received.
bool isHeard(const QAbstractSocket& connection);

// The connection ends by itself when nobody has received for so long what was sent over it. By
// itself the system goes on for minutes, with ever longer pauses.
void endWhenUnheard(const QAbstractSocket& connection, std::chrono::milliseconds limit);

// For the time in which sockets below `owner` connect to a server, or to its proxy. Where that has
// IPv6 and IPv4, and this computer's IPv6 is dead, they would wait at the first address for as long
// as they have; so they go on to the next one after a second.
class PromptConnecting {
 public:
  PromptConnecting(const QUrl& server, const QNetworkProxy& proxy, const QObject& owner);

 private:
  QTimer looking_;
};

}  // namespace platform
