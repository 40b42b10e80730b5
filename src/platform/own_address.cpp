#include "platform/own_address.h"

#include <linux/netlink.h>
#include <linux/rtnetlink.h>
#include <sys/socket.h>
#include <unistd.h>
#include <array>

#include <QNetworkInterface>

#include "kit/log.h"
#include "platform/open_connections.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace platform {
namespace {

// The system tells of every address that comes and goes.
int openNews() {
  const int news = socket(AF_NETLINK, SOCK_RAW | SOCK_CLOEXEC | SOCK_NONBLOCK, NETLINK_ROUTE);
  sockaddr_nl address{};
  address.nl_family = AF_NETLINK;
  address.nl_groups = RTMGRP_IPV4_IFADDR | RTMGRP_IPV6_IFADDR | RTMGRP_IPV4_ROUTE;
  if (news >= 0 && bind(news, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0)
    return news;
  if (news >= 0) close(news);
  return -1;
}

// By which the system would reach somebody far away, which are nobody's addresses, and whoever this
// program talks to: a closed network leads nowhere else.
QList<QHostAddress> waysOut(const QList<OpenConnection>& open) {
  QList<QHostAddress> others{QHostAddress(u"192.0.2.1"_s), QHostAddress(u"2001:db8::1"_s)};
  for (const auto& one : open)
    if (!others.contains(one.peer)) others += one.peer;
  QList<QHostAddress> ways;
  for (const auto& other : others) {
    const QHostAddress own = wayTo(other);
    if (!own.isNull() && !own.isLinkLocal() && !own.isLoopback()) ways += own;
  }
  return ways;
}

}  // namespace

OwnAddress::OwnAddress(QObject* parent) : QObject(parent), used_(waysOut({})), news_(openNews()) {
  if (news_ < 0) {
    kit::logWarning(QStringLiteral("The system does not tell when its address changes"));
    return;
  }
  reader_ = std::make_unique<QSocketNotifier>(news_, QSocketNotifier::Read);
  connect(reader_.get(), &QSocketNotifier::activated, this, &OwnAddress::readNews);
  settling_.setSingleShot(true);
  settling_.setInterval(300ms);
  connect(&settling_, &QTimer::timeout, this, &OwnAddress::look);
  asking_.setSingleShot(true);
  asking_.setInterval(3s);
  connect(&asking_, &QTimer::timeout, this,
          [this] { endUnheardOldWays(asking_.intervalAsDuration()); });
}

OwnAddress::~OwnAddress() {
  reader_.reset();
  if (news_ >= 0) close(news_);
}

void OwnAddress::readNews() {
  std::array<char, 8192> ignored;
  while (recv(news_, ignored.data(), ignored.size(), 0) > 0) continue;
  settling_.start();  // What comes together is one change.
}

void OwnAddress::look() {
  const auto open = openConnections();
  const auto ways = waysOut(open);
  if (ways.isEmpty()) return;  // The new address may be on its way.
  askOldWays();
  asking_.start();
  for (const auto& one : open)
    if (!used_.contains(one.own)) used_ += one.own;
  const auto present = QNetworkInterface::allAddresses();
  QList<QHostAddress> gone;
  for (const auto& one : std::exchange(used_, ways)) {
    if (!present.contains(one))
      gone += one;
    else if (!used_.contains(one))
      used_ += one;
  }
  if (gone.isEmpty()) return;
  kit::logInfo(QStringLiteral("[network] this computer has another address now"));
  endConnectionsFrom(gone);
  Q_EMIT changed();
}

}  // namespace platform
