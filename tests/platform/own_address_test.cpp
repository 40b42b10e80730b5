#include "platform/own_address.h"

#include <fcntl.h>
#include <sched.h>
#include <unistd.h>

#include <QNetworkProxy>
#include <QTcpServer>
#include <QTcpSocket>

#include "platform/open_connections.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using testing_kit::waitUntil;

namespace {

bool inShell(const QString& commands) {
  return QProcess::execute(u"sh"_s, {u"-ec"_s, commands}) == 0;
}

// This thread has a network of its own while it lives.
class OwnNetwork {
 public:
  explicit OwnNetwork(const QString& net)
      : before_(open("/proc/thread-self/ns/net", O_RDONLY | O_CLOEXEC)),
        isAway_(unshare(CLONE_NEWNET) == 0),
        isThere_(isAway_ &&
                 inShell(u"ip link set lo up; ip link add one type veth peer name two; "
                         "ip addr add %1/24 dev one; ip link set one up; ip link set two up"_s.arg(
                             net + u'7'))) {}
  ~OwnNetwork() {
    if (isAway_ && setns(before_, CLONE_NEWNET) != 0) ADD_FAILURE() << "stays in its own network";
    close(before_);
  }
  bool isThere() const { return isThere_; }
  // For commands that reach into the network from which this one was made.
  QString before() const { return u"/proc/%1/fd/%2"_s.arg(getpid()).arg(before_); }

 private:
  int before_;
  bool isAway_;
  bool isThere_;
};

struct Connection {
  explicit Connection(const QString& address) {
    server.listen(QHostAddress(address));
    client.connectToHost(server.serverAddress(), server.serverPort());
    waitUntil([&] { return isOpen(); });
  }
  bool isOpen() const { return client.state() == QTcpSocket::ConnectedState; }

  QTcpServer server;
  QTcpSocket client;
};

// The first network leads to the world, the second only to whoever is in it.
class OwnAddress : public testing::TestWithParam<QString> {};
INSTANTIATE_TEST_SUITE_P(, OwnAddress, testing::Values(u"192.0.2."_s, u"10.20.30."_s));

TEST_P(OwnAddress, EndsWhatWasOpenAtTheOldOne) {
  const OwnNetwork network(GetParam());
  if (!network.isThere()) GTEST_SKIP() << "may not make a network of its own";
  platform::OwnAddress address;
  const Connection old(GetParam() + u'7'), other(u"127.0.0.1"_s);
  ASSERT_TRUE(old.isOpen() && other.isOpen());
  int changes = 0;
  QObject::connect(&address, &platform::OwnAddress::changed, [&] { ++changes; });

  ASSERT_TRUE(
      inShell(u"ip addr flush dev one; ip addr add %1/24 dev one"_s.arg(GetParam() + u'8')));
  EXPECT_TRUE(waitUntil([&] { return changes > 0 && !old.isOpen(); }));
  EXPECT_TRUE(other.isOpen());
  EXPECT_EQ(changes, 1);
}

// It would be asked from the application's thread, and some proxies take their time.
TEST(AnotherWayOut, IsNoMatterOfAProxy) {
  const OwnNetwork network(u"10.20.30."_s);
  if (!network.isThere()) GTEST_SKIP() << "may not make a network of its own";
  QNetworkProxy::setApplicationProxy({QNetworkProxy::Socks5Proxy, u"127.0.0.1"_s, 9});
  EXPECT_EQ(platform::wayTo(QHostAddress(u"10.20.30.8"_s)), QHostAddress(u"10.20.30.7"_s));
  QNetworkProxy::setApplicationProxy(QNetworkProxy::NoProxy);
}

// As behind a VPN that is switched on, and beside a cable that is plugged in.
TEST(AnotherWayOut, EndsWhatNobodyAnswersAnyMore) {
  const OwnNetwork elsewhere(u"10.20.40."_s);
  if (!elsewhere.isThere()) GTEST_SKIP() << "may not make a network of its own";
  QTcpServer server;
  ASSERT_TRUE(server.listen(QHostAddress::AnyIPv4));
  server.pauseAccepting();  // The system answers there. What is open here is all in one network.
  const OwnNetwork network(u"10.20.50."_s);
  ASSERT_TRUE(network.isThere());
  ASSERT_TRUE(
      inShell(uR"(for net in 10.20.31 10.20.32; do
            ip link add to$net type veth peer name to$net netns %1
            ip addr add $net.7/24 dev to$net
            ip link set to$net up
            nsenter --net=%1 sh -ec "ip addr add $net.8/24 dev to$net; ip link set to$net up"
          done
          ip route add 10.20.40.7 via 10.20.31.8)"_s.arg(network.before())));
  platform::OwnAddress address;
  QTcpSocket unheard, asking, heard, answered;
  for (auto* const one : {&unheard, &asking})
    one->connectToHost(u"10.20.40.7"_s, server.serverPort());
  for (auto* const one : {&heard, &answered})
    one->connectToHost(u"10.20.31.8"_s, server.serverPort());
  const auto isOpen = [](const auto& one) { return one.state() == QTcpSocket::ConnectedState; };
  ASSERT_TRUE(waitUntil(
      [&] { return isOpen(unheard) && isOpen(asking) && isOpen(heard) && isOpen(answered); }));
  // Nobody reads this yet, as where a large file is stored slowly.
  heard.write(QByteArray(20'000'000, ' '));

  ASSERT_TRUE(
      inShell(u"ip link add vpn type veth peer name nobody; ip addr add 10.20.33.7/24 dev vpn; "
              "ip link set vpn arp off up; ip link set nobody up; "
              "ip route replace 10.20.40.7 dev vpn; ip route add 10.20.31.8 via 10.20.32.8"_s));
  for (auto* const one : {&asking, &answered}) {
    one->write("?");
    one->flush();
  }
  EXPECT_TRUE(platform::isOldWay(asking));
  EXPECT_FALSE(platform::isHeard(asking));
  EXPECT_TRUE(waitUntil([&] { return platform::isHeard(answered); }));
  EXPECT_TRUE(waitUntil([&] { return !isOpen(unheard) && !isOpen(asking); }));
  EXPECT_TRUE(isOpen(heard));
  EXPECT_TRUE(inShell(u"! grep ' 04 ' /proc/net/tcp"_s)) << "would arrive when the way is back";
}

}  // namespace
