#include "platform/open_connections.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <algorithm>
#include <filesystem>
#include <functional>

#include <QHostInfo>
#include <QSocketNotifier>

using namespace std::chrono_literals;

namespace platform {
namespace {

struct End {
  QHostAddress address;
  quint16 port = 0;
};

template <typename Ask>
End endOf(int connection, Ask ask) {
  sockaddr_storage raw{};
  socklen_t size = sizeof raw;
  auto* const address = reinterpret_cast<sockaddr*>(&raw);
  if (ask(connection, address, &size) != 0) return {};
  // The port has the same place for both families.
  if (raw.ss_family != AF_INET && raw.ss_family != AF_INET6) return {};
  return {QHostAddress(address), ntohs(reinterpret_cast<const sockaddr_in*>(address)->sin_port)};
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

void endConnections(const std::function<bool(int)>& isMeant) {
  forEachConnection([&](int one) {
    if (isMeant(one)) shutdown(one, SHUT_RDWR);
  });
}

int stateOf(int connection) {
  tcp_info info{};
  socklen_t size = sizeof info;
  const bool isTold = getsockopt(connection, IPPROTO_TCP, TCP_INFO, &info, &size) == 0;
  return isTold ? info.tcpi_state : -1;
}

bool isConnecting(int connection) { return stateOf(connection) == TCP_SYN_SENT; }

// In milliseconds. 0 stands for the system's own limit.
constexpr int shortPatience = 1000;

void setPatience(bool isShort) {
  forEachConnection([&](int one) {
    if (option(one, SOL_SOCKET, SO_DOMAIN) != AF_INET6) return;
    const int before = option(one, IPPROTO_TCP, TCP_USER_TIMEOUT);
    const int wanted = isShort && isConnecting(one) ? shortPatience : 0;
    // Whoever has set a limit of his own keeps it.
    if (before != wanted && (before == 0 || before == shortPatience))
      setsockopt(one, IPPROTO_TCP, TCP_USER_TIMEOUT, &wanted, sizeof wanted);
  });
}

// Qt's sockets ask the same address again when the system gives up. They go on when a timer of
// their own ends.
void shortenPatience(const QObject& owner) {
  for (const auto* const socket : owner.findChildren<QAbstractSocket*>()) {
    // It tells its descriptor only when it is connected.
    const auto* const waiting = socket->findChild<QSocketNotifier*>();
    const int one = waiting ? static_cast<int>(waiting->socket()) : -1;
    if (option(one, SOL_SOCKET, SO_DOMAIN) != AF_INET6 || !isConnecting(one)) continue;
    for (auto* const limit : socket->findChildren<QTimer*>(Qt::FindDirectChildrenOnly))
      if (limit->remainingTime() > shortPatience) limit->start(shortPatience);
  }
}

bool isOneOf(const QList<QHostAddress>& addresses, const QHostAddress& one) {
  return std::ranges::any_of(addresses, [&](const auto& address) { return one.isEqual(address); });
}

}  // namespace

// One that was ended stays for a while, until its owner has closed it and the other end knows.
QList<OpenConnection> openConnections() {
  QList<OpenConnection> all;
  forEachConnection([&](int one) {
    if (stateOf(one) == TCP_ESTABLISHED)
      all.append({endOf(one, getsockname).address, endOf(one, getpeername).address});
  });
  return all;
}

void endConnectionsFrom(const QList<QHostAddress>& own) {
  endConnections([&](int one) { return isOneOf(own, endOf(one, getsockname).address); });
}

void endConnectionsTo(const QList<QHostAddress>& others, quint16 port) {
  endConnections([&](int one) {
    const End peer = endOf(one, getpeername);
    return peer.port == port && isOneOf(others, peer.address);
  });
}

PromptConnecting::PromptConnecting(const QString& host, const QObject* socket) : socket_(socket) {
  looking_.setInterval(200ms);
  QObject::connect(&looking_, &QTimer::timeout, &looking_, [this] {
    if (socket_)
      shortenPatience(*socket_);
    else
      setPatience(true);
  });
  QHostInfo::lookupHost(host, &looking_, [this](const QHostInfo& found) {
    const auto has = [all = found.addresses()](auto protocol) {
      return std::ranges::any_of(all, [&](const auto& one) { return one.protocol() == protocol; });
    };
    if (has(QAbstractSocket::IPv4Protocol) && has(QAbstractSocket::IPv6Protocol)) looking_.start();
  });
}

PromptConnecting::~PromptConnecting() {
  if (!socket_ && looking_.isActive()) setPatience(false);
}

}  // namespace platform
