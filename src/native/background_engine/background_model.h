// The way without a neural network: learns the picture for a moment, then takes for a person what
// differs from it.
#pragma once

#include <cstdint>
#include <vector>

namespace native {

class BackgroundModel {
 public:
  void reset(int width, int height);
  void learnAgain() { learned_ = 0; }

  // False while still learning; then fills the mask (255 person) for a BGRA frame.
  bool segment(const std::uint8_t* frame, std::uint8_t* mask);

 private:
  void learn(const std::uint8_t* frame);
  void compare(const std::uint8_t* frame, std::uint8_t* mask);

  int width_ = 0;
  int height_ = 0;
  int learned_ = 0;
  std::vector<std::uint8_t> model_;
  std::vector<std::uint8_t> differing_;
};

}  // namespace native
