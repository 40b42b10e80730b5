// Loudspeakers and microphones on virtual hardware, as two people in a meeting hear each other.
#include "guest.h"
#include "testing/sound_hardware.h"

using namespace Qt::StringLiterals;
using namespace media;
using testing_kit::await;
using testing_kit::Ears;
using testing_kit::Hearing;
using testing_kit::SoundHardware;
using testing_kit::waitUntil;

namespace {

const QString laptop = u"laptop"_s, headset = u"headset"_s;

// Ann uses the virtual hardware; Ben has a tone.
class SoundDevicesTest : public testing::Test {
 protected:
  static void SetUpTestSuite() { hardware = std::make_unique<SoundHardware>(); }
  static void TearDownTestSuite() { hardware.reset(); }

  void SetUp() override {
    if (const auto reason = media_test::whyNoMedia(); !reason.empty()) GTEST_SKIP() << reason;
    server.emplace();
    ann.emplace(*server, u"ann"_s, QString(), DeviceSet::computer);
    ben.emplace(*server, u"ben"_s);
  }

  bool annSees(const QString& device) const {
    return std::ranges::any_of(ann->client->devices(),
                               [&](const Device& one) { return one.id == device; });
  }

  static constexpr double bensTone = 440;
  // A steady tone would count as noise.
  const MicrophoneOptions untreated{SoundHardware::microphone(laptop), false, false, false, false};
  static inline std::unique_ptr<SoundHardware> hardware;
  std::optional<media_test::MediaServer> server;
  std::optional<Guest> ann, ben;
};

TEST_F(SoundDevicesTest, OthersAreHeardWithoutAGapUntilTheyMute) {
  Ears ears(SoundHardware::speaker(laptop));
  const auto tone = ben->publishMicrophone();
  ASSERT_TRUE(ann->receive(u"ben"_s, TrackSource::microphone));
  EXPECT_TRUE(waitUntil([&] { return ears.isTone(bensTone, 3); })) << ears.report();
  await(tone->setMuted(true));
  EXPECT_TRUE(waitUntil([&] { return ears.isSilent(0.5); })) << ears.report();
}

TEST_F(SoundDevicesTest, TheMicrophoneIsHeardUntilItIsMuted) {
  const auto microphone = ann->publishMicrophone(untreated);
  const auto heard = ben->receive(u"ann"_s, TrackSource::microphone);
  ASSERT_TRUE(heard);
  Hearing hearing;
  const Tap tap = heard->sound().listen([&](const AudioFrame& frame) { hearing.take(frame); });
  EXPECT_TRUE(waitUntil([&] { return hearing.isTone(SoundHardware::tone(laptop), 1); }))
      << hearing.report();
  await(microphone->setMuted(true));
  EXPECT_TRUE(waitUntil([&] { return hearing.isSilent(0.5); })) << hearing.report();

  int steps = 0;
  const Tap own = microphone->sound().listen([&](const AudioFrame&) { ++steps; });
  testing_kit::rest();
  EXPECT_EQ(steps, 0) << "the device is closed";
}

TEST_F(SoundDevicesTest, DevicesComeAndGoAndAreChosen) {
  const QString speaker = SoundHardware::speaker(headset);
  const auto tone = ben->publishMicrophone();
  ASSERT_TRUE(ann->receive(u"ben"_s, TrackSource::microphone));
  ASSERT_TRUE(annSees(speaker));
  await(ann->client->selectAudioOutput(speaker));
  {
    Ears ears(speaker);
    EXPECT_TRUE(waitUntil([&] { return ears.isTone(bensTone, 0.5); })) << ears.report();
  }

  bool isTold = false;
  const Tap changes = ann->client->deviceChanges().listen(
      [&](const std::vector<Device>&) { isTold = !annSees(speaker); });
  hardware->unplug(headset);
  EXPECT_TRUE(waitUntil([&] { return isTold; }));
  Ears ears(SoundHardware::speaker(laptop));
  EXPECT_TRUE(waitUntil([&] { return ears.isTone(bensTone, 0.5); })) << ears.report();
  EXPECT_THROW(await(ann->client->selectAudioOutput(speaker)), MediaError);
  EXPECT_THROW(await(ann->client->openMicrophone({SoundHardware::microphone(headset)})),
               MediaError);
  hardware->plug(headset);
  EXPECT_TRUE(waitUntil([&] { return annSees(speaker); }));
}

}  // namespace
