#include "platform/open_connections.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <algorithm>
#include <filesystem>
#include <functional>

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

void endConnections(const std::function<bool(int)>& isMeant) {
  std::error_code failed;
  for (const auto& open : std::filesystem::directory_iterator("/proc/self/fd", failed)) {
    const int one = std::atoi(open.path().filename().c_str());
    int type = 0;
    socklen_t size = sizeof type;
    if (getsockopt(one, SOL_SOCKET, SO_TYPE, &type, &size) == 0 && type == SOCK_STREAM &&
        isMeant(one))
      shutdown(one, SHUT_RDWR);
  }
}

bool isOneOf(const QList<QHostAddress>& addresses, const QHostAddress& one) {
  return std::ranges::any_of(addresses, [&](const auto& address) { return one.isEqual(address); });
}

}  // namespace

void endConnectionsFrom(const QList<QHostAddress>& own) {
  endConnections([&](int one) { return isOneOf(own, endOf(one, getsockname).address); });
}

void endConnectionsTo(const QList<QHostAddress>& others, quint16 port) {
  endConnections([&](int one) {
    const End peer = endOf(one, getpeername);
    return peer.port == port && isOneOf(others, peer.address);
  });
}

}  // namespace platform
