#include "fake_tracks.h"
#include "recorded_file.h"

#include "native/local_recording/local_recording_channel.h"
#include "native/local_recording/recorded_file.h"

#include <QDir>
#include <QFile>
#include <QStandardPaths>
#include <QTemporaryDir>

#include <gmock/gmock.h>

#include <sys/mount.h>
#include <cmath>
#include <csignal>
#include <fstream>
#include <limits>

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

// Stands still until the test moves it.
class ManualRecordingClock : public RecordingClock {
 public:
  Point now() const override {
    const std::lock_guard lock(lock_);
    ++looks_;
    looked_.notify_all();
    return now_;
  }
  void wait(std::condition_variable& change, std::unique_lock<std::mutex>& lock,
            Point until) override {
    {
      const std::lock_guard own(lock_);
      nextPicture_ = until;
    }
    waiting_.notify_all();
    change.wait_for(lock, 1ms);
  }

  void advance(std::chrono::milliseconds by) {
    const std::lock_guard lock(lock_);
    now_ += by;
  }
  // Until the recorder has written all that is due.
  void settle() {
    std::unique_lock lock(lock_);
    nextPicture_ = {};
    waiting_.wait_for(lock, 60s, [&] { return nextPicture_ > now_; });
  }
  // Until the recorder, held up by its encoder, has done what it does at this time.
  void beSeen() {
    std::unique_lock lock(lock_);
    looked_.wait_for(lock, 60s, [&, enough = looks_ + 2] { return looks_ >= enough; });
  }

 private:
  mutable std::mutex lock_;
  mutable std::condition_variable looked_;
  mutable int looks_ = 0;
  std::condition_variable waiting_;
  Point now_{1h}, nextPicture_;
};

// Four people in front of plain walls who all turn white and make a sound when they clap.
class Meeting {
 public:
  explicit Meeting(FakeTracks& tracks) : microphone_(tracks.addAudio("mic")) {
    for (const char* id : {"red", "green", "blue", "grey"}) cameras_.push_back(tracks.addVideo(id));
  }
  bool clapping = false;

  // What their devices send in 10 ms.
  void send() {
    constexpr int walls[4][3] = {{82, 90, 240}, {145, 54, 34}, {41, 240, 110}, {126, 128, 128}};
    std::int16_t samples[480];
    for (int i = 0; i < 480; ++i)
      samples[i] =
          clapping ? static_cast<std::int16_t>(12000 * std::sin((tick_ * 480 + i) * 0.1)) : 0;
    microphone_->send({samples, 16, 48000, 1, 480});
    for (int i = 0; i < 4 && tick_ % 3 == 0; ++i)
      cameras_[i]->send(clapping ? plainFrame(640, 360, 235)
                                 : plainFrame(640, 360, walls[i][0], walls[i][1], walls[i][2]));
    ++tick_;
  }

 private:
  std::vector<std::shared_ptr<FakeVideoTrack>> cameras_;
  std::shared_ptr<FakeAudioTrack> microphone_;
  int tick_ = 0;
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
  // Time passes in the meeting; a recorder that works is given the time to keep up.
  void pass(std::chrono::milliseconds time, bool recorderWorks = true) {
    for (; time > 0ms; time -= 10ms) {
      meeting.send();
      clock->advance(10ms);
      if (recorderWorks) clock->settle();
    }
  }
  // Until the recording says by itself that it has ended.
  bool endsEarly() {
    for (int i = 0; i < 6000; ++i) {
      if (scene().code == QStringLiteral("ended")) return true;
      pass(10ms, false);
      std::this_thread::sleep_for(10ms);
    }
    return false;
  }
  // A small picture, which the encoder keeps up with on a busy machine too.
  ChannelReply start() { return call("start", map({{"width", 640}, {"height", 360}})); }
  ChannelReply scene() {
    QVariantList tiles;
    const char* names[] = {"red", "green", "blue", "grey"};
    for (int i = 0; i < 4; ++i)
      tiles << map({{"source", text(names[i])},
                    {"x", i % 2 * 320},
                    {"y", i / 2 * 180},
                    {"w", 320},
                    {"h", 180},
                    {"speaking", i == 0}});
    return call("updateScene", map({{"tiles", tiles}, {"audio", QVariantList{text("mic")}}}));
  }
  // The child that writes now: the only one of this process. Without one, a number that nobody has:
  // a signal to -1 would reach all that the user runs.
  static pid_t encoder() {
    const pid_t child = childOf(getpid());
    return child > 0 ? child : std::numeric_limits<pid_t>::max();
  }
  static pid_t childOf(pid_t parent) {
    const std::string process = std::to_string(parent);
    std::ifstream children("/proc/" + process + "/task/" + process + "/children");
    pid_t child = -1;
    children >> child;
    return child;
  }

  // A folder of this test program alone.
  const QString videos = QStandardPaths::writableLocation(QStandardPaths::MoviesLocation);
  FakeTracks tracks;
  Meeting meeting{tracks};
  std::shared_ptr<ManualRecordingClock> clock = std::make_shared<ManualRecordingClock>();
  std::unique_ptr<LocalRecordingChannel> channel =
      std::make_unique<LocalRecordingChannel>(tracks, clock);
};

