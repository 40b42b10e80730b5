/*
 * Enlarges a mask by guided filtering. fit describes the small mask around each pixel as a
 * straight line over brightness, leaving its slope and offset in slope_ and offset_; run then
 * stretches these two planes to the frame's size and hands them, row by row, to the guide kernel
 * with the frame's own luma. The planes are members so that their memory is reused, and several
 * change meaning within one call, so an object can serve one run at a time.
 */
#include "native/background_engine/guided_upsample.h"

#include "native/background_engine/image_primitives.h"
#include "native/pixels/row_kernels.h"

#include <algorithm>
#include <utility>

namespace native {
namespace {

constexpr int windowRadius = 4;
// Added to the variance, it decides how much contrast counts as an edge and keeps flat areas from
// dividing by 0. With covariance and variance both 0.05 the slope is 0.05 / 0.052 = 0.96; with
// both 0.0001 it is about 0.05.
constexpr float smoothness = 0.002f;

void stretchRow(const float* row, const std::vector<SamplePosition>& columns, float* out) {
  for (const SamplePosition& column : columns) {
    const float weight = static_cast<float>(column.fraction) / 65536.0f;
    *out++ = row[column.first] + (row[column.second] - row[column.first]) * weight;
  }
}

}  // namespace

void boxMean(const std::vector<float>& plane, int width, int height, int radius,
             std::vector<float>& out, std::vector<float>& sums) {
  out.resize(plane.size());
  sums.resize(plane.size());
  for (int y = 0; y < height; ++y) {
    const float* row = plane.data() + static_cast<std::size_t>(y) * width;
    float* to = sums.data() + static_cast<std::size_t>(y) * width;
    float sum = 0;
    // Running sums make the cost independent of the radius. With radius 4 the sum starts with
    // columns 0 to 3; x = 0 adds column 4 and divides by 5, while x = 5 adds column 9, drops
    // column 0 and divides by 9.
    for (int x = 0; x < std::min(radius, width); ++x) sum += row[x];
    for (int x = 0; x < width; ++x) {
      if (x + radius < width) sum += row[x + radius];
      if (x - radius > 0) sum -= row[x - radius - 1];
      to[x] =
          sum / static_cast<float>(std::min(width - 1, x + radius) - std::max(0, x - radius) + 1);
    }
  }
  std::vector<float> column(width, 0.0f);
  // The same window moves down the plane, with whole rows entering and leaving column. It works on
  // the row means in sums, so dividing by the number of rows completes the mean of the square.
  const auto add = [&](int y, float sign) {
    const float* row = sums.data() + static_cast<std::size_t>(y) * width;
    for (int x = 0; x < width; ++x) column[x] += sign * row[x];
  };
  for (int y = 0; y < std::min(radius, height); ++y) add(y, 1.0f);
  for (int y = 0; y < height; ++y) {
    if (y + radius < height) add(y + radius, 1.0f);
    if (y - radius > 0) add(y - radius - 1, -1.0f);
    const int rows = std::min(height - 1, y + radius) - std::max(0, y - radius) + 1;
    const float share = 1.0f / static_cast<float>(rows);
    float* to = out.data() + static_cast<std::size_t>(y) * width;
    for (int x = 0; x < width; ++x) to[x] = column[x] * share;
  }
}

// Finds, around every pixel, the line mask = slope * luma + offset that fits best.
void GuidedUpsample::fit(const std::uint8_t* luma, const std::uint8_t* mask, int width,
                         int height) {
  const std::size_t count = static_cast<std::size_t>(width) * height;
  for (Plane* plane : {&guide_, &mask_, &guideMask_, &guideGuide_}) plane->resize(count);
  for (std::size_t i = 0; i < count; ++i) {
    guide_[i] = static_cast<float>(luma[i]) / 255.0f;
    mask_[i] = static_cast<float>(mask[i]) / 255.0f;
    guideMask_[i] = guide_[i] * mask_[i];
    guideGuide_[i] = guide_[i] * guide_[i];
  }
  const auto mean = [&](const Plane& plane, Plane& out) {
    boxMean(plane, width, height, windowRadius, out, sums_);
  };
  mean(guide_, meanGuide_);
  mean(mask_, meanMask_);
  mean(guideMask_, slope_);
  mean(guideGuide_, offset_);
  for (std::size_t i = 0; i < count; ++i) {
    const float covariance = slope_[i] - meanGuide_[i] * meanMask_[i];
    const float variance = offset_[i] - meanGuide_[i] * meanGuide_[i];
    // guide_ and mask_ are no longer needed as input and take the slope and offset. The order
    // matters: the offset uses the slope just stored.
    guide_[i] = covariance / (variance + smoothness);
    mask_[i] = meanMask_[i] - guide_[i] * meanGuide_[i];
  }
  // Neighbouring windows overlap, so their lines are averaged to give each pixel one smooth line.
  mean(guide_, slope_);
  mean(mask_, offset_);
}

void GuidedUpsample::run(const std::uint8_t* luma, const std::uint8_t* mask, int smallWidth,
                         int smallHeight, const std::uint8_t* frameLuma, std::uint8_t* out,
                         int width, int height) {
  fit(luma, mask, smallWidth, smallHeight);

  std::vector<SamplePosition> columns(width);
  for (int x = 0; x < width; ++x) columns[x] = samplePosition(x, smallWidth, width);
  rows_.resize(static_cast<std::size_t>(width) * 4);
  struct Stretched {
    float* slope;
    float* offset;
    int row = -1;
  };
  Stretched top{rows_.data(), rows_.data() + width};
  Stretched bottom{rows_.data() + 2 * width, rows_.data() + 3 * width};
  const auto stretch = [&](Stretched& to, int row) {
    if (to.row == row) return;
    const std::size_t start = static_cast<std::size_t>(row) * smallWidth;
    stretchRow(slope_.data() + start, columns, to.slope);
    stretchRow(offset_.data() + start, columns, to.offset);
    to.row = row;
  };
  for (int y = 0; y < height; ++y) {
    const SamplePosition position = samplePosition(y, smallHeight, height);
    // Moving down, the old bottom row often becomes the new top. Going from rows 0 and 1 to rows 1
    // and 2, the swap leaves just row 2 to stretch.
    if (position.first == bottom.row) std::swap(top, bottom);
    stretch(top, position.first);
    stretch(bottom, position.second);
    const std::size_t start = static_cast<std::size_t>(y) * width;
    rowKernels().guide(top.slope, bottom.slope, top.offset, bottom.offset,
                       static_cast<float>(position.fraction) / 65536.0f, frameLuma + start,
                       out + start, width);
  }
}

}  // namespace native
