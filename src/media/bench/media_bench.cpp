// What it costs to receive one 1280x720 and nine 640x360 videos: with this program's client and
// with the bare media library, one after the other in the same room. Also the time from joining to
// the first decoded picture.
#include <ctime>

#include <atomic>
#include <chrono>
#include <cstdio>

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QGuiApplication>
#include <QJsonDocument>
#include <QProcess>
#include <QThread>
#include <QTimer>

#include "media/bench/receivers.h"

using namespace Qt::StringLiterals;

namespace {

constexpr int measuredMs = 10'000;

double processorMs() {
  timespec now;
  clock_gettime(CLOCK_PROCESS_CPUTIME_ID, &now);
  return now.tv_sec * 1e3 + now.tv_nsec / 1e6;
}

double memoryMb() {
  QFile file(u"/proc/self/status"_s);
  if (!file.open(QIODevice::ReadOnly)) return 0;
  for (const QByteArray& line : file.readAll().split('\n'))
    if (line.startsWith("VmRSS:"))
      return line.mid(6).trimmed().split(' ').first().toDouble() / 1024;
  return 0;
}

// One receiver in a process of its own; prints its numbers as one line.
int receive(const QString& way, const QString& url, const QString& token) {
  static std::atomic<int> pictures = 0;
  static std::atomic<qint64> first = -1;
  static QElapsedTimer sinceJoin;
  sinceJoin.start();
  const auto picture = [] {
    if (pictures++ == 0) first = sinceJoin.elapsed();
  };
  way == u"client"_s ? media_bench::receiveWithClient(url, token, picture)
                     : media_bench::receiveBare(url, token, picture);
  QTimer::singleShot(4000, [] {
    const double before = processorMs();
    const int seen = pictures;
    QTimer::singleShot(measuredMs, [before, seen] {
      std::printf("%.2f %.0f %.1f %lld\n", (processorMs() - before) / measuredMs * 100, memoryMb(),
                  (pictures - seen) * 1000.0 / measuredMs, static_cast<long long>(first));
      std::fflush(stdout);
      std::_Exit(0);
    });
  });
  return QGuiApplication::exec();
}

struct Cost {
  double processor = 0, memory = 0, pictures = 0, firstMs = 0;
};

Cost measure(const QString& way, const QString& url, const QString& token) {
  QProcess receiver;
  receiver.setProcessChannelMode(QProcess::ForwardedErrorChannel);
  receiver.start(QCoreApplication::applicationFilePath(), {way, url, token});
  receiver.waitForFinished(60'000);
  const QStringList numbers =
      QString::fromUtf8(receiver.readAllStandardOutput()).trimmed().split(u' ');
  return {numbers.value(0).toDouble(), numbers.value(1).toDouble(), numbers.value(2).toDouble(),
          numbers.value(3).toDouble()};
}

class Server {
 public:
  Server() {
    process_.start(u"node"_s, {u"-e"_s, script()});
    while (!process_.canReadLine() && process_.waitForReadyRead(20'000)) {
    }
    const auto answer = QJsonDocument::fromJson(process_.readLine());
    url = answer[u"url"].toString();
    token = answer[u"token"].toString();
  }
  ~Server() {
    process_.kill();
    process_.waitForFinished();
  }
  QString url, token;

 private:
  static QString script() {
    return u"require(process.env.MEDIA_SERVER).startMedia().then(({url, control}) => "
           u"console.log(JSON.stringify("
           "{url, token: control.token({room: 'bench', identity: 'receiver'})})))"_s;
  }
  QProcess process_;
};

void compare(const char* what, const QString& people, const QString& size) {
  const Server server;
  QProcess company;
  company.start(QCoreApplication::applicationDirPath() + u"/company"_s,
                {u"--server"_s, QString(server.url).replace(u"ws"_s, u"http"_s), u"--room"_s,
                 u"bench"_s, u"--people"_s, people, u"--size"_s, size, u"--silent"_s});
  QThread::sleep(5 + people.toUInt());
  const Cost bare = measure(u"bare"_s, server.url, server.token);
  const Cost client = measure(u"client"_s, server.url, server.token);
  std::printf("%s\n", what);
  std::printf("  %-8s %12s %10s %12s %16s\n", "", "processor %", "memory MB", "pictures/s",
              "first after ms");
  for (const auto& [name, cost] : {std::pair("library", bare), std::pair("client", client)})
    std::printf("  %-8s %12.1f %10.0f %12.1f %16.0f\n", name, cost.processor, cost.memory,
                cost.pictures, cost.firstMs);
  std::printf("  ratio    %12.2f %10.2f\n", client.processor / bare.processor,
              client.memory / bare.memory);
  std::fflush(stdout);
  company.kill();
  company.waitForFinished();
}

}  // namespace

int main(int argc, char** argv) {
  qputenv("QT_QPA_PLATFORM", "offscreen");
  qputenv("MEDIA_SERVER", MEDIA_SERVER_FOLDER "/server.js");
  const QGuiApplication application(argc, argv);
  const QStringList arguments = application.arguments();
  if (arguments.size() == 4) return receive(arguments[1], arguments[2], arguments[3]);
  compare("One video of 1280x720", u"1"_s, u"1280x720"_s);
  compare("Nine videos of 640x360", u"9"_s, u"640x360"_s);
  return 0;
}
