#include "fake_tracks.h"
#include "recorded_file.h"

#include "native/local_recording/local_recording_channel.h"

#include <QDir>
#include <QFile>
#include <QProcess>
#include <QStandardPaths>
#include <QTemporaryDir>

#include <gmock/gmock.h>

#include <sys/mount.h>
#include <cmath>
#include <csignal>
#include <fstream>

namespace native {
namespace {

using namespace std::chrono_literals;

QVariantMap map(std::initializer_list<std::pair<const char*, QVariant>> entries) {
  QVariantMap made;
  for (const auto& [key, value] : entries) made[QString::fromUtf8(key)] = value;
  return made;
}

QVariant text(const char* value) { return QString::fromUtf8(value); }

void writeScript(const QString& path, const char* script) {
  QFile file(path);
  ASSERT_TRUE(file.open(QIODevice::WriteOnly));
  file.write(script);
  file.setPermissions(QFile::ReadOwner | QFile::WriteOwner | QFile::ExeOwner);
}

// Four people in front of plain walls who all, at one moment, turn white and make a sound.
class Meeting {
 public:
  explicit Meeting(FakeTracks& tracks) {
    for (const char* id : {"red", "green", "blue", "grey"}) cameras_.push_back(tracks.addVideo(id));
    microphone_ = tracks.addAudio("mic");
    clock_ = std::thread([this] { run(); });
  }
  ~Meeting() {
    ended_ = true;
    clock_.join();
  }
  void clap() { clapped_ = true; }

 private:
  void run() {
    const int walls[4][3] = {{82, 90, 240}, {145, 54, 34}, {41, 240, 110}, {126, 128, 128}};
    auto next = std::chrono::steady_clock::now();
    for (int tick = 0; !ended_; ++tick) {
      const bool loud = clapped_;
      std::int16_t samples[480];
      for (int i = 0; i < 480; ++i)
        samples[i] = loud ? static_cast<std::int16_t>(12000 * std::sin((tick * 480 + i) * 0.1)) : 0;
      microphone_->send({samples, 16, 48000, 1, 480});
      for (int i = 0; i < 4 && tick % 3 == 0; ++i)
        cameras_[i]->send(loud ? plainFrame(640, 360, 235)
                               : plainFrame(640, 360, walls[i][0], walls[i][1], walls[i][2]));
      next += 10ms;
      std::this_thread::sleep_until(next);
    }
  }

  std::vector<std::shared_ptr<FakeVideoTrack>> cameras_;
  std::shared_ptr<FakeAudioTrack> microphone_;
  std::atomic<bool> clapped_ = false, ended_ = false;
  std::thread clock_;
};

class LocalRecordingTest : public testing::Test {
 protected:
  LocalRecordingTest() { qunsetenv("VELK_FFMPEG"); }
  ~LocalRecordingTest() override { QDir(videos).removeRecursively(); }

  ChannelReply call(const char* method, const QVariant& arguments = {}) {
    QFuture<ChannelReply> reply = channel->handle(QString::fromUtf8(method), arguments);
    return reply.result();
  }
  QString prepare(const char* name = "meeting.mp4") {
    const ChannelReply reply =
        call("prepare", map({{"fileName", text(name)}, {"appName", text("Palvora")}}));
    EXPECT_EQ(reply.kind, ChannelReply::Kind::Success) << reply.message.toStdString();
    return reply.value.toString();
  }
  // A small picture, which the encoder keeps up with on a busy machine too.
  ChannelReply start() { return call("start", map({{"width", 640}, {"height", 360}})); }
  void showFour() {
    QVariantList tiles;
    const char* names[] = {"red", "green", "blue", "grey"};
    for (int i = 0; i < 4; ++i)
      tiles << map({{"source", text(names[i])},
                    {"x", i % 2 * 320},
                    {"y", i / 2 * 180},
                    {"w", 320},
                    {"h", 180},
                    {"speaking", i == 0}});
    EXPECT_EQ(call("updateScene", map({{"tiles", tiles}, {"audio", QVariantList{text("mic")}}})),
              ChannelReply::success());
  }
  // The child that writes now: the only one of this process.
  static pid_t encoder() {
    std::ifstream children("/proc/self/task/" + std::to_string(getpid()) + "/children");
    pid_t process = -1;
    children >> process;
    return process;
  }

