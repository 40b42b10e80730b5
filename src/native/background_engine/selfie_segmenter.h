// Finds the person in camera frames: runs the model, steadies its answer over time and brings it to
// the frame's size along the frame's own edges.
#pragma once

#include "native/background_engine/guided_upsample.h"
#include "native/background_engine/segmentation_model.h"

#include <cstdint>

namespace native {

class SelfieSegmenter {
 public:
  // Models that want their input from -1 to 1 in place of 0 to 1 say so by signedInput.
  static std::unique_ptr<SelfieSegmenter> create(const std::string& path, std::string& errorText,
                                                 int threads, bool signedInput);
  SelfieSegmenter(std::unique_ptr<SegmentationModel> model, bool signedInput);

  int inputWidth() const { return inputWidth_; }
  int inputHeight() const { return inputHeight_; }

  // Fills the mask (width * height bytes, 255 person) for a BGRA frame. False when the model
  // failed.
  bool run(const std::uint8_t* frame, int width, int height, std::uint8_t* mask);

 private:
  using Bytes = std::vector<std::uint8_t>;

  bool isSameScene();
  void fillInput();
  void decideOutputMeaning();
  float personProbability(std::size_t pixel) const;
  void updateModelMask();
  void refineMask(const std::uint8_t* frame, int width, int height, std::uint8_t* mask);

  std::unique_ptr<SegmentationModel> model_;
  const int inputWidth_;
  const int inputHeight_;
  const SegmentationModel::Output output_;
  const bool signedInput_;

  bool outputMeaningKnown_ = false;
  bool outputIsLogits_ = false;

  Bytes resized_;
  std::vector<float> input_;
  std::vector<float> scores_;
  Bytes modelMask_;
  Bytes modelScratch_;
  Bytes luma_;
  Bytes inferredLuma_;
  int reuseCount_ = 0;
  bool hasPrevious_ = false;

  Bytes frameLuma_;
  Bytes frameScratch_;
  GuidedUpsample upsample_;
};

// The steps of the mask's way that are plain arithmetic.
float brightnessGain(float meanLuma);
std::uint8_t maskValue(float probability);
std::uint8_t steadied(int previous, int value);
std::uint8_t withContrast(std::uint8_t value);

}  // namespace native
