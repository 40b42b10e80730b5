#include "platform/desktop/single_instance.h"

#include <csignal>
#include <thread>

#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <QLocalSocket>
#include <QTemporaryDir>

#include "testing/testing.h"

using namespace Qt::StringLiterals;
using platform::SecondStart;
using platform::SingleInstance;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

struct SingleInstanceTest : testing::Test {
  QTemporaryDir folder;
  std::vector<SecondStart> heard;

  auto listener(bool takes = true) {
    return [this, takes](const SecondStart& start) {
      heard.push_back(start);
      return takes;
    };
  }
  QString socketPath() const { return folder.filePath(u"test.socket"_s); }

  // Runs the code in a process of its own while this one's event loop goes on.
  static int inAnotherProcess(const std::function<bool()>& code) {
    const pid_t child = fork();
    if (child == 0) _exit(code() ? 0 : 1);
    int status = -1;
    testing_kit::waitUntil([&] { return waitpid(child, &status, WNOHANG) == child; });
    return status;
  }
};

TEST_F(SingleInstanceTest, ALaterStartHandsItsLinkOver) {
  SingleInstance first(u"test"_s, folder.path());
  ASSERT_TRUE(first.isFirst());
  first.listen(listener());
  const SecondStart start{u"mondara://join/1?name=Zoë"_s, "token", u":1"_s, std::chrono::hours(1)};
  const int status = inAnotherProcess([&] {
    SingleInstance second(u"test"_s, folder.path());
    return !second.isFirst() && second.handOver(start);
  });
  EXPECT_EQ(status, 0);
  EXPECT_THAT(heard, ElementsAre(start));
}

TEST_F(SingleInstanceTest, AnInstanceThatDiedIsReplaced) {
  int ready[2];
  ASSERT_EQ(pipe(ready), 0);
  const pid_t child = fork();
  if (child == 0) {
    SingleInstance first(u"test"_s, folder.path());
    first.listen([](const SecondStart&) { return true; });
    if (write(ready[1], "x", 1) == 1) pause();
    _exit(1);
  }
  char byte;
  ASSERT_EQ(read(ready[0], &byte, 1), 1);
  EXPECT_FALSE(SingleInstance(u"test"_s, folder.path()).isFirst());
  kill(child, SIGKILL);
  waitpid(child, nullptr, 0);
  ASSERT_TRUE(QFile::exists(socketPath()));

  SingleInstance next(u"test"_s, folder.path());
  ASSERT_TRUE(next.isFirst());
  next.listen(listener());
  EXPECT_EQ(inAnotherProcess([&] {
              return SingleInstance(u"test"_s, folder.path()).handOver({u"mondara://a"_s, {}});
            }),
            0);
  EXPECT_EQ(heard.size(), 1);
}

TEST_F(SingleInstanceTest, AnInstanceThatIsEndingMakesWay) {
  SingleInstance ending(u"test"_s, folder.path());
  ending.listen(listener());
  ending.release();
  const SingleInstance next(u"test"_s, folder.path());
  EXPECT_TRUE(next.isFirst());
}

TEST_F(SingleInstanceTest, ALaterStartGetsThePlaceThatIsLeftToIt) {
  int ready[2];
  ASSERT_EQ(pipe(ready), 0);
  // Begins before there is a lock, which it would inherit.
  const pid_t child = fork();
  if (child == 0) {
    char byte;
    if (read(ready[0], &byte, 1) != 1) _exit(2);
    SingleInstance second(u"test"_s, folder.path());
    _exit(!second.isFirst() && !second.handOver({}) && second.isFirst() ? 0 : 1);
  }
  SingleInstance first(u"test"_s, folder.path());
  first.listen(listener(false));
  ASSERT_EQ(write(ready[1], "x", 1), 1);
  EXPECT_TRUE(testing_kit::waitUntil([&] { return !heard.empty(); }));
  first.release();
  int status = -1;
  EXPECT_EQ(waitpid(child, &status, 0), child);
  EXPECT_EQ(status, 0);
}

TEST_F(SingleInstanceTest, OtherUsersAreNotHeard) {
  if (geteuid() != 0) GTEST_SKIP() << "only root can become another user";
  SingleInstance first(u"test"_s, folder.path());
  first.listen(listener());
  // As if the folder did not protect the socket already.
  chmod(qPrintable(folder.path()), 0777);
  chmod(qPrintable(socketPath()), 0777);
  const int status = inAnotherProcess([&] {
    constexpr uid_t nobody = 65534;
    if (setuid(nobody) != 0) return false;
    QLocalSocket socket;
    socket.connectToServer(socketPath());
    if (!socket.waitForConnected()) return false;
    socket.write("{\"link\":\"mondara://a\"}\n");
    return !socket.waitForReadyRead(5000) && socket.state() != QLocalSocket::ConnectedState;
  });
  EXPECT_EQ(status, 0);
  EXPECT_THAT(heard, IsEmpty());
}

TEST_F(SingleInstanceTest, OnlyWhatAStartCanSayIsRead) {
  SingleInstance first(u"test"_s, folder.path());
  first.listen(listener());
  // The longest argument that the system passes on, of letters that take most room in a message.
  const SecondStart longest{QString(128 * 1024 - 1, QChar(1)), {}, {}, {}};
  EXPECT_EQ(
      inAnotherProcess([&] { return SingleInstance(u"test"_s, folder.path()).handOver(longest); }),
      0);
  EXPECT_THAT(heard, ElementsAre(longest));

  EXPECT_EQ(inAnotherProcess([&] {
              QLocalSocket socket;
              socket.connectToServer(socketPath());
              if (!socket.waitForConnected()) return false;
              socket.write(QByteArray(4 * 1024 * 1024, 'x'));
              return socket.waitForDisconnected();
            }),
            0);
}

TEST_F(SingleInstanceTest, WithoutAFolderItRunsAlone) {
  EXPECT_TRUE(SingleInstance(u"test"_s, folder.filePath(u"missing"_s)).isFirst());
}

}  // namespace
