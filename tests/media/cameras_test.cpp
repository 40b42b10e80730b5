// Cameras that PipeWire offers, in a session of the test's own.
#include <csignal>

#include <sys/prctl.h>

#include <QCameraDevice>
#include <QFile>
#include <QMediaDevices>
#include <QProcess>
#include <QTemporaryDir>

#include "media/capture/camera.h"
#include "media/media_client.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace media;
using testing_kit::await;
using testing_kit::waitUntil;

namespace {

class Program : public QProcess {
 public:
  Program(const QString& name, const QStringList& arguments) {
    setChildProcessModifier([] { prctl(PR_SET_PDEATHSIG, SIGKILL); });
    setProcessChannelMode(ForwardedErrorChannel);
    start(name, arguments);
  }
  ~Program() override {
    kill();
    waitForFinished();
  }

  bool hasCrashed() const { return state() == NotRunning && exitStatus() == CrashExit; }
};

class CamerasTest : public testing::TestWithParam<QString> {
 protected:
  static void SetUpTestSuite() {
    folder_ = std::make_unique<QTemporaryDir>();
    qputenv("XDG_RUNTIME_DIR", folder_->path().toLocal8Bit());
    pipeWire_ = std::make_unique<Program>(u"pipewire"_s, QStringList());
    ASSERT_TRUE(waitUntil([] { return QFile::exists(folder_->filePath(u"pipewire-0"_s)); }));
    manager_ = std::make_unique<Program>(u"wireplumber"_s, QStringList());
  }
  static void TearDownTestSuite() {
    manager_.reset();
    pipeWire_.reset();
    folder_.reset();
  }

  // Shows one colour.
  static QStringList redCamera(const QString& format) {
    return {u"-q"_s,
            u"videotestsrc"_s,
            u"pattern=red"_s,
            u"is-live=true"_s,
            u"!"_s,
            u"video/x-raw,width=640,height=480,framerate=30/1,format="_s + format,
            u"!"_s,
            u"pipewiresink"_s,
            u"mode=provide"_s,
            u"stream-properties=props,media.class=Video/Source,media.role=Camera,"
            "node.name=red,node.description=Red"_s};
  }
  bool sees(const std::vector<Device>& devices, const QString& label) {
    return std::ranges::count(devices, label, &Device::label) == 1;
  }

  static inline std::unique_ptr<QTemporaryDir> folder_;
  static inline std::unique_ptr<Program> pipeWire_, manager_;
};

TEST_P(CamerasTest, ShowPicturesUntilTheyAreTakenAway) {
  const auto client = createMediaClient();
  std::optional<Program> red;
  const auto plugIn = [&] {
    const auto isThere = [&] { return sees(client->devices(), u"Red"_s); };
    // On a busy machine GStreamer's own program can crash while it starts.
    for (int i = 0; i < 3; ++i) {
      // This source can fall silent for ever when one goes and the next comes at once.
      red.reset();
      if (!waitUntil([&] { return client->devices().empty(); })) return false;
      red.emplace(u"gst-launch-1.0"_s, redCamera(GetParam()));
      if (!waitUntil([&] { return isThere() || red->hasCrashed(); })) return false;
      if (!red->hasCrashed()) return true;
    }
    return false;
  };
  ASSERT_TRUE(plugIn());
  EXPECT_TRUE(QMediaDevices::videoInputs().isEmpty())
      << "Qt's pictures of it would end the program";

  std::mutex mutex;
  VideoFrame last;
  int frames = 0;
  bool hasEnded = false;
  const auto camera = makeCamera({.size = {640, 480}});
  const auto start = [&] {
    await(camera->start({[&](const VideoFrame& frame) {
                           const std::lock_guard lock(mutex);
                           last = frame;
                           ++frames;
                         },
                         [&] { hasEnded = true; }}));
  };
  const auto isRed = [&] {
    const std::lock_guard lock(mutex);
    const QColor colour = last.isNull() ? QColor() : last.toImage().pixelColor(600, 470);
    return colour.red() > 200 && colour.green() < 40 && colour.blue() < 40;
  };
  start();
  EXPECT_TRUE(waitUntil([&] { return frames > 10 && isRed(); }));
  camera->stop();
  last = {};
  ASSERT_TRUE(plugIn());
  start();
  EXPECT_TRUE(waitUntil(isRed)) << "a second time, too";

  EXPECT_FALSE(hasEnded);
  red.reset();
  EXPECT_TRUE(waitUntil([&] { return hasEnded && client->devices().empty(); }));
  EXPECT_THROW(start(), MediaError);
}
INSTANTIATE_TEST_SUITE_P(Formats, CamerasTest, testing::Values(u"YUY2"_s, u"NV12"_s, u"BGRx"_s),
                         [](const auto& format) { return format.param.toStdString(); });

}  // namespace
