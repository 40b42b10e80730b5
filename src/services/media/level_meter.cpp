#include "services/media/level_meter.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace services {
namespace {

constexpr double lowestCentre = 100;  // Hz; each further band is an octave higher
constexpr double bandwidth = std::numbers::sqrt2;
constexpr int samplesPerReading = media::soundRate / 20;
constexpr double quietest = -60, loudest = -10;  // dB
constexpr double fall = 0.8;                     // of a bar, a reading

}  // namespace

LevelMeter::LevelMeter() {
  double centre = lowestCentre;
  for (Band& band : bands_) {
    const double turn = 2 * std::numbers::pi * centre / media::soundRate;
    const double width = std::sin(turn) / (2 * bandwidth);
    band = {width / (1 + width), -2 * std::cos(turn) / (1 + width), (1 - width) / (1 + width)};
    centre *= 2;
  }
}

void LevelMeter::Band::hear(double sample) {
  const double out = gain * (sample - x2) - a1 * y1 - a2 * y2;
  x2 = std::exchange(x1, sample);
  y2 = std::exchange(y1, out);
  energy += out * out;
}

LevelMeter::Levels LevelMeter::hear(media::AudioFrame frame) {
  for (const int16_t sample : frame)
    for (Band& band : bands_) band.hear(sample / 32768.0);
  heard_ += static_cast<int>(frame.size());
  if (heard_ < samplesPerReading) return {};
  Levels levels;
  for (Band& band : bands_) {
    const double loudness = 10 * std::log10(std::exchange(band.energy, 0) / heard_ + 1e-12);
    const double now = std::clamp((loudness - quietest) / (loudest - quietest), 0.0, 1.0);
    band.level = std::max(now, band.level * fall);
    levels.push_back(band.level);
  }
  heard_ = 0;
  return levels;
}

}  // namespace services
