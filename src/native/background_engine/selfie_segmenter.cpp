/*
 * Turns a camera frame into a person mask. The frame is shrunk to the model's input size and its
 * brightness compared with that of the last inferred frame; a near match skips the model and
 * reuses modelMask_. Otherwise the model runs, and its scores become bytes that are steadied
 * against the previous mask and blurred. Both paths end in refineMask, which scales the mask to
 * the frame and sharpens it. The object carries state from frame to frame, so frames must come in
 * order.
 */
#include "native/background_engine/selfie_segmenter.h"

#include "native/background_engine/image_primitives.h"
#include "native/pixels/row_kernels.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <cstdlib>
#include <numeric>

namespace native {
namespace {

constexpr int maxReuse = 30;
// Mean difference per pixel, in brightness steps of 0 to 255.
constexpr double sameSceneDifference = 2.0;

// Maps 0 to 1 onto 0 to 255 with flat ends; 0.5 gives 127.5 + 0.5 = 128. The added half rounds,
// since the cast cuts off.
std::uint8_t smoothStep(float position) {
  const float s = std::clamp(position, 0.0f, 1.0f);
  return static_cast<std::uint8_t>(255.0f * s * s * (3.0f - 2.0f * s) + 0.5f);
}

const std::array<std::uint8_t, 256>& maskContrastTable() {
  static const auto table = [] {
    std::array<std::uint8_t, 256> entries{};
    // Values up to 110 become 0 and from 200 on 255; 155 lies halfway and becomes 128.
    for (int i = 0; i < 256; ++i) entries[i] = smoothStep(static_cast<float>(i - 110) / 90.0f);
    return entries;
  }();
  return table;
}

}  // namespace

float brightnessGain(float meanLuma) {
  // A mean of 55 gives gain 2. From 44 downwards the cap of 2.5 holds, and the floor of 20 keeps a
  // black frame from dividing by zero.
  return meanLuma < 110.0f ? std::min(2.5f, 110.0f / std::max(20.0f, meanLuma)) : 1.0f;
}

// Probabilities up to 0.15 become 0 and those from 0.45 on 255, so 0.3 already counts as about
// half.
std::uint8_t maskValue(float probability) { return smoothStep((probability - 0.15f) / 0.3f); }

// Follows a person who appears at once, one who leaves a little slower, and ignores flicker.
std::uint8_t steadied(int previous, int value) {
  const int change = value - previous;
  if (change <= -18) {
    // The larger the drop, the more the new value weighs, from 38 to 90 percent. From 200 to 180
    // the share is 15 + 25 = 40, giving 192; from 200 to 100 it is 65 + 25 = 90, giving 110.
    const int share = std::min(-change * 3 / 4, 65) + 25;
    return static_cast<std::uint8_t>((value * share + (100 - share) * previous) / 100);
  }
  // A jump from 0 to 255 reaches 234 at once. Changes of less than 18 either way keep the previous
  // value.
  if (change >= 18) return static_cast<std::uint8_t>((92 * value + 8 * previous) / 100);
  return static_cast<std::uint8_t>(previous);
}

std::uint8_t withContrast(std::uint8_t value) { return maskContrastTable()[value]; }

std::unique_ptr<SelfieSegmenter> SelfieSegmenter::create(const std::string& path,
                                                         std::string& errorText, int threads,
                                                         bool signedInput) {
  std::unique_ptr<SegmentationModel> model = loadSegmentationModel(path, threads, errorText);
  if (!model) return nullptr;
  return std::make_unique<SelfieSegmenter>(std::move(model), signedInput);
}

// The sizes are read through model_, because the parameter is already moved from; this relies on
// model_ being declared first. The buffers sized here keep their size, which run() of the model
// depends on.
SelfieSegmenter::SelfieSegmenter(std::unique_ptr<SegmentationModel> model, bool signedInput)
    : model_(std::move(model)),
      inputWidth_(model_->inputWidth()),
      inputHeight_(model_->inputHeight()),
      output_(model_->output()),
      signedInput_(signedInput) {
  const std::size_t inputs = static_cast<std::size_t>(inputWidth_) * inputHeight_;
  const std::size_t outputs = static_cast<std::size_t>(output_.width) * output_.height;
  resized_.resize(inputs * 4);
  input_.resize(inputs * 3);
  luma_.resize(inputs);
  inferredLuma_.resize(inputs);
  scores_.resize(outputs * output_.channels);
  modelMask_.resize(outputs);
  modelScratch_.resize(outputs);
}

bool SelfieSegmenter::run(const std::uint8_t* frame, int width, int height, std::uint8_t* mask) {
  // Done for reused frames too: luma_ must describe the current frame, both for the comparison and
  // as the guide in refineMask.
  resizeBilinearRgba(frame, width, height, resized_.data(), inputWidth_, inputHeight_);
  rowKernels().luma(resized_.data(), luma_.data(), inputWidth_ * inputHeight_);
  if (isSameScene()) {
    ++reuseCount_;
    refineMask(frame, width, height, mask);
    return true;
  }
  reuseCount_ = 0;
  inferredLuma_ = luma_;
  fillInput();
  // On failure the mask is left unwritten.
  if (!model_->run(input_, scores_)) return false;
  updateModelMask();
  refineMask(frame, width, height, mask);
  return true;
}

bool SelfieSegmenter::isSameScene() {
  // Without a mask there is nothing to reuse; after 30 reuses in a row the model runs again even
  // on a still picture.
  if (!hasPrevious_ || reuseCount_ >= maxReuse) return false;
  std::int64_t difference = 0;
  // Compared with the last inferred frame, not the last one seen, so slow changes add up until
  // they pass the limit.
  for (std::size_t i = 0; i < luma_.size(); ++i)
    difference += std::abs(luma_[i] - inferredLuma_[i]);
  return static_cast<double>(difference) / static_cast<double>(luma_.size()) < sameSceneDifference;
}

void SelfieSegmenter::fillInput() {
  const auto sum = std::accumulate(luma_.begin(), luma_.end(), std::int64_t{0});
  const float gain = brightnessGain(static_cast<float>(sum) / static_cast<float>(luma_.size()));
  // One entry per byte value saves the arithmetic per channel. With gain 2, byte 200 is cut to
  // 1.0, and byte 0 is 0, or -1 for signed input.
  std::array<float, 256> levels;
  for (int i = 0; i < 256; ++i) {
    const float level = std::min(1.0f, static_cast<float>(i) * gain / 255.0f);
    levels[i] = signedInput_ ? 2.0f * level - 1.0f : level;
  }
  const std::uint8_t* pixel = resized_.data();
  for (std::size_t i = 0; i < input_.size(); i += 3, pixel += 4) {
    // The frame is BGRA and the model gets RGB, so the channels swap and alpha is dropped.
    input_[i] = levels[pixel[2]];
    input_[i + 1] = levels[pixel[1]];
    input_[i + 2] = levels[pixel[0]];
  }
}

// Channels that add up to 1 are probabilities; raw scores do not.
void SelfieSegmenter::decideOutputMeaning() {
  // Decided once, from the middle pixel of the first answer; a single channel is taken as a
  // probability as it stands.
  if (outputMeaningKnown_ || output_.channels < 2) return;
  const std::size_t pixels = modelMask_.size();
  const std::size_t middle = pixels / 2;
  double sum = 0;
  for (int c = 0; c < output_.channels; ++c)
    sum += output_.channelsFirst ? scores_[c * pixels + middle]
                                 : scores_[middle * output_.channels + c];
  outputIsLogits_ = sum < 0.98 || sum > 1.02;
  outputMeaningKnown_ = true;
}

float SelfieSegmenter::personProbability(std::size_t pixel) const {
  if (output_.channels == 1) return scores_[pixel];
  const std::size_t first = output_.channelsFirst ? pixel : pixel * output_.channels;
  const std::size_t second = first + (output_.channelsFirst ? modelMask_.size() : 1);
  // Softmax over two scores reduces to this: scores 0 and 2 give 1 / (1 + e^-2), about 0.88.
  if (outputIsLogits_) return 1.0f / (1.0f + std::exp(scores_[first] - scores_[second]));
  // The first channel is the background, so whatever it leaves counts as person.
  return 1.0f - scores_[first];
}

void SelfieSegmenter::updateModelMask() {
  // Must precede the loop, as personProbability reads its verdict.
  decideOutputMeaning();
  for (std::size_t i = 0; i < modelMask_.size(); ++i) {
    const std::uint8_t value = maskValue(personProbability(i));
    // The first mask has nothing to be steadied against and is taken whole.
    modelMask_[i] = hasPrevious_ ? steadied(modelMask_[i], value) : value;
  }
  hasPrevious_ = true;
  // Blurred in place, so the next frame is steadied against the blurred mask.
  boxBlur3Gray(modelMask_.data(), modelScratch_.data(), output_.width, output_.height);
}

void SelfieSegmenter::refineMask(const std::uint8_t* frame, int width, int height,
                                 std::uint8_t* mask) {
  const std::size_t pixels = static_cast<std::size_t>(width) * height;
  frameScratch_.resize(pixels);
  if (output_.width == inputWidth_ && output_.height == inputHeight_) {
    frameLuma_.resize(pixels);
    rowKernels().luma(frame, frameLuma_.data(), static_cast<int>(pixels));
    // Needs mask and luma_ of equal size, so that each mask pixel has its brightness beside it.
    // Other output shapes get a plain stretch and a blur.
    upsample_.run(luma_.data(), modelMask_.data(), output_.width, output_.height, frameLuma_.data(),
                  mask, width, height);
  } else {
    resizeBilinearGray(modelMask_.data(), output_.width, output_.height, mask, width, height);
    boxBlur3Gray(mask, frameScratch_.data(), width, height);
  }
  const auto& contrast = maskContrastTable();
  for (std::size_t i = 0; i < pixels; ++i) mask[i] = contrast[mask[i]];
  // Runs after the contrast step, pulling the sharpened edge inwards by the minimum of
  // neighbouring pixels.
  erode3Gray(mask, frameScratch_.data(), width, height);
}

}  // namespace native
