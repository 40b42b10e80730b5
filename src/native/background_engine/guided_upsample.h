// Enlarges a small mask to the size of a frame so that its edges follow those of the frame.
#pragma once

#include <cstdint>
#include <vector>

namespace native {

class GuidedUpsample {
 public:
  // luma and mask are small and of the same size; frameLuma and out have the frame's size.
  void run(const std::uint8_t* luma, const std::uint8_t* mask, int smallWidth, int smallHeight,
           const std::uint8_t* frameLuma, std::uint8_t* out, int width, int height);

 private:
  using Plane = std::vector<float>;
  void fit(const std::uint8_t* luma, const std::uint8_t* mask, int width, int height);

  Plane guide_, mask_, guideMask_, guideGuide_, meanGuide_, meanMask_, slope_, offset_, sums_;
  Plane rows_;
};

// The mean over the square of this radius around each pixel, as far as it lies inside the plane.
void boxMean(const std::vector<float>& plane, int width, int height, int radius,
             std::vector<float>& out, std::vector<float>& sums);

}  // namespace native
