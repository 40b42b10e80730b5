/*
 * Allocates the three planes of a picture as one block and hands it out twice: read-only in the
 * frame, writable beside it. The block lives while any copy of the frame does.
 */
#include "native/pixels/video_frame.h"

#include <stdexcept>

namespace native {

WritableFrame makeFrame(int width, int height) {
  if (width <= 0 || height <= 0) throw std::invalid_argument("a frame needs a size");
  const std::size_t light = static_cast<std::size_t>(width) * height;
  const int chromaWidth = halfRoundedUp(width);
  const std::size_t chroma = static_cast<std::size_t>(chromaWidth) * halfRoundedUp(height);
  // The bytes start out unset, so the caller has to write them all. A 5 x 3 picture takes 15 + 2 *
  // (3 * 2) = 27.
  std::shared_ptr<std::uint8_t[]> bytes(new std::uint8_t[light + 2 * chroma]);

  WritableFrame made;
  made.y = bytes.get();
  made.u = made.y + light;
  made.v = made.u + chroma;
  made.frame = {.width = width,
                .height = height,
                .y = made.y,
                .u = made.u,
                .v = made.v,
                .strideY = width,
                .strideU = chromaWidth,
                .strideV = chromaWidth,
                .planes = bytes};
  return made;
}

}  // namespace native