TEST_F(LocalRecordingTest, WritesWhatWasSeenAndHeardInStep) {
  const QString path = prepare();
  EXPECT_EQ(path, videos + QStringLiteral("/Palvora/meeting.mp4"));
  ASSERT_EQ(start(), ChannelReply::success());
  ASSERT_EQ(scene(), ChannelReply::success());
  pass(1s);
  call("pause");
  meeting.clapping = true;  // Nobody will see or hear this one.
  pass(500ms);
  meeting.clapping = false;
  pass(200ms);
  call("resume");
  pass(1s);
  meeting.clapping = true;
  pass(1s);
  const ChannelReply reply = call("stop");
  ASSERT_EQ(reply.kind, ChannelReply::Kind::Success) << reply.message.toStdString();
  const QVariantMap result = reply.value.toMap();
  EXPECT_EQ(result.value(QStringLiteral("path")), path);
  EXPECT_FALSE(result.contains(QStringLiteral("partial")));
  const double duration = result.value(QStringLiteral("durationMs")).toDouble() / 1000;
  EXPECT_NEAR(duration, 3, 0.1);
  EXPECT_NEAR(secondsOf(path), duration, 0.1);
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
  EXPECT_NEAR(bright, 2, 0.15);
  EXPECT_NEAR(loud, 2, 0.1);
}

TEST_F(LocalRecordingTest, ASecondRecordingStartsClean) {
  scene();
  meeting.clapping = true;
  pass(300ms, false);
  const QString first = prepare("first.mp4");
  ASSERT_EQ(start(), ChannelReply::success());
  pass(300ms);
  EXPECT_EQ(call("start"), ChannelReply::error("start_failed", "already recording"));
  prepare("later.mp4");
  const ChannelReply reply = call("stop");
  EXPECT_EQ(reply.value.toMap().value(QStringLiteral("path")), first)
      << "its own file, not the later one";

  const QString second = prepare("second.mp4");
  ASSERT_EQ(start(), ChannelReply::success());
  pass(300ms);
  ASSERT_EQ(call("stop").kind, ChannelReply::Kind::Success);
  EXPECT_EQ(clapTimes(second), std::pair(-1.0, -1.0)) << "nothing left of the first one";

  EXPECT_EQ(call("abort"), ChannelReply::success());
  EXPECT_TRUE(QFile::exists(second));
}

TEST_F(LocalRecordingTest, AbortDeletesAndClosingFinishes) {
  const QString aborted = prepare("aborted.mp4");
  ASSERT_EQ(start(), ChannelReply::success());
  pass(400ms);
  EXPECT_EQ(call("abort"), ChannelReply::success());
  EXPECT_FALSE(QFile::exists(aborted));

  const QString closed = prepare("closed.mp4");
  ASSERT_EQ(start(), ChannelReply::success());
  pass(600ms);
  channel.reset();
  EXPECT_NEAR(secondsOf(closed), 0.6, 0.1);
}

TEST_F(LocalRecordingTest, AKilledEncoderIsAnErrorAndTheNextRecordingWorks) {
  prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  EXPECT_EQ(call("updateScene"), ChannelReply::success());
  ASSERT_EQ(kill(encoder(), SIGKILL), 0);
  EXPECT_TRUE(endsEarly()) << "known before anybody stops";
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
  while (readRecordedFile(path.toStdString()).seconds < 1.9) pass(100ms);
  ASSERT_EQ(kill(encoder(), SIGKILL), 0);
  EXPECT_TRUE(endsEarly());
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
  while (!QFile::exists(path)) pass(10ms);
  ASSERT_EQ(call("updateScene"), ChannelReply::success());
  QDir(videos).removeRecursively();
  EXPECT_EQ(call("updateScene").code, QStringLiteral("ended"));
}

TEST_F(LocalRecordingTest, AHangingEncoderDoesNotHangTheProgram) {
  prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  pass(200ms);
  ASSERT_EQ(kill(encoder(), SIGSTOP), 0);
  QFuture<ChannelReply> reply = channel->handle(QStringLiteral("stop"), {});
  EXPECT_FALSE(reply.isFinished()) << "the caller goes on at once";
  EXPECT_EQ(call("start", {}).code, QStringLiteral("state"));
  while (!reply.isFinished()) {
    clock->advance(100ms);
    std::this_thread::sleep_for(10ms);
  }
  EXPECT_EQ(reply.result(), ChannelReply::error("ffmpeg", "ffmpeg exited with 137"));
}

