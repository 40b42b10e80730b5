#include <cmath>
#include <numbers>

#include "kit/state/basics.h"
#include "media/testing/fake_media.h"
#include "services/media/mic_test.h"
#include "testing/testing.h"

using namespace services;
using namespace testing_kit;
using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace {

std::vector<int16_t> tone(double hertz) {
  std::vector<int16_t> samples(media::soundRate / 5);
  for (std::size_t i = 0; i < samples.size(); ++i)
    samples[i] = std::lround(12000 * std::sin(2 * std::numbers::pi * hertz * i / media::soundRate));
  return samples;
}

TEST(LevelMeter, ShowsATonesBand) {
  for (const auto& [hertz, band] : {std::pair(100., 0), std::pair(800., 3), std::pair(6400., 6)}) {
    const auto levels = LevelMeter().hear(tone(hertz));
    ASSERT_EQ(levels.size(), 7);
    EXPECT_EQ(std::ranges::max_element(levels) - levels.begin(), band);
    EXPECT_GT(levels[band], 0.7);
  }
  EXPECT_EQ(LevelMeter().hear(std::vector<int16_t>(4800)), LevelMeter::Levels(7, 0.0));
}

struct Microphones : media::FakeMediaClient {
  std::vector<std::shared_ptr<media::LocalTrack>> opened;
  kit::Task<std::shared_ptr<media::LocalTrack>> openMicrophone(
      media::MicrophoneOptions options) override {
    auto track = co_await FakeMediaClient::openMicrophone(options);
    opened.push_back(track);
    co_return track;
  }
};

class MicTest : public testing::Test {
 protected:
  MicTestState state() const { return container.read(micTestProvider); }
  QStringList openDevices() const {
    QStringList devices;
    for (const auto& track : client->opened)
      if (track->isCapturing()) devices += track->deviceId();
    return devices;
  }
  void speak() {
    client->opened.back()->sound().send(tone(440));
    deliverEvents();
  }

  std::shared_ptr<kit::ManualClock> clock = std::make_shared<kit::ManualClock>();
  std::shared_ptr<Microphones> client = std::make_shared<Microphones>();
  kit::Container container{
      {kit::overrideWith(kit::clockProvider,
                         [this](kit::Ref) -> std::shared_ptr<kit::Clock> { return clock; }),
       kit::overrideWith(
           mediaClientProvider,
           [this](kit::Ref) -> std::shared_ptr<media::MediaClient> { return client; })}};
  kit::Subscription page = container.keep(micTestProvider);
  std::shared_ptr<MicTestController> test = container.holder(micTestProvider);
};

TEST_F(MicTest, ShowsLevelsForAQuarterOfAMinute) {
  test->start(std::nullopt);
  speak();
  EXPECT_EQ(state().bandLevels.size(), 7);
  clock->advance(14s);
  EXPECT_TRUE(state().running);
  clock->advance(1s);
  EXPECT_EQ(state(), MicTestState());
  EXPECT_TRUE(openDevices().isEmpty());
}

TEST_F(MicTest, SaysWhenNothingIsHeard) {
  test->start(u"a"_s);
  clock->advance(2s);
  EXPECT_EQ(state(), MicTestState{.unavailable = true});
  test->start(u"a"_s);
  EXPECT_FALSE(state().unavailable);
  test->stop();
  client->failNext(u"openMicrophone"_s, u"busy"_s);
  test->start(u"a"_s);
  EXPECT_FALSE(state().running);
}

TEST_F(MicTest, NeverHasTwoMicrophonesOpen) {
  const auto opening = client->holdNext(u"openMicrophone"_s);
  test->start(u"a"_s);
  for (const auto& id : {u"b"_s, u"c"_s, u"d"_s}) test->switchDevice(id);
  opening.complete();
  EXPECT_EQ(openDevices(), QStringList{u"d"_s});
  const auto late = client->holdNext(u"openMicrophone"_s);
  test->switchDevice(u"e"_s);
  test->stop();
  late.complete();
  EXPECT_TRUE(openDevices().isEmpty());
  test->start(u"f"_s);
  test.reset();
  page.cancel();
  deliverEvents();
  EXPECT_TRUE(openDevices().isEmpty()) << "the page was closed";
}

}  // namespace
