// Loudspeaker and microphone through a sound server of the test's own, whose loudspeaker leads back
// into its microphone.
#include <cmath>

#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

#include "media/capture/audio_output.h"
#include "media/capture/microphone.h"
#include "media/capture/synthetic.h"
#include "media/media_client.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace media;
using testing_kit::await;
using testing_kit::waitUntil;

namespace {

class SoundDevicesTest : public testing::Test {
 protected:
  static void SetUpTestSuite() {
    folder_ = std::make_unique<QTemporaryDir>();
    server_ = std::make_unique<QProcess>();
    const QString socket = folder_->filePath(u"sound"_s);
    qputenv("XDG_RUNTIME_DIR", folder_->path().toLocal8Bit());
    qputenv("PULSE_SERVER", "unix:" + socket.toLocal8Bit());
    server_->start(
        u"pulseaudio"_s,
        {u"-n"_s, u"--daemonize=no"_s, u"--exit-idle-time=-1"_s, u"--use-pid-file=no"_s, u"-L"_s,
         u"module-native-protocol-unix auth-anonymous=1 socket="_s + socket, u"-L"_s,
         u"module-null-sink sink_name=alsa_output.unit.main sink_properties=device.description=Speaker"_s,
         u"-L"_s,
         u"module-remap-source master=alsa_output.unit.main.monitor source_name=alsa_input.unit.main"_s});
    waitUntil([&] { return QFile::exists(socket); });
  }
  static void TearDownTestSuite() {
    server_->kill();
    server_->waitForFinished();
    server_.reset();
    folder_.reset();
  }
  static bool has(const std::vector<Device>& devices, DeviceKind kind, const QString& id) {
    return std::ranges::any_of(devices,
                               [&](const Device& one) { return one.kind == kind && one.id == id; });
  }

  static inline std::unique_ptr<QTemporaryDir> folder_;
  static inline std::unique_ptr<QProcess> server_;
};

TEST_F(SoundDevicesTest, PlaysAndRecordsAndFollowsHotPlug) {
  const auto client = createMediaClient();
  const QString speaker = u"alsa_output.unit.main"_s;
  ASSERT_TRUE(waitUntil([&] { return has(client->devices(), DeviceKind::audioOutput, speaker); }));

  // A tone goes out of the loudspeaker and comes in again.
  const auto output = std::make_shared<AudioOutput>();
  Feed<AudioFrame> tone;
  const auto generator = makeTone(440);
  await(generator->start({[&](const AudioFrame& frame) { tone.send(frame); }, {}}));
  Tap playing = output->play(tone);
  MicrophoneOptions options{u"alsa_input.unit.main"_s, false, false, false, false};
  const auto microphone = makeMicrophone(options, output);
  std::atomic<int> steps = 0, loudest = 0;
  await(microphone->start({[&](const AudioFrame& frame) {
                             EXPECT_EQ(frame.size(), size_t(soundStep));
                             ++steps;
                             for (const int16_t sample : frame)
                               loudest = std::max<int>(loudest, std::abs(sample));
                           },
                           {}}));
  EXPECT_TRUE(waitUntil([&] { return steps > 50 && loudest > 4000; })) << steps << ' ' << loudest;
  microphone->stop();
  const int heard = steps;
  waitUntil([] { return false; }, std::chrono::milliseconds(100));
  EXPECT_EQ(steps, heard) << "a stopped microphone is silent";

  // Another loudspeaker is plugged in and chosen.
  std::vector<Device> told;
  const Tap changes =
      client->deviceChanges().listen([&](const std::vector<Device>& devices) { told = devices; });
  QProcess::execute(u"pactl"_s, {u"load-module"_s, u"module-null-sink"_s, u"sink_name=headset"_s});
  EXPECT_TRUE(waitUntil([&] { return has(told, DeviceKind::audioOutput, u"headset"_s); }));
  EXPECT_NO_THROW(await(output->select(u"headset"_s)));
  EXPECT_THROW(await(output->select(u"nowhere"_s)), MediaError);
  options.deviceId = u"nowhere"_s;
  EXPECT_THROW(await(makeMicrophone(options, output)->start({})), MediaError);
}

}  // namespace
