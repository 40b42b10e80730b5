#include "platform/open_connections.h"

#include <linux/sockios.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <algorithm>
#include <filesystem>
#include <functional>

#include <QHostInfo>
#include <QSocketNotifier>
#include <QUdpSocket>

using namespace std::chrono_literals;

namespace platform {
namespace {

template <typename Ask>
QHostAddress addressOf(int connection, Ask ask) {
  sockaddr_storage raw{};
  socklen_t size = sizeof raw;
  auto* const address = reinterpret_cast<sockaddr*>(&raw);
  const bool isTold = ask(connection, address, &size) == 0;
  const bool isKnown = raw.ss_family == AF_INET || raw.ss_family == AF_INET6;
  return isTold && isKnown ? QHostAddress(address) : QHostAddress();
}

int option(int connection, int level, int name) {
  int value = 0;
  socklen_t size = sizeof value;
  return getsockopt(connection, level, name, &value, &size) == 0 ? value : -1;
}

void forEachConnection(const std::function<void(int)>& act) {
  std::error_code failed;
  for (const auto& open : std::filesystem::directory_iterator("/proc/self/fd", failed)) {
    const int one = std::atoi(open.path().filename().c_str());
    if (option(one, SOL_SOCKET, SO_TYPE) == SOCK_STREAM) act(one);
  }
}

void setOption(int connection, int level, int name, int value) {
  setsockopt(connection, level, name, &value, sizeof value);
}

// Behind some proxies the socket itself names a made-up one, and none while it connects.
int descriptorOf(const QAbstractSocket& socket) {
  const auto* const waiting = socket.findChild<QSocketNotifier*>();
  return waiting ? static_cast<int>(waiting->socket()) : -1;
}

// Without a state for what is no such connection.
tcp_info factsOf(int connection) {
  tcp_info facts{};
  socklen_t size = sizeof facts;
  getsockopt(connection, IPPROTO_TCP, TCP_INFO, &facts, &size);
  return facts;
}

// What nobody has received yet is thrown away with it: whoever sent that hears that it failed, and
// it must not arrive when the way is back.
void breakOff(int connection) {
  const linger nothing{1, 0};
  setsockopt(connection, SOL_SOCKET, SO_LINGER, &nothing, sizeof nothing);
  shutdown(connection, SHUT_RDWR);
}

bool isConnecting(int connection) { return factsOf(connection).tcpi_state == TCP_SYN_SENT; }

bool isOldWay(int connection) {
  return factsOf(connection).tcpi_state == TCP_ESTABLISHED &&
         !wayTo(addressOf(connection, getpeername)).isEqual(addressOf(connection, getsockname));
}

void forEachOldWay(const std::function<void(int)>& act) {
  forEachConnection([&](int one) {
    if (isOldWay(one)) act(one);
  });
}

constexpr auto shortPatience = 1s;

// Qt's sockets ask the same address again when the system gives up. They go on when a timer of
// their own ends.
void shortenPatience(const QObject& owner) {
  for (const auto* const socket : owner.findChildren<QAbstractSocket*>()) {
    const int one = descriptorOf(*socket);
    if (option(one, SOL_SOCKET, SO_DOMAIN) != AF_INET6 || !isConnecting(one)) continue;
    for (auto* const limit : socket->findChildren<QTimer*>(Qt::FindDirectChildrenOnly))
      if (limit->remainingTimeAsDuration() > shortPatience) limit->start(shortPatience);
  }
}

}  // namespace

// One that was ended stays for a while, until its owner has closed it and the other end knows.
QList<OpenConnection> openConnections() {
  QList<OpenConnection> all;
  forEachConnection([&](int one) {
    if (factsOf(one).tcpi_state == TCP_ESTABLISHED)
      all.append({addressOf(one, getsockname), addressOf(one, getpeername)});
  });
  return all;
}

void endConnectionsFrom(const QList<QHostAddress>& own) {
  forEachConnection([&](int one) {
    const auto from = addressOf(one, getsockname);
    if (std::ranges::any_of(own, [&](const auto& address) { return from.isEqual(address); }))
      breakOff(one);
  });
}

QHostAddress wayTo(const QHostAddress& peer) {
  QUdpSocket socket;  // which sends nothing
  socket.setProxy(QNetworkProxy::NoProxy);
  socket.connectToHost(peer, 9);
  return socket.state() == QUdpSocket::ConnectedState ? socket.localAddress() : QHostAddress();
}

void askOldWays() {
  forEachOldWay([](int one) {
    setOption(one, IPPROTO_TCP, TCP_KEEPINTVL, 1);
    setOption(one, IPPROTO_TCP, TCP_KEEPIDLE, 1);
    setOption(one, SOL_SOCKET, SO_KEEPALIVE, 1);
  });
}

// A limit set in the system would also end those whose other end answers, but takes its time to
// read.
void endUnheardOldWays(std::chrono::milliseconds silence) {
  forEachOldWay([&](int one) {
    const tcp_info facts = factsOf(one);
    const bool waits = facts.tcpi_probes > 0 || facts.tcpi_retransmits > 0;
    if (waits && facts.tcpi_last_ack_recv >= silence.count()) breakOff(one);
  });
}

bool isOldWay(const QAbstractSocket& connection) { return isOldWay(descriptorOf(connection)); }

bool isHeard(const QAbstractSocket& connection) {
  const int one = descriptorOf(connection);
  int unheard = 0;  // bytes
  ioctl(one, SIOCOUTQ, &unheard);
  return factsOf(one).tcpi_state == TCP_ESTABLISHED && unheard == 0;
}

void endWhenUnheard(const QAbstractSocket& connection, std::chrono::milliseconds limit) {
  setOption(descriptorOf(connection), IPPROTO_TCP, TCP_USER_TIMEOUT,
            static_cast<int>(limit.count()));
}

PromptConnecting::PromptConnecting(const QUrl& server, const QNetworkProxy& proxy,
                                   const QObject& owner) {
  const QString host = proxy.hostName().isEmpty() ? server.host() : proxy.hostName();
  looking_.setInterval(200ms);
  looking_.callOnTimeout([&owner] { shortenPatience(owner); });
  QHostInfo::lookupHost(host, &looking_, [this](const QHostInfo& found) {
    const auto has = [all = found.addresses()](auto protocol) {
      return std::ranges::any_of(all, [&](const auto& one) { return one.protocol() == protocol; });
    };
    if (has(QAbstractSocket::IPv4Protocol) && has(QAbstractSocket::IPv6Protocol)) looking_.start();
  });
}

}  // namespace platform
