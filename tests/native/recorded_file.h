// What other programs find in a recorded file.
#pragma once

#include <QProcess>
#include <QStringList>

#include <gtest/gtest.h>

#include <cstdint>
#include <cstdlib>
#include <utility>

namespace native {

inline QByteArray output(const char* program, const QStringList& arguments) {
  QProcess process;
  process.start(QString::fromUtf8(program), arguments);
  process.waitForFinished(60000);
  EXPECT_EQ(process.exitCode(), 0) << process.readAllStandardError().toStdString();
  return process.readAllStandardOutput();
}

inline QByteArray probe(const QString& file, const char* entries) {
  return output("ffprobe", {QStringLiteral("-v"), QStringLiteral("error"),
                            QStringLiteral("-show_entries"), QString::fromUtf8(entries),
                            QStringLiteral("-of"), QStringLiteral("csv=p=0"), file});
}
inline double secondsOf(const QString& file) {
  return probe(file, "format=duration").split('\n').first().toDouble();
}
inline QByteArray streamsOf(const QString& file) { return probe(file, "stream=codec_name"); }

// Everything in the file after a filter, as raw samples.
inline QByteArray decoded(const QString& file, const QString& arguments) {
  return output("ffmpeg", QStringList{QStringLiteral("-v"), QStringLiteral("error"),
                                      QStringLiteral("-i"), file} +
                              arguments.split(u' ') + QStringList{QStringLiteral("-")});
}

// When the picture (or a part of it, "crop=W:H:X:Y") turned bright and the first loud sample came,
// in seconds of the file; -1 for never.
inline std::pair<double, double> clapTimes(const QString& file,
                                           const QString& part = QStringLiteral("null")) {
  const QByteArray pictures =
      decoded(file, QStringLiteral("-vf %1,scale=1:1,format=gray -f rawvideo").arg(part));
  const QByteArray sound = decoded(file, QStringLiteral("-ac 1 -ar 8000 -f s16le"));
  double bright = -1, loud = -1;
  for (int i = 0; i < pictures.size() && bright < 0; ++i)
    if (static_cast<unsigned char>(pictures[i]) > 200) bright = i / 15.0;
  const auto* samples = reinterpret_cast<const std::int16_t*>(sound.constData());
  for (int i = 0; i < sound.size() / 2 && loud < 0; ++i)
    if (std::abs(samples[i]) > 3000) loud = i / 8000.0;
  return {bright, loud};
}

}  // namespace native
