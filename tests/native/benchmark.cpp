// What the engines cost in processor time: a blurred camera of 1280 x 720 at 30 frames a second,
// and the recording of four people at 720p beside the encoder that it feeds.
#include "native/background_engine/compositing.h"
#include "native/background_engine/effect_pipeline.h"
#include "native/background_engine/segmentation.h"
#include "native/local_recording/local_recorder.h"
#include "native/pixels/bgra.h"
#include "native/pixels/row_kernels.h"

#include <sys/resource.h>
#include <cstdio>
#include <filesystem>

using namespace native;

namespace {

// Adds the time spent in the program and in the kernel: 1 s and 500000 µs count as 1.5. For
// RUSAGE_CHILDREN the system counts only children that have ended and been waited for.
double processorSeconds(int who) {
  rusage usage{};
  getrusage(who, &usage);
  const auto seconds = [](const timeval& time) {
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_usec) / 1e6;
  };
  return seconds(usage.ru_utime) + seconds(usage.ru_stime);
}

// The photo as a camera sees it, moving a little and never quite the same.
std::vector<VideoFrame> cameraFrames(int width, int height) {
  const Picture photo = loadBackgroundImage(TEST_DATA "/astronaut.jpg");
  // The photo is 64 pixels wider than a frame. The last of the 16 frames starts 15 * 4 = 60 pixels
  // in, so each row still ends inside it.
  std::vector<std::uint8_t> wide(static_cast<std::size_t>(width + 64) * height * 4);
  coverFit(photo, wide.data(), width + 64, height);
  std::vector<VideoFrame> frames;
  for (int i = 0; i < 16; ++i) {
    std::vector<std::uint8_t> frame;
    for (int y = 0; y < height; ++y) {
      // Frame i starts i * 4 pixels further right: frame 3 skips 12 pixels, which are 48 bytes.
      const auto row = wide.begin() + (static_cast<std::ptrdiff_t>(y) * (width + 64) + i * 4) * 4;
      frame.insert(frame.end(), row, row + width * 4);
    }
    frames.push_back(bgraToI420(frame.data(), width, height));
  }
  return frames;
}

// Measures the time that passes, not processor time, since this is how long somebody waits.
void measureFirstEffect() {
  const auto begin = std::chrono::steady_clock::now();
  std::string error;
  const bool available = isSegmentationModelAvailable(error);
  const std::chrono::duration<double, std::milli> took = std::chrono::steady_clock::now() - begin;
  std::printf("the first effect loads its model in %.0f ms%s\n", took.count(),
              available ? "" : " (none found)");
}

void measureBlur() {
  constexpr int width = 1280, height = 720, count = 300;
  const std::vector<VideoFrame> frames = cameraFrames(width, height);
  // The wide loops come last and stay allowed, so the recording afterwards is measured with them.
  for (const bool wide : {false, true}) {
    allowWideRows(wide);
    EffectPipeline pipeline(findSegmentationModel(), [](const std::string&) {});
    pipeline.setSettings({.kind = EffectKind::Blur});
    std::vector<std::uint8_t> bgra(static_cast<std::size_t>(width) * height * 4);
    // One camera frame's full way: to BGRA, through the effect, and back. The conversion has to be
    // repeated each time because the effect overwrites the buffer.
    const auto work = [&](int i) {
      i420ToBgra(frames[i % frames.size()], bgra.data());
      pipeline.apply(bgra.data(), width, height);
      bgraToI420(bgra.data(), width, height);
    };
    // Ten frames run uncounted, so that the first use of model and buffers does not weigh on the
    // average.
    for (int i = 0; i < 10; ++i) work(i);
    const double before = processorSeconds(RUSAGE_SELF);
    for (int i = 0; i < count; ++i) work(i);
    // If a frame takes 0.006 s, the line reads 6.0 ms and 0.006 * 30 * 100 = 18% of a core.
    const double each = (processorSeconds(RUSAGE_SELF) - before) / count;
    std::printf(
        "blur 1280x720, %s loops: %.1f ms a frame, %.0f%% of a core at 30 frames a second\n",
        wide ? "wide" : "plain", each * 1000, each * 30 * 100);
  }
}

void measureRecording() {
  constexpr int seconds = 10;
  const std::vector<VideoFrame> frames = cameraFrames(1280, 720);
  const std::string path = std::filesystem::temp_directory_path() / "native_benchmark.mp4";
  // Taken after the frames are made, so that their preparation is not charged to the recording.
  const double ownBefore = processorSeconds(RUSAGE_SELF);
  const double encoderBefore = processorSeconds(RUSAGE_CHILDREN);
  LocalRecorder recorder([](const std::string&) {}, std::make_shared<RecordingClock>());
  Scene scene;
  // Lays out two by two: tile 3 stands at (640, 360). Each is 8 pixels smaller than its quarter in
  // both directions, which leaves gaps.
  for (int i = 0; i < 4; ++i)
    scene.tiles.push_back({.source = std::to_string(i),
                           .x = i % 2 * 640,
                           .y = i / 2 * 360,
                           .w = 632,
                           .h = 352,
                           .speaking = i == 0});
  recorder.compositor().setScene(scene);
  std::string error;
  if (!recorder.start({.ffmpegPath = findFfmpeg(), .outputPath = path}, error)) {
    std::printf("no recording: %s\n", error.c_str());
    return;
  }
  // 480 pairs of left and right, which is 10 ms at 48000 a second, as long as one tick.
  const std::vector<std::int16_t> sound(960, 500);
  auto next = std::chrono::steady_clock::now();
  for (int tick = 0; tick < seconds * 100; ++tick) {
    // Sound is pushed at each tick, a picture at every third, so about 33 a second. The added i
    // gives each person another frame: at tick 6 person 1 gets frame 3.
    for (int i = 0; i < 4; ++i) {
      recorder.sources().audioQueue(std::to_string(i))->push(sound.data(), 48000, 2, 480);
      if (tick % 3 == 0)
        recorder.sources().videoSlot(std::to_string(i))->store(frames[(tick / 3 + i) % 16]);
    }
    // Counts on from the planned time and not from now, so a late tick is caught up and the delays
    // do not add up.
    next += std::chrono::milliseconds(10);
    std::this_thread::sleep_until(next);
  }
  // Must come before the children's time is read, which leaves out an encoder that still runs.
  const LocalRecorder::Result result = recorder.finish();
  std::printf(
      "recording four people at 720p for %.1f s: %.2f s of processor time, encoder %.2f s\n",
      static_cast<double>(result.durationMs) / 1000, processorSeconds(RUSAGE_SELF) - ownBefore,
      processorSeconds(RUSAGE_CHILDREN) - encoderBefore);
  std::filesystem::remove(path);
}

}  // namespace

int main() {
  // Goes first, before another measurement has used the model; otherwise this would not be the
  // first load.
  measureFirstEffect();
  measureBlur();
  measureRecording();
}
