// A loaded neural network with one picture in and one map out. Buffers hold 32-bit floats.
#pragma once

#include <memory>
#include <string>
#include <vector>

namespace native {

class SegmentationModel {
 public:
  struct Output {
    int width = 0;
    int height = 0;
    int channels = 0;
    bool channelsFirst = false;
  };

  virtual ~SegmentationModel() = default;
  virtual int inputWidth() const = 0;
  virtual int inputHeight() const = 0;
  virtual Output output() const = 0;
  // The input has 3 channels, the output is filled whole. False when the model refused.
  virtual bool run(const std::vector<float>& input, std::vector<float>& output) = 0;
};

// Null with a reason when the file is no usable model. The library that runs models is loaded with
// the first one: most meetings do without it.
std::unique_ptr<SegmentationModel> loadSegmentationModel(const std::string& path, int threads,
                                                         std::string& errorText);

// That library exports one function without arguments, which gives this one.
using LoadModel = std::unique_ptr<SegmentationModel>(const std::string& path, int threads,
                                                     std::string& errorText);
inline constexpr const char* loadModelName = "palvoraLoadSegmentationModel";

// How an output of dimensions [1, d1, d2, d3] is to be read.
inline SegmentationModel::Output outputLayout(int d1, int d2, int d3, int inputWidth,
                                              int inputHeight) {
  constexpr int mostChannels = 8;
  if (d2 == inputHeight && d3 == inputWidth && d1 <= mostChannels)
    return {.width = d3, .height = d2, .channels = d1, .channelsFirst = true};
  return {.width = d2, .height = d1, .channels = d3, .channelsFirst = false};
}

}  // namespace native
