/*
 * Converts whole pictures between I420 planes and packed BGRA, one row at a time, with the kernels
 * that rowKernels() picks. One chroma sample covers two columns and two rows, and odd sizes need
 * extra care at the right and bottom edges. Packed rows follow each other without gaps in both
 * directions.
 */
#include "native/pixels/bgra.h"

#include "native/pixels/row_kernels.h"

#include <algorithm>
#include <array>
#include <cstring>

namespace native {

void i420ToBgra(const VideoFrame& frame, std::uint8_t* bgra) {
  const RowKernels& rows = rowKernels();
  const int width = frame.width;
  // twice() writes pairs: at width 5 it spreads 3 chroma bytes over 6, of which toBgra() reads 5.
  const int even = width + width % 2;
  std::vector<std::uint8_t> chroma(static_cast<std::size_t>(even) * 2);
  std::uint8_t* u = chroma.data();
  std::uint8_t* v = u + even;
  for (int y = 0; y < frame.height; ++y) {
    // The widened chroma of an even row serves the odd row below it too.
    if (y % 2 == 0) {
      rows.twice(frame.u + static_cast<std::ptrdiff_t>(y / 2) * frame.strideU, u, even);
      rows.twice(frame.v + static_cast<std::ptrdiff_t>(y / 2) * frame.strideV, v, even);
    }
    rows.toBgra(frame.y + static_cast<std::ptrdiff_t>(y) * frame.strideY, u, v,
                bgra + static_cast<std::size_t>(y) * width * 4, width);
  }
}

VideoFrame bgraToI420(const std::uint8_t* bgra, int width, int height) {
  const RowKernels& rows = rowKernels();
  // Throws for a width or height of zero or less, before any pixel is read.
  const WritableFrame made = makeFrame(width, height);
  const std::size_t stride = static_cast<std::size_t>(width) * 4;
  for (int y = 0; y < height; ++y)
    rows.toLuma(bgra + y * stride, made.y + static_cast<std::size_t>(y) * width, width);

  const int chromaWidth = halfRoundedUp(width);
  for (int y = 0; y < height; y += 2) {
    const std::uint8_t* row = bgra + y * stride;
    // The last row of an odd height is paired with itself.
    const std::uint8_t* next = y + 1 < height ? row + stride : row;
    std::uint8_t* u = made.u + static_cast<std::size_t>(y / 2) * chromaWidth;
    std::uint8_t* v = made.v + static_cast<std::size_t>(y / 2) * chromaWidth;
    rows.toChroma(row, next, u, v, width / 2);
    if (width % 2 == 0) continue;
    // The last column of an odd width has no neighbour and stands in for it.
    std::array<std::uint8_t, 8> above, below;
    for (int copy = 0; copy < 2; ++copy) {
      std::memcpy(above.data() + copy * 4, row + stride - 4, 4);
      std::memcpy(below.data() + copy * 4, next + stride - 4, 4);
    }
    // At width 5 the two pairs above filled samples 0 and 1; this one fills sample 2.
    rows.toChroma(above.data(), below.data(), u + width / 2, v + width / 2, 1);
  }
  return made.frame;
}

}  // namespace native
