#include <cmath>
#include <numbers>
#include <random>

#include <QColor>

#include "media/capture/camera.h"
#include "media/capture/devices.h"
#include "media/capture/sound_mixer.h"
#include "media/ffi/audio_processor.h"
#include "media/media_client.h"
#include "testing/testing.h"

using namespace Qt::StringLiterals;
using namespace media;

namespace {

using Step = std::array<int16_t, soundStep>;

double strength(AudioFrame frame) {
  double sum = 0;
  for (const double sample : frame) sum += sample * sample;
  return std::sqrt(sum / frame.size());
}

Step noise(double loudness) {
  static std::mt19937 random(7);
  std::normal_distribution<double> distribution(0, loudness);
  Step step;
  for (auto& sample : step) sample = static_cast<int16_t>(distribution(random));
  return step;
}

// A loudspeaker that has room for 200 ms and counts the samples it did not get.
struct Speaker {
  explicit Speaker(SoundMixer& source) : mixer(source) {}

  void play(int samples) {
    missing += std::max(samples - left, 0);
    left = std::max(left - samples, 0);
    for (; left < 20 * soundStep && mixer.read(step, left); left += soundStep)
      for (int i = 0; i < soundStep; ++i) missing += step[2 * i] == 0;
  }

  SoundMixer& mixer;
  int left = 0;
  int missing = 0;
  std::array<int16_t, 2 * soundStep> step{};
};

TEST(SoundMixer, AddsSourcesAndLimitsTheSum) {
  SoundMixer mixer;
  Feed<AudioFrame> ann, bob;
  const Tap first = mixer.play(ann);
  Tap second = mixer.play(bob);
  Step loud;
  loud.fill(20000);
  std::array<int16_t, 2 * soundStep> stereo;
  for (size_t i = 0; i < stereo.size(); ++i) stereo[i] = i % 2 ? 20000 : 100;

  Speaker speaker(mixer);
  speaker.play(0);
  ann.send(loud);
  speaker.play(0);
  EXPECT_EQ(speaker.step[0], 0) << "it waits until it has a little in store";
  for (int i = 0; i < 6; ++i) {
    ann.send(loud);
    bob.send({stereo, 2});
  }
  speaker.play(0);
  EXPECT_EQ(speaker.step[0], 20100);
  EXPECT_EQ(speaker.step[1], 32767);
  second.end();
  speaker.play(2 * soundStep);
  EXPECT_EQ(speaker.step[1], 20000);
  EXPECT_EQ(mixer.sourceCount(), 1u);
}

// Whatever the clocks and the load of the computers, nothing is missing and the delay stays small.
TEST(SoundMixer, HoldsItsDelay) {
  struct Case {
    const char* name;
    int sent;        // samples in 10 ms, by the loudspeaker's clock
    int burst;       // so many times 10 ms come at once
    int standstill;  // ms in which nothing comes; then all of it
    int longest;     // delay at the end, in ms
  };
  for (const auto& [name, sent, burst, standstill, longest] :
       {Case{"even", 480, 1, 0, 90}, Case{"a fast sender", 481, 1, 0, 90},
        Case{"a slow sender", 479, 1, 0, 90}, Case{"uneven", 480, 5, 0, 140},
        Case{"a pause", 480, 1, 2000, 90}}) {
    SCOPED_TRACE(name);
    SoundMixer mixer;
    Feed<AudioFrame> sound;
    const Tap playing = mixer.play(sound);
    Speaker speaker(mixer);
    int sentSamples = 0, delay = 0;
    for (int now = 0; now < 30'000; now += 10) {
      const bool isPause = now >= 10'000 && now < 10'000 + standstill;
      if (now % (10 * burst) == 0 && !isPause) {
        // Each sample tells its time.
        const std::vector<int16_t> samples(now / 10 * sent - sentSamples, now / 10 + 1);
        sound.send(samples);
        sentSamples += samples.size();
      }
      if (now % 20 == 0) speaker.play(2 * soundStep);
      delay = now + (speaker.left - soundStep) / (soundStep / 10) - 10 * (speaker.step[0] - 1);
      if (now == 2000 || now == 13'000) speaker.missing = 0;  // it has begun
    }
    EXPECT_EQ(speaker.missing, 0);
    EXPECT_LE(delay, longest);
  }
}

TEST(AudioProcessor, RemovesNoiseAndEcho) {
  ASSERT_EQ(createMediaClient()->unavailableReason(), QString());
  ffi::AudioProcessor quiet(
      {.echoCancellation = false, .autoGainControl = false, .highPassFilter = false});
  ffi::AudioProcessor deaf(
      {.noiseSuppression = false, .autoGainControl = false, .highPassFilter = false});
  double noiseLeft = 0, echoLeft = 0;
  for (int i = 0; i < 400; ++i) {
    Step hiss = noise(800), played = noise(2000), echo;
    quiet.clean(hiss);
    noiseLeft = strength(hiss);
    std::ranges::transform(played, echo.begin(), [](int16_t sample) { return sample * 3 / 10; });
    deaf.hear(played);
    deaf.clean(echo);
    echoLeft = strength(echo);
  }
  EXPECT_LT(noiseLeft, 300);
  EXPECT_LT(echoLeft, 200);
}

TEST(VideoFrame, TurnsIntoAnImageOfTheSameColours) {
  struct Case {
    int y, u, v;
    QColor colour;
  };
  for (const auto& [y, u, v, colour] :
       {Case{16, 128, 128, Qt::black}, Case{235, 128, 128, Qt::white}, Case{81, 90, 240, Qt::red},
        Case{41, 240, 110, Qt::blue}}) {
    const auto frame = VideoFrame::makeI420({5, 3}, [&](auto planes) {
      std::fill_n(planes[0].data, planes[0].stride * 3, y);
      std::fill_n(planes[1].data, planes[1].stride * 2, u);
      std::fill_n(planes[2].data, planes[2].stride * 2, v);
    });
    const QColor seen = frame.toImage().pixelColor(4, 2);
    EXPECT_NEAR(seen.red(), colour.red(), 3);
    EXPECT_NEAR(seen.green(), colour.green(), 3);
    EXPECT_NEAR(seen.blue(), colour.blue(), 3);
  }
}

// A red picture in every layout that cameras give must stay red.
TEST(Camera, UnderstandsTheUsualLayouts) {
  constexpr uchar y = 81, u = 90, v = 240;
  struct Case {
    QVideoFrameFormat::PixelFormat format;
    std::vector<std::vector<uchar>> planes;  // the repeated bytes of each plane
  };
  for (const auto& [format, planes] :
       {Case{QVideoFrameFormat::Format_YUYV, {{y, u, y, v}}},
        Case{QVideoFrameFormat::Format_UYVY, {{u, y, v, y}}},
        Case{QVideoFrameFormat::Format_NV12, {{y}, {u, v}}},
        Case{QVideoFrameFormat::Format_NV21, {{y}, {v, u}}},
        Case{QVideoFrameFormat::Format_YUV420P, {{y}, {u}, {v}}},
        Case{QVideoFrameFormat::Format_BGRX8888, {{0, 0, 255, 255}}}}) {
    QVideoFrame source(QVideoFrameFormat(QSize(64, 48), format));
    ASSERT_TRUE(source.map(QVideoFrame::WriteOnly));
    for (int plane = 0; plane < source.planeCount(); ++plane)
      for (int i = 0; i < source.mappedBytes(plane); ++i)
        source.bits(plane)[i] = planes[plane][i % planes[plane].size()];
    source.unmap();
    const VideoFrame frame = fromCamera(source);
    ASSERT_EQ(frame.size(), QSize(64, 48));
    source = {};  // the frame must not need it any more
    for (const QPoint at : {QPoint(0, 0), QPoint(63, 47)}) {
      const QColor colour = frame.toImage().pixelColor(at);
      EXPECT_TRUE(colour.red() > 245 && colour.green() < 10 && colour.blue() < 10)
          << format << colour.name().toStdString();
    }
  }
}

TEST(Feed, ListenersMayEndThemselvesAndOthers) {
  Feed<int> feed;
  int first = 0, second = 0;
  Tap one, two;
  one = feed.listen([&](int) {
    ++first;
    two.end();
    one.end();
  });
  two = feed.listen([&](int) { ++second; });
  feed.send(1);
  feed.send(2);
  EXPECT_EQ(first, 1);
  EXPECT_EQ(second, 0);
  EXPECT_FALSE(feed.hasListeners());
}

TEST(Devices, FindTheHardwareBehindAName) {
  EXPECT_EQ(hardwareOf(u"alsa_input.usb-Maker_Set-00.mono-fallback"_s), u"usb-Maker_Set-00"_s);
  EXPECT_EQ(hardwareOf(u"alsa_output.usb-Maker_Set-00.analog-stereo"_s), u"usb-Maker_Set-00"_s);
  EXPECT_EQ(hardwareOf(u"bluez_output.00_1F.1"_s), u"00_1F"_s);
  EXPECT_EQ(hardwareOf(u"bluez_input.00:1F"_s), u"00_1F"_s);
  EXPECT_EQ(hardwareOf(u"default"_s), QString());
}

}  // namespace
