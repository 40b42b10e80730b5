#include "native/local_recording/mp4_boxes.h"

namespace native::mp4 {

std::optional<Box> readBox(Bytes bytes, std::size_t start, std::size_t end) {
  if (end - start < 8) return std::nullopt;
  Box box{.start = start, .size = numberAt(bytes, start)};
  std::memcpy(box.type, bytes.data() + start + 4, 4);
  if (box.size == 1) {  // The real size follows in 64 bits.
    if (end - start < 16 || numberAt(bytes, start + 8) != 0) return std::nullopt;
    box.size = numberAt(bytes, start + 12);
    box.headerSize = 16;
  } else if (box.size == 0) {  // Reaches to the end.
    box.size = end - start;
  }
  if (box.size < box.headerSize || box.size > end - start) return std::nullopt;
  return box;
}

std::vector<Box> boxesIn(Bytes bytes, std::size_t start, std::size_t end) {
  std::vector<Box> boxes;
  while (const auto box = readBox(bytes, start, end)) {
    boxes.push_back(*box);
    start = box->end();
  }
  return boxes;
}

std::vector<Box> children(Bytes bytes, const Box& box) {
  return boxesIn(bytes, box.start + box.headerSize, box.end());
}

}  // namespace native::mp4
