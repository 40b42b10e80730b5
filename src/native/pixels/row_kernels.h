// The inner loops of all pixel work, each over one row. rowKernels() gives the fastest set that
// this processor can run; every set gives the same bytes.
#pragma once

#include <cstdint>

namespace native {

struct RowKernels {
  using Byte = std::uint8_t;

  // (a + b + c + 1) / 3 and min(a, b, c), byte by byte.
  void (*average3)(const Byte* a, const Byte* b, const Byte* c, Byte* out, int count);
  void (*minimum3)(const Byte* a, const Byte* b, const Byte* c, Byte* out, int count);

  // (top * (256 - weight) + bottom * weight + 32768) >> 16, the second half of a bilinear resize.
  void (*blend)(const std::uint16_t* top, const std::uint16_t* bottom, unsigned weight, Byte* out,
                int count);

  // (B + 5G + 2R) / 8 of each pixel.
  void (*luma)(const Byte* bgra, Byte* out, int width);

  // Puts the person of the frame over the background: mask 255 keeps the frame.
  void (*composite)(Byte* frame, const Byte* background, const Byte* mask, int width);

  // Y of every pixel, and U and V of every pair of columns of two rows (BT.601, video range).
  void (*toLuma)(const Byte* bgra, Byte* y, int width);
  void (*toChroma)(const Byte* row, const Byte* next, Byte* u, Byte* v, int pairs);

  // One row of BGRA from planes that have a U and a V for every pixel.
  void (*toBgra)(const Byte* y, const Byte* u, const Byte* v, Byte* bgra, int width);

  // Every byte twice: a chroma row at the width of its picture (count is the wide one, even).
  void (*twice)(const Byte* in, Byte* out, int count);

  // A guided filter's last step: clamp(255 * (a * luma / 255 + b)), with a and b between two rows.
  void (*guide)(const float* aTop, const float* aBottom, const float* bTop, const float* bBottom,
                float weight, const Byte* luma, Byte* out, int width);
};

const RowKernels& rowKernels();

// For tests and measurements: false keeps to what every processor can do.
void allowWideRows(bool allowed);

}  // namespace native
