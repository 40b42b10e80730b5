// How loud a sound is in seven bands, from low to high, for a level meter on the screen.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "media/frames.h"

namespace services {

class LevelMeter {
 public:
  static constexpr int bandCount = 7;
  using Levels = std::vector<double>;  // one a band, from 0 to 1

  LevelMeter();

  // Gives levels about twenty times a second of sound, else nothing.
  Levels hear(media::AudioFrame frame);

 private:
  // Lets one octave pass.
  struct Band {
    double gain, a1, a2;
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double energy = 0;
    double level = 0;
    void hear(double sample);
  };

  std::array<Band, bandCount> bands_;
  int heard_ = 0;
};

}  // namespace services
