// What it costs to receive one 1280x720 and nine 640x360 videos: with the bare media library, with
// this program's client, and with all that its session does in a meeting, one after the other in
// the same room. Before that, how soon the first of these pictures comes, for the bare library
// after its start and for a user after his click on "Join".
//
//   media_bench           everything
//   media_bench first     only the first pictures
#include <ctime>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <map>
#include <vector>

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QGuiApplication>
#include <QJsonDocument>
#include <QProcess>
#include <QThread>
#include <QTimer>

#include "receivers.h"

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

using Way = void (*)(const media_bench::Place&, media_bench::Eyes);
const std::map<QString, Way> ways{{u"library"_s, media_bench::receiveBare},
                                  {u"client"_s, media_bench::receiveWithClient},
                                  {u"meeting"_s, media_bench::receiveInMeeting},
                                  {u"page"_s, media_bench::receiveOnPage}};

std::atomic<int> pictures = 0;
QElapsedTimer sinceJoin;

// Each receiver has a process of its own, which prints its numbers as one line.
void end(const QByteArray& numbers) {
  std::puts(numbers);
  std::fflush(stdout);
  std::_Exit(0);
}

void receiveFirst(Way way, const media_bench::Place& place) {
  way(place, {.joining = [] { sinceJoin.start(); },
              .picture =
                  [] {
                    if (pictures++ == 0) end(QByteArray::number(sinceJoin.nsecsElapsed() / 1e6));
                  }});
}

void receiveForLong(Way way, const media_bench::Place& place) {
  way(place, {.joining = [] {}, .picture = [] { ++pictures; }});
  QTimer::singleShot(4000, [] {
    const double before = processorMs();
    const int seen = pictures;
    QTimer::singleShot(measuredMs, [before, seen] {
      end(QByteArray::number((processorMs() - before) / measuredMs * 100) + ' ' +
          QByteArray::number(memoryMb()) + ' ' +
          QByteArray::number((pictures - seen) * 1000.0 / measuredMs));
    });
  });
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
  // "api", "ws" and "media" are addresses; "room" and "token" open them.
  QString operator[](const QString& fact) const { return facts_[fact].toString(); }

 private:
  QProcess process_;
  QJsonDocument facts_;
};

std::vector<double> run(const QString& task, const QString& way, const Meeting& meeting) {
  auto environment = QProcessEnvironment::systemEnvironment();
  environment.insert(u"API_BASE_URL"_s, meeting[u"api"_s]);
  environment.insert(u"WS_BASE_URL"_s, meeting[u"ws"_s]);
  QProcess receiver;
  receiver.setProcessEnvironment(environment);
  receiver.setProcessChannelMode(QProcess::ForwardedErrorChannel);
  receiver.start(QCoreApplication::applicationFilePath(),
                 {task, way, meeting[u"media"_s], meeting[u"token"_s], meeting[u"room"_s]});
  if (!receiver.waitForFinished(60'000)) receiver.kill();
  std::vector<double> numbers;
  for (const QByteArray& number : receiver.readAllStandardOutput().simplified().split(' '))
    numbers.push_back(number.toDouble());
  numbers.resize(3);
  return numbers;
}

// In turn, so that a busy moment of the machine meets all alike.
void compareFirst(const Meeting& meeting) {
  constexpr int rounds = 9;
  const std::vector names{u"library"_s, u"client"_s, u"page"_s};
  std::map<QString, std::vector<double>> times;
  for (int round = 0; round < rounds; ++round)
    for (const QString& name : names) times[name].push_back(run(u"first"_s, name, meeting).front());
  std::printf("  %-8s %24s %8s\n", "", "first picture after ms", "least");
  for (const QString& name : names) {
    std::ranges::sort(times[name]);
    std::printf("  %-8s %24.0f %8.0f\n", qPrintable(name), times[name][rounds / 2],
                times[name].front());
  }
  std::fflush(stdout);
}

void compareCosts(const Meeting& meeting) {
  std::printf("  %-8s %12s %10s %12s\n", "", "processor %", "memory MB", "pictures/s");
  std::map<QString, std::vector<double>> costs;
  for (const QString& name : {u"library"_s, u"client"_s, u"meeting"_s}) {
    const auto& cost = costs[name] = run(u"costs"_s, name, meeting);
    std::printf("  %-8s %12.1f %10.0f %12.1f\n", qPrintable(name), cost[0], cost[1], cost[2]);
    std::fflush(stdout);
  }
  std::printf("  ratio    %12.2f %10.2f   (client to library)\n",
              costs[u"client"_s][0] / costs[u"library"_s][0],
              costs[u"client"_s][1] / costs[u"library"_s][1]);
  std::fflush(stdout);
}

void compare(const char* what, const QString& people, const QString& size, bool alsoCosts) {
  const Meeting meeting;
  QProcess company;
  company.start(QCoreApplication::applicationDirPath() + u"/company"_s,
                {u"--server"_s, meeting[u"media"_s].replace(u"ws"_s, u"http"_s), u"--room"_s,
                 meeting[u"room"_s], u"--people"_s, people, u"--size"_s, size, u"--silent"_s});
  QThread::sleep(5 + people.toUInt());
  std::puts(what);
  compareFirst(meeting);
  if (alsoCosts) compareCosts(meeting);
  company.kill();
  company.waitForFinished();
}

}  // namespace

int main(int argc, char** argv) {
  if (!qEnvironmentVariableIsSet("QT_QPA_PLATFORM")) qputenv("QT_QPA_PLATFORM", "offscreen");
  const QGuiApplication application(argc, argv);
  const QStringList arguments = application.arguments();
  if (arguments.size() == 6) {
    const auto receive = arguments[1] == u"first" ? receiveFirst : receiveForLong;
    receive(ways.at(arguments[2]), {arguments[3], arguments[4], arguments[5]});
    return QGuiApplication::exec();
  }
  const bool alsoCosts = arguments.value(1) != u"first";
  compare("One video of 1280x720", u"1"_s, u"1280x720"_s, alsoCosts);
  compare("Nine videos of 640x360", u"9"_s, u"640x360"_s, alsoCosts);
  return 0;
}
