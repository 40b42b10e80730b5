// The boxes that an MP4 file is made of.
#pragma once

#include <cstdint>
#include <cstring>
#include <optional>
#include <span>
#include <vector>

namespace native::mp4 {

using Bytes = std::span<const std::uint8_t>;

inline std::uint32_t numberAt(Bytes bytes, std::size_t offset) {
  return static_cast<std::uint32_t>(bytes[offset]) << 24 | bytes[offset + 1] << 16 |
         bytes[offset + 2] << 8 | bytes[offset + 3];
}

struct Box {
  std::size_t start = 0;
  std::size_t size = 0;
  std::size_t headerSize = 8;
  char type[5] = {};

  std::size_t end() const { return start + size; }
  bool is(const char* name) const { return std::memcmp(type, name, 4) == 0; }
};

// Nothing when the box is not whole.
std::optional<Box> readBox(Bytes bytes, std::size_t start, std::size_t end);
// One after the other, up to the first that is not whole.
std::vector<Box> boxesIn(Bytes bytes, std::size_t start, std::size_t end);
std::vector<Box> children(Bytes bytes, const Box& box);

}  // namespace native::mp4
