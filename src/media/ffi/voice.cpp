#include "media/ffi/voice.h"

namespace media::ffi {
namespace {

using namespace std::chrono_literals;

// Nobody stops speaking between two words.
constexpr auto pause = 1s;
constexpr double quietest = 330;  // as the root of the mean square: -40 dB

bool isLoud(const AudioFrame& frame) {
  double energy = 0;
  for (const int16_t sample : frame) energy += double(sample) * sample;
  return energy > quietest * quietest * static_cast<double>(frame.size());
}

}  // namespace

Voice::Voice(Feed<AudioFrame>& sound)
    : last_(std::make_shared<std::atomic<Clock::time_point>>(Clock::now())),
      tap_(sound.listen([last = last_](const AudioFrame& frame) {
        if (isLoud(frame)) *last = Clock::now();
      })) {}

bool Voice::isQuiet() const { return Clock::now() - last_->load() > pause; }

}  // namespace media::ffi
