// Prints side by side, for each program given: time from its start to its first frame, and the
// processor time that it takes while nothing happens.
#include <algorithm>
#include <cstdio>
#include <thread>
#include <vector>

#include <unistd.h>

#include <QElapsedTimer>
#include <QFile>
#include <QFileInfo>
#include <QProcess>

using namespace Qt::StringLiterals;

namespace {

constexpr int starts = 11;
constexpr int settling = 3000;  // Milliseconds.
constexpr int idling = 5000;

double processorSeconds(qint64 process) {
  QFile file(u"/proc/%1/stat"_s.arg(process));
  if (!file.open(QIODevice::ReadOnly)) return 0;
  // The name in brackets may hold blanks; fields 14 and 15 are user and system time.
  const QByteArray line = file.readAll();
  const auto fields = line.mid(line.lastIndexOf(')') + 2).split(' ');
  return (fields[11].toDouble() + fields[12].toDouble()) / double(sysconf(_SC_CLK_TCK));
}

double startAndWait(QProcess& process, const QString& program) {
  process.setProcessChannelMode(QProcess::MergedChannels);
  QElapsedTimer timer;
  timer.start();
  process.start(program, QStringList());
  QByteArray output;
  while (!output.contains("first frame")) {
    if (!process.waitForReadyRead(20000)) {
      std::fprintf(stderr, "%s showed no frame:\n%s\n", qPrintable(program), output.constData());
      std::exit(1);
    }
    output += process.readAll();
  }
  return double(timer.nsecsElapsed()) / 1e6;
}

void end(QProcess& process) {
  process.terminate();
  process.waitForFinished();
}

double idleShare(const QString& program) {
  QProcess process;
  startAndWait(process, program);
  std::this_thread::sleep_for(std::chrono::milliseconds(settling));
  const double before = processorSeconds(process.processId());
  std::this_thread::sleep_for(std::chrono::milliseconds(idling));
  const double used = processorSeconds(process.processId()) - before;
  end(process);
  return used * 100 * 1000 / idling;
}

}  // namespace

int main(int count, char** values) {
  qputenv("PALVORA_LOG", "info");
  const std::vector<QString> programs(values + 1, values + count);
  std::vector<std::vector<double>> times(programs.size());
  // In turn, so that a busy moment of the machine meets all alike; the first round warms up.
  for (int round = 0; round <= starts; ++round) {
    for (size_t i = 0; i < programs.size(); ++i) {
      QProcess process;
      const double time = startAndWait(process, programs[i]);
      end(process);
      if (round > 0) times[i].push_back(time);
    }
  }
  std::printf("%-20s %14s %10s %8s\n", "program", "first frame", "of first", "idle");
  double first = 0;
  for (size_t i = 0; i < programs.size(); ++i) {
    std::ranges::nth_element(times[i], times[i].begin() + starts / 2);
    const double median = times[i][starts / 2];
    if (i == 0) first = median;
    std::printf("%-20s %11.0f ms %9.2fx %6.1f %%\n", qPrintable(QFileInfo(programs[i]).fileName()),
                median, median / first, idleShare(programs[i]));
  }
}
