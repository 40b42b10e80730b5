// One picture of a camera or a screen as it travels between threads: three planes (I420) that
// somebody else owns, and what keeps them alive.
#pragma once

#include <cstdint>
#include <memory>

namespace native {

struct VideoFrame {
  int width = 0;
  int height = 0;
  const std::uint8_t* y = nullptr;
  const std::uint8_t* u = nullptr;
  const std::uint8_t* v = nullptr;
  int strideY = 0;
  int strideU = 0;
  int strideV = 0;
  int rotation = 0;  // Clockwise degrees the picture must be turned by to stand upright.
  std::int64_t timestampUs = 0;
  std::shared_ptr<const void> planes;

  bool isEmpty() const { return width <= 0 || height <= 0 || !y || !u || !v; }
};

// A frame with planes of its own, one after the other, and where to write them.
struct WritableFrame {
  VideoFrame frame;
  std::uint8_t* y = nullptr;
  std::uint8_t* u = nullptr;
  std::uint8_t* v = nullptr;
};

WritableFrame makeFrame(int width, int height);

inline int halfRoundedUp(int size) { return size / 2 + size % 2; }

// Of a frame that makeFrame() made.
inline std::size_t sizeOfPlanes(const VideoFrame& frame) {
  return static_cast<std::size_t>(frame.width) * frame.height +
         std::size_t{2} * halfRoundedUp(frame.width) * halfRoundedUp(frame.height);
}

}  // namespace native