TEST_F(LocalRecordingTest, AStalledEncoderCatchesUp) {
  const QString path = prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  scene();
  pass(500ms);
  ASSERT_EQ(kill(encoder(), SIGSTOP), 0);
  pass(1s, false);
  meeting.clapping = true;
  for (int i = 0; i < 4; ++i) {
    pass(500ms, false);
    clock->beSeen();
  }
  ASSERT_EQ(kill(encoder(), SIGCONT), 0);
  pass(1s);
  const ChannelReply reply = call("stop");
  EXPECT_FALSE(reply.value.toMap().contains(QStringLiteral("partial")));
  EXPECT_NEAR(secondsOf(path), 4.5, 0.1);
  const auto [bright, loud] = clapTimes(path);
  EXPECT_NEAR(loud, 1.5, 0.1) << "heard at its time";
  EXPECT_NEAR(bright, 2, 0.6) << "seen soon after";
}

// As one does whose disk is full.
TEST_F(LocalRecordingTest, AnEncoderThatLivesAndWritesNoMoreEndsTheRecording) {
  const QString path = prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  while (readRecordedFile(path.toStdString()).seconds < 1.9) pass(100ms);
  scene();
  ASSERT_EQ(kill(encoder(), SIGSTOP), 0);
  pass(10s, false);
  EXPECT_EQ(scene(), ChannelReply::success()) << "it may only be slow";
  pass(10s, false);
  EXPECT_EQ(scene().code, QStringLiteral("ended"));
  const ChannelReply reply = call("stop");
  EXPECT_EQ(reply.value.toMap().value(QStringLiteral("partial")), true);
  EXPECT_GE(secondsOf(path), 1.9);
}

TEST_F(LocalRecordingTest, AbortEndsTheEncodersOwnChildrenToo) {
  const QTemporaryDir folder;
  const QString script = folder.path() + QStringLiteral("/encoder");
  writeScript(script, "#!/bin/sh\n[ $# -lt 5 ] || sleep 300\n");
  qputenv("VELK_FFMPEG", script.toUtf8());
  prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  while (childOf(encoder()) <= 0) std::this_thread::sleep_for(10ms);
  EXPECT_EQ(call("abort"), ChannelReply::success());  // It would wait for them for ever.
}

TEST_F(LocalRecordingTest, AFullDiskIsAnError) {
  const QString disk = videos + QStringLiteral("/Palvora");
  prepare();
  if (mount("tmpfs", disk.toUtf8().constData(), "tmpfs", 0, "size=24k") != 0)
    GTEST_SKIP() << "may not mount a small disk";
  EXPECT_EQ(start(), ChannelReply::success());
  meeting.clapping = true;
  EXPECT_TRUE(endsEarly());
  const ChannelReply reply = call("stop");
  EXPECT_EQ(reply.kind, ChannelReply::Kind::Error);
  EXPECT_EQ(reply.code, QStringLiteral("disk_full"));
  const QVariant next = map({{"fileName", text("next.mp4")}, {"appName", text("Palvora")}});
  EXPECT_EQ(call("prepare", next).code, reply.code) << "another one does not even begin";
  umount2(disk.toUtf8().constData(), MNT_DETACH);
}

// The disk has no room for the gap in it: mapped into memory, it would end the program there.
TEST(RecordedFileTest, AFileThatCannotBeMappedIsReadAllTheSame) {
  const QTemporaryDir disk;
  if (mount("tmpfs", disk.path().toUtf8().constData(), "tmpfs", 0, "size=4k") != 0)
    GTEST_SKIP() << "may not mount a small disk";
  const std::string path = disk.filePath(QStringLiteral("gap.mp4")).toStdString();
  std::ofstream(path) << std::string("\0\1\0\0mdat", 8);
  std::filesystem::resize_file(path, 1 << 20);
  EXPECT_FALSE(readRecordedFile(path).complete);
  umount2(disk.path().toUtf8().constData(), MNT_DETACH);
}

TEST_F(LocalRecordingTest, LostSoundMarksTheFileAsPartial) {
  const QTemporaryDir folder;
  const QString script = folder.path() + QStringLiteral("/encoder");
  writeScript(script,
              "#!/bin/bash\n[ $# -lt 5 ] && exit\nexec 3<&-\ncat > /dev/null\n"
              "printf '\\0\\0\\0\\010mfra' > \"${!#}\"\n");
  qputenv("VELK_FFMPEG", script.toUtf8());
  prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  EXPECT_TRUE(endsEarly());
  const ChannelReply reply = call("stop");
  EXPECT_EQ(reply.value.toMap().value(QStringLiteral("partial")), true);
}

TEST_F(LocalRecordingTest, TakesTheEncoderThatThereIs) {
  const QTemporaryDir folder;
  const QString script = folder.path() + QStringLiteral("/encoder");
  writeScript(script,
              "#!/bin/sh\n[ $# -lt 5 ] && exec echo 'V..... mpeg4  MPEG-4 part 2'\n"
              "exec ffmpeg \"$@\"\n");
  qputenv("VELK_FFMPEG", script.toUtf8());
  const QString path = prepare();
  ASSERT_EQ(start(), ChannelReply::success());
  pass(1s);
  EXPECT_EQ(call("stop").kind, ChannelReply::Kind::Success);
  EXPECT_EQ(streamsOf(path), "mpeg4\naac\n");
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
