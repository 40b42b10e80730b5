#include "platform/own_address.h"

#include <fcntl.h>
#include <sched.h>
#include <unistd.h>

#include <QTcpServer>
#include <QTcpSocket>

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

}  // namespace
