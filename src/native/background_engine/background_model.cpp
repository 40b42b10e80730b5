/*
 * Separates a person from a still background by comparing frames with a learned picture. segment
 * hands the first 45 frames to learn and gives no mask for them; from then on compare writes one.
 * reset must come first, as it sets the size that the loops rely on, and learnAgain starts the 45
 * frames anew.
 */
#include "native/background_engine/background_model.h"

#include <algorithm>
#include <cstdlib>

namespace native {
namespace {

constexpr int framesToLearn = 45;
constexpr int personDifference = 30;

}  // namespace

void BackgroundModel::reset(int width, int height) {
  width_ = width;
  height_ = height;
  learned_ = 0;
  model_.assign(static_cast<std::size_t>(width) * height * 4, 0);
  differing_.assign(static_cast<std::size_t>(width) * height, 0);
}

bool BackgroundModel::segment(const std::uint8_t* frame, std::uint8_t* mask) {
  if (learned_ < framesToLearn) {
    learn(frame);
    ++learned_;
    return false;
  }
  compare(frame, mask);
  return true;
}

void BackgroundModel::learn(const std::uint8_t* frame) {
  if (learned_ == 0) {
    std::copy_n(frame, model_.size(), model_.begin());
    return;
  }
  // A running average in whole numbers, nine parts old to one part new: a model value of 200 and a
  // frame value of 100 give 180 + 10 = 190.
  for (std::size_t i = 0; i < model_.size(); ++i)
    model_[i] = static_cast<std::uint8_t>(model_[i] * 9 / 10 + frame[i] / 10);
}

void BackgroundModel::compare(const std::uint8_t* frame, std::uint8_t* mask) {
  for (std::size_t i = 0; i < differing_.size(); ++i) {
    const std::uint8_t* a = frame + i * 4;
    const std::uint8_t* b = model_.data() + i * 4;
    const int difference = std::abs(a[0] - b[0]) + std::abs(a[1] - b[1]) + std::abs(a[2] - b[2]);
    differing_[i] = difference > personDifference ? 255 : 0;
  }
  std::fill_n(mask, differing_.size(), std::uint8_t{0});
  // A pixel is marked when it or one of its eight neighbours differs. The outermost pixels lack
  // neighbours and keep the 0 from the fill.
  for (int y = 1; y + 1 < height_; ++y) {
    for (int x = 1; x + 1 < width_; ++x) {
      const std::uint8_t* at = differing_.data() + static_cast<std::size_t>(y) * width_ + x;
      const auto row = [](const std::uint8_t* p) { return p[-1] | p[0] | p[1]; };
      mask[static_cast<std::size_t>(y) * width_ + x] =
          static_cast<std::uint8_t>(row(at - width_) | row(at) | row(at + width_));
    }
  }
}

}  // namespace native