  // A folder of this test program alone.
  const QString videos = QStandardPaths::writableLocation(QStandardPaths::MoviesLocation);
  FakeTracks tracks;
  std::unique_ptr<LocalRecordingChannel> channel = std::make_unique<LocalRecordingChannel>(tracks);
};

TEST_F(LocalRecordingTest, WritesWhatWasSeenAndHeardInStep) {
  Meeting meeting(tracks);
  const QString path = prepare();
  EXPECT_EQ(path, videos + QStringLiteral("/Palvora/meeting.mp4"));
  ASSERT_EQ(start(), ChannelReply::success());
  showFour();
  const auto begin = std::chrono::steady_clock::now();
  std::this_thread::sleep_for(1s);
  call("pause");
  std::this_thread::sleep_for(700ms);
  call("resume");
  std::this_thread::sleep_for(1s);
  meeting.clap();
  std::this_thread::sleep_for(1s);
  const double recorded =
      std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count() - 0.7;
  const ChannelReply reply = call("stop");
  ASSERT_EQ(reply.kind, ChannelReply::Kind::Success) << reply.message.toStdString();
  const QVariantMap result = reply.value.toMap();
  EXPECT_EQ(result.value(QStringLiteral("path")), path);
  EXPECT_FALSE(result.contains(QStringLiteral("partial")));
  const double duration = result.value(QStringLiteral("durationMs")).toDouble() / 1000;
  EXPECT_NEAR(duration, recorded, 0.2);

  EXPECT_NEAR(secondsOf(path), duration, 0.2);
  EXPECT_EQ(streamsOf(path), "h264\naac\n");

  const QByteArray picture = output(
      "ffmpeg", QStringList{QStringLiteral("-v"), QStringLiteral("error"), QStringLiteral("-ss"),
                            QStringLiteral("1.6"), QStringLiteral("-i"), path} +
                    QStringLiteral("-frames:v 1 -f rawvideo -pix_fmt rgb24 -").split(u' '));
  ASSERT_EQ(picture.size(), 640 * 360 * 3);
  const auto expectColour = [&](int x, int y, int red, int green, int blue) {
    const auto* pixel =
        reinterpret_cast<const unsigned char*>(picture.constData()) + (y * 640 + x) * 3;
    EXPECT_NEAR(pixel[0], red, 14) << x << "," << y;
    EXPECT_NEAR(pixel[1], green, 14) << x << "," << y;
    EXPECT_NEAR(pixel[2], blue, 14) << x << "," << y;
  };
  expectColour(160, 90, 255, 0, 0);
  expectColour(480, 90, 0, 255, 0);
  expectColour(160, 270, 0, 0, 255);
  expectColour(480, 270, 128, 128, 128);

  const auto [bright, loud] = clapTimes(path);
  EXPECT_NEAR(bright, 2.0, 0.25);
  EXPECT_NEAR(bright, loud, 0.1);
}

TEST_F(LocalRecordingTest, ASecondRecordingStartsClean) {
  Meeting meeting(tracks);
  showFour();
  meeting.clap();
  std::this_thread::sleep_for(300ms);
  const QString first = prepare("first.mp4");
  ASSERT_EQ(start(), ChannelReply::success());
  EXPECT_EQ(call("start"), ChannelReply::error("start_failed", "already recording"));
  prepare("later.mp4");
  const ChannelReply reply = call("stop");
  EXPECT_EQ(reply.value.toMap().value(QStringLiteral("path")), first)
      << "its own file, not the later one";

  const QString second = prepare("second.mp4");
  ASSERT_EQ(start(), ChannelReply::success());
  std::this_thread::sleep_for(300ms);
  ASSERT_EQ(call("stop").kind, ChannelReply::Kind::Success);
  EXPECT_EQ(clapTimes(second), std::pair(-1.0, -1.0)) << "nothing left of the first one";

  EXPECT_EQ(call("abort"), ChannelReply::success());
  EXPECT_TRUE(QFile::exists(second));
}

TEST_F(LocalRecordingTest, AbortDeletesAndClosingFinishes) {
  const QString aborted = prepare("aborted.mp4");
  ASSERT_EQ(start(), ChannelReply::success());
  std::this_thread::sleep_for(400ms);
  EXPECT_EQ(call("abort"), ChannelReply::success());
  EXPECT_FALSE(QFile::exists(aborted));

  const QString closed = prepare("closed.mp4");
  ASSERT_EQ(start(), ChannelReply::success());
  std::this_thread::sleep_for(600ms);
  channel.reset();
  EXPECT_NEAR(secondsOf(closed), 0.6, 0.2);
}

TEST_F(LocalRecordingTest, AKilledEncoderIsAnErrorAndTheNextRecordingWorks) {
  prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  EXPECT_EQ(call("updateScene"), ChannelReply::success());
  ASSERT_EQ(kill(encoder(), SIGKILL), 0);
  std::this_thread::sleep_for(200ms);
  EXPECT_EQ(call("updateScene").code, QStringLiteral("ended")) << "known before anybody stops";
  EXPECT_EQ(call("stop"), ChannelReply::error("ffmpeg", "ffmpeg exited with 137"));
  EXPECT_EQ(call("stop"), ChannelReply::error("ffmpeg", "ffmpeg exited with -1"));
  EXPECT_EQ(call("start"), ChannelReply::error("state", "prepare() first"));
  prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  EXPECT_EQ(call("stop").kind, ChannelReply::Kind::Success);
}

TEST_F(LocalRecordingTest, WhatADeadEncoderHasWrittenIsKept) {
  const QString path = prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  // Without cameras: a plain picture takes few bytes, which must reach the disk all the same.
  std::this_thread::sleep_for(5500ms);
  ASSERT_EQ(kill(encoder(), SIGKILL), 0);
  std::this_thread::sleep_for(200ms);
  const ChannelReply reply = call("stop");
  ASSERT_EQ(reply.kind, ChannelReply::Kind::Success) << reply.message.toStdString();
  const QVariantMap result = reply.value.toMap();
  EXPECT_EQ(result.value(QStringLiteral("path")), path);
  EXPECT_EQ(result.value(QStringLiteral("partial")), true);
  const double seconds = result.value(QStringLiteral("durationMs")).toDouble() / 1000;
  EXPECT_GE(seconds, 1.9);
  EXPECT_NEAR(secondsOf(path), seconds, 0.1);
}

TEST_F(LocalRecordingTest, ARemovedFolderIsNoticedWhileRecording) {
  const QString path = prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  ASSERT_EQ(call("updateScene"), ChannelReply::success());
  while (!QFile::exists(path)) std::this_thread::sleep_for(20ms);
  ASSERT_EQ(call("updateScene"), ChannelReply::success());
  QDir(videos).removeRecursively();
  EXPECT_EQ(call("updateScene").code, QStringLiteral("ended"));
}

TEST_F(LocalRecordingTest, AHangingEncoderDoesNotHangTheProgram) {
  prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  std::this_thread::sleep_for(200ms);
  ASSERT_EQ(kill(encoder(), SIGSTOP), 0);
  QFuture<ChannelReply> reply = channel->handle(QStringLiteral("stop"), {});
  EXPECT_FALSE(reply.isFinished()) << "the caller goes on at once";
  EXPECT_EQ(call("start", {}).code, QStringLiteral("state"));
  EXPECT_EQ(reply.result(), ChannelReply::error("ffmpeg", "ffmpeg exited with 137"));
}

TEST_F(LocalRecordingTest, AStalledEncoderCatchesUp) {
  Meeting meeting(tracks);
  const QString path = prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  showFour();
  const auto begin = std::chrono::steady_clock::now();
  const auto seconds = [&] {
    return std::chrono::duration<double>(std::chrono::steady_clock::now() - begin).count();
  };
  std::this_thread::sleep_for(500ms);
  ASSERT_EQ(kill(encoder(), SIGSTOP), 0);
  std::this_thread::sleep_for(1s);
  meeting.clap();
  const double clapped = seconds();
  std::this_thread::sleep_for(2s);
  ASSERT_EQ(kill(encoder(), SIGCONT), 0);
  std::this_thread::sleep_for(1s);
  const double recorded = seconds();
  const ChannelReply reply = call("stop");
  EXPECT_FALSE(reply.value.toMap().contains(QStringLiteral("partial")));
  EXPECT_NEAR(secondsOf(path), recorded, 0.2);
  EXPECT_NEAR(clapTimes(path).second, clapped, 0.2) << "heard at its time";
}

TEST_F(LocalRecordingTest, AbortEndsTheEncodersOwnChildrenToo) {
  const QTemporaryDir folder;
  const QString script = folder.path() + QStringLiteral("/encoder");
  writeScript(script, "#!/bin/sh\nsleep 30\n");
  qputenv("VELK_FFMPEG", script.toUtf8());
  prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  std::this_thread::sleep_for(300ms);
  const auto begin = std::chrono::steady_clock::now();
  EXPECT_EQ(call("abort"), ChannelReply::success());
  EXPECT_LT(std::chrono::steady_clock::now() - begin, 5s);
}

TEST_F(LocalRecordingTest, AFullDiskIsAnError) {
  const QString disk = videos + QStringLiteral("/Palvora");
  QDir().mkpath(disk);
  if (mount("tmpfs", disk.toUtf8().constData(), "tmpfs", 0, "size=24k") != 0)
    GTEST_SKIP() << "may not mount a small disk";
  Meeting meeting(tracks);
  prepare();
  EXPECT_EQ(start(), ChannelReply::success());
  showFour();
  meeting.clap();
  std::this_thread::sleep_for(5s);
  const ChannelReply reply = call("stop");
  EXPECT_EQ(reply.kind, ChannelReply::Kind::Error);
  EXPECT_EQ(reply.code, QStringLiteral("io"));
  umount2(disk.toUtf8().constData(), MNT_DETACH);
}

TEST_F(LocalRecordingTest, LostSoundMarksTheFileAsPartial) {
  const QTemporaryDir folder;
  const QString script = folder.path() + QStringLiteral("/encoder");
  writeScript(script,
              "#!/bin/bash\nexec 3<&-\ncat > /dev/null\n"
              "printf '\\0\\0\\0\\010mfra' > \"${!#}\"\n");
  qputenv("VELK_FFMPEG", script.toUtf8());
  prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  std::this_thread::sleep_for(400ms);
  const ChannelReply reply = call("stop");
  EXPECT_EQ(reply.value.toMap().value(QStringLiteral("partial")), true);
}

TEST_F(LocalRecordingTest, RefusesWhatItCannotDo) {
  const auto invalid = ChannelReply::error("invalid_args", "fileName is required");
  EXPECT_EQ(call("prepare"), invalid);
  for (const char* name : {"", "../up.mp4", "/etc/x.mp4", "a\\b", ".."})
    EXPECT_EQ(call("prepare", map({{"fileName", text(name)}})), invalid) << name;
  EXPECT_EQ(call("nothing"), ChannelReply::notImplemented());
  EXPECT_EQ(call("isSupported"), ChannelReply::success(true));

  const auto bitmap = [&](int width, int bytes, const char* id = "label") {
    return call(
        "setBitmap",
        map({{"id", text(id)}, {"width", width}, {"height", 2}, {"rgba", QByteArray(bytes, 'x')}}));
  };
  const auto needed =
      ChannelReply::error("invalid_args", "id, width, height and rgba are required");
  EXPECT_EQ(bitmap(3, 24), ChannelReply::success());
  EXPECT_EQ(bitmap(3, 23), needed);
  EXPECT_EQ(bitmap(0, 24), needed);
  EXPECT_EQ(bitmap(3, 24, ""), needed);

  const QByteArray path = qgetenv("PATH");
  qputenv("PATH", "/nowhere");
  const ChannelReply supported = call("isSupported");
  const ChannelReply prepared = call("prepare", map({{"fileName", text("a.mp4")}}));
  qputenv("PATH", path);
  EXPECT_EQ(supported, ChannelReply::success(false));
  EXPECT_EQ(prepared, ChannelReply::error("unsupported", "ffmpeg is not available"));
}

}  // namespace
}  // namespace native
