#include "media/ffi/voice.h"

namespace media::ffi {
namespace {

using namespace std::chrono_literals;

// Nobody stops speaking between two words.
constexpr auto pause = 1s;
// As the server judges it: a key that is pressed or a door is no speech.
constexpr double quietest = 583;  // as the root of the mean square: -35 dB
constexpr double partOfTime = 0.4;
constexpr double memory = 25;  // in steps of sound: a quarter of a second

bool isLoud(const AudioFrame& frame) {
  double energy = 0;
  for (const int16_t sample : frame) energy += double(sample) * sample;
  return energy > quietest * quietest * static_cast<double>(frame.size());
}

}  // namespace

Voice::Voice(Track& track)
    : last_(std::make_shared<std::atomic<Clock::time_point>>()),
      tap_(track.sound().listen([last = last_, loud = 0.0](const AudioFrame& frame) mutable {
        loud += (isLoud(frame) - loud) / memory;
        if (loud > partOfTime) *last = Clock::now();
      })) {}

bool Voice::speaks() const { return Clock::now() - last_->load() < pause; }

}  // namespace media::ffi
