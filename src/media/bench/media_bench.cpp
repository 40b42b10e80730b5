// What it costs to receive one 1280x720 and nine 640x360 videos: with the bare media library, with
// this program's client, and with all that it does in a meeting, one after the other in the same
// room. Also the time from joining to the first decoded picture; in a meeting that includes asking
// the service for the way in.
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
int receive(const QString& way, const QString& address, const QString& key) {
  static std::atomic<int> pictures = 0;
  static std::atomic<qint64> first = -1;
  static QElapsedTimer sinceJoin;
  sinceJoin.start();
  const auto picture = [] {
    if (pictures++ == 0) first = sinceJoin.elapsed();
  };
  const auto receiver = way == u"library"_s  ? media_bench::receiveBare
                        : way == u"client"_s ? media_bench::receiveWithClient
                                             : media_bench::receiveInMeeting;
  receiver(address, key, picture);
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

Cost measure(const QString& way, const QString& address, const QString& key) {
  QProcess receiver;
  receiver.setProcessChannelMode(QProcess::ForwardedErrorChannel);
  receiver.start(QCoreApplication::applicationFilePath(), {way, address, key});
  receiver.waitForFinished(60'000);
  const QStringList numbers =
      QString::fromUtf8(receiver.readAllStandardOutput()).trimmed().split(u' ');
  return {numbers.value(0).toDouble(), numbers.value(1).toDouble(), numbers.value(2).toDouble(),
          numbers.value(3).toDouble()};
}

class Meeting {
 public:
  Meeting() {
    process_.start(u"node"_s, {u"" MEETING_SCRIPT ""_s, u"" STANDIN_FOLDER ""_s});
    while (!process_.canReadLine() && process_.waitForReadyRead(20'000)) {
    }
    facts_ = QJsonDocument::fromJson(process_.readLine());
  }
  ~Meeting() {
    process_.kill();
    process_.waitForFinished();
  }
  // "api" and "media" are addresses; "room" and "token" open them.
  QString operator[](const QString& fact) const { return facts_[fact].toString(); }

 private:
  QProcess process_;
  QJsonDocument facts_;
};

void compare(const char* what, const QString& people, const QString& size) {
  const Meeting meeting;
  QProcess company;
  company.start(QCoreApplication::applicationDirPath() + u"/company"_s,
                {u"--server"_s, meeting[u"media"_s].replace(u"ws"_s, u"http"_s), u"--room"_s,
                 meeting[u"room"_s], u"--people"_s, people, u"--size"_s, size, u"--silent"_s});
  QThread::sleep(5 + people.toUInt());
  std::printf("%s\n  %-8s %12s %10s %12s %16s\n", what, "", "processor %", "memory MB",
              "pictures/s", "first after ms");
  const auto row = [](const char* name, const Cost& cost) {
    std::printf("  %-8s %12.1f %10.0f %12.1f %16.0f\n", name, cost.processor, cost.memory,
                cost.pictures, cost.firstMs);
    std::fflush(stdout);
    return cost;
  };
  const Cost bare = row("library", measure(u"library"_s, meeting[u"media"_s], meeting[u"token"_s]));
  const Cost client = row("client", measure(u"client"_s, meeting[u"media"_s], meeting[u"token"_s]));
  row("meeting", measure(u"meeting"_s, meeting[u"api"_s], meeting[u"room"_s]));
  std::printf("  ratio    %12.2f %10.2f   (client to library)\n", client.processor / bare.processor,
              client.memory / bare.memory);
  std::fflush(stdout);
  company.kill();
  company.waitForFinished();
}

}  // namespace

int main(int argc, char** argv) {
  qputenv("QT_QPA_PLATFORM", "offscreen");
  const QGuiApplication application(argc, argv);
  const QStringList arguments = application.arguments();
  if (arguments.size() == 4) return receive(arguments[1], arguments[2], arguments[3]);
  compare("One video of 1280x720", u"1"_s, u"1280x720"_s);
  compare("Nine videos of 640x360", u"9"_s, u"640x360"_s);
  return 0;
}
