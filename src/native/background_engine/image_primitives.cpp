/*
 * Resizes and filters byte images whose rows lie back to back. resize turns output positions into
 * source pixels with samplePosition or positionInside, stretches two source rows to the output's
 * width and lets a row kernel blend them; filter3 runs a three-sample kernel across and then down.
 * downscaledBlur joins both: it shrinks the image, blurs the small copy and enlarges it again, so
 * a small filter reaches far at little cost. The filters work in place and need a scratch buffer
 * as large as the image.
 */
#include "native/background_engine/image_primitives.h"

#include "native/pixels/row_kernels.h"

#include <algorithm>
#include <cstring>

namespace native {
namespace {

// A source row stretched to the output's width, still with 8 more bits than a byte.
template <int Channels>
void stretchRow(const std::uint8_t* row, const std::vector<SamplePosition>& columns,
                std::uint16_t* out) {
  for (const SamplePosition& column : columns) {
    // The top 8 of the 16 fraction bits. Both weights add up to 256, so the largest sum is 255 *
    // 256 = 65280 and fits into 16 bits.
    const unsigned weight = (column.fraction >> 8) & 255;
    const std::uint8_t* left = row + static_cast<std::size_t>(column.first) * Channels;
    const std::uint8_t* right = row + static_cast<std::size_t>(column.second) * Channels;
    for (int c = 0; c < Channels; ++c)
      *out++ = static_cast<std::uint16_t>(left[c] * (256 - weight) + right[c] * weight);
  }
}

// As samplePosition, but what lies beyond the last source pixel is that pixel.
SamplePosition positionInside(int index, int sourceSize, int size) {
  // Enlarging 4 pixels to 16 makes a step of a quarter pixel: indexes 12 to 15 land on 3.0 to 3.75
  // and all take pixel 3 alone.
  const std::uint64_t step = (static_cast<std::uint64_t>(sourceSize) << 16) / size;
  if (static_cast<int>(step * index >> 16) >= sourceSize - 1)
    return {sourceSize - 1, sourceSize - 1, 0};
  return samplePosition(index, sourceSize, size);
}

template <int Channels, auto positionOf = samplePosition>
void resize(const std::uint8_t* source, int sourceWidth, int sourceHeight, std::uint8_t* out,
            int width, int height) {
  const std::size_t sourceStride = static_cast<std::size_t>(sourceWidth) * Channels;
  const std::size_t stride = static_cast<std::size_t>(width) * Channels;
  if (sourceWidth == width && sourceHeight == height) {
    std::memmove(out, source, stride * height);
    return;
  }
  std::vector<SamplePosition> columns(width);
  for (int x = 0; x < width; ++x) columns[x] = positionOf(x, sourceWidth, width);

  // Enlarging meets the same two source rows many times: each is stretched once.
  std::vector<std::uint16_t> stretched(stride * 2);
  std::uint16_t* top = stretched.data();
  std::uint16_t* bottom = top + stride;
  int topRow = -1, bottomRow = -1;
  const RowKernels& rows = rowKernels();
  for (int y = 0; y < height; ++y) {
    const SamplePosition position = positionOf(y, sourceHeight, height);
    // When the source position moves on by one row, the old bottom row is the new top and just the
    // other has to be stretched.
    if (position.first == bottomRow) {
      std::swap(top, bottom);
      std::swap(topRow, bottomRow);
    }
    if (position.first != topRow) {
      stretchRow<Channels>(source + position.first * sourceStride, columns, top);
      topRow = position.first;
    }
    if (position.second != bottomRow) {
      stretchRow<Channels>(source + position.second * sourceStride, columns, bottom);
      bottomRow = position.second;
    }
    rows.blend(top, bottom, (position.fraction >> 8) & 255, out + y * stride,
               static_cast<int>(stride));
  }
}

using ThreeRows = void (*)(const std::uint8_t*, const std::uint8_t*, const std::uint8_t*,
                           std::uint8_t*, int);

// Runs a three-sample filter along the rows into scratch, then down the columns back. What lies
// outside the image counts as the pixel at its edge.
template <int Channels>
void filter3(ThreeRows filter, std::uint8_t* image, std::uint8_t* scratch, int width, int height) {
  const int stride = width * Channels;
  for (int y = 0; y < height; ++y) {
    const std::uint8_t* row = image + static_cast<std::size_t>(y) * stride;
    std::uint8_t* out = scratch + static_cast<std::size_t>(y) * stride;
    const std::uint8_t* last = row + stride - Channels;
    const int step = width > 1 ? Channels : 0;
    // The first and last pixel get calls of their own, because their outer neighbour is missing;
    // the middle of the row goes in one call.
    filter(row, row, row + step, out, Channels);
    if (width > 2)
      filter(row, row + Channels, row + 2 * Channels, out + Channels, stride - 2 * Channels);
    filter(last - step, last, last, out + stride - Channels, Channels);
  }
  // Reads scratch alone, so rows already written to image can't affect the ones that follow.
  for (int y = 0; y < height; ++y) {
    const std::uint8_t* row = scratch + static_cast<std::size_t>(y) * stride;
    filter(y > 0 ? row - stride : row, row, y + 1 < height ? row + stride : row,
           image + static_cast<std::size_t>(y) * stride, stride);
  }
}

}  // namespace

SamplePosition samplePosition(int index, int sourceSize, int size) {
  const auto step =
      static_cast<std::uint32_t>((static_cast<std::uint64_t>(sourceSize) << 16) / size);
  // Source position with 16 fraction bits. Shrinking 100 pixels to 50 makes a step of 2.0, so
  // index 10 is at 20.0 and gives pixels 20 and 21 with fraction 0.
  const std::uint32_t position = step * static_cast<std::uint32_t>(index);
  int first = static_cast<int>(position >> 16);
  // Holds the pair inside the source, so callers can read both pixels without a check; a source of
  // one pixel gives 0 for both.
  if (first >= sourceSize - 1) first = std::max(0, sourceSize - 2);
  return {first, std::min(sourceSize - 1, first + 1), position & 0xffff};
}

void resizeBilinearRgba(const std::uint8_t* source, int sourceWidth, int sourceHeight,
                        std::uint8_t* out, int width, int height) {
  resize<4>(source, sourceWidth, sourceHeight, out, width, height);
}

void resizeBilinearGray(const std::uint8_t* source, int sourceWidth, int sourceHeight,
                        std::uint8_t* out, int width, int height) {
  resize<1>(source, sourceWidth, sourceHeight, out, width, height);
}

void boxBlur3Rgba(std::uint8_t* image, std::uint8_t* scratch, int width, int height) {
  // Images under 3 pixels in either direction stay unchanged, which downscaledBlur can reach with
  // its smallest size of 2.
  if (width >= 3 && height >= 3) filter3<4>(rowKernels().average3, image, scratch, width, height);
}

void boxBlur3Gray(std::uint8_t* image, std::uint8_t* scratch, int width, int height) {
  if (width >= 3 && height >= 3) filter3<1>(rowKernels().average3, image, scratch, width, height);
}

void erode3Gray(std::uint8_t* image, std::uint8_t* scratch, int width, int height) {
  if (width >= 1 && height >= 1) filter3<1>(rowKernels().minimum3, image, scratch, width, height);
}

void downscaledBlur(const std::uint8_t* image, std::uint8_t* out, int width, int height, int factor,
                    int passes, std::vector<std::uint8_t>& small,
                    std::vector<std::uint8_t>& scratch) {
  factor = std::max(factor, 2);
  const int smallWidth = std::max(2, width / factor);
  const int smallHeight = std::max(2, height / factor);
  const std::size_t bytes = static_cast<std::size_t>(smallWidth) * smallHeight * 4;
  if (small.size() < bytes) small.resize(bytes);
  if (scratch.size() < bytes) scratch.resize(bytes);

  resizeBilinearRgba(image, width, height, small.data(), smallWidth, smallHeight);
  for (int pass = 0; pass < passes; ++pass)
    boxBlur3Rgba(small.data(), scratch.data(), smallWidth, smallHeight);
  // positionInside makes the right and bottom edges repeat the last small pixel.
  resize<4, positionInside>(small.data(), smallWidth, smallHeight, out, width, height);
}

}  // namespace native
