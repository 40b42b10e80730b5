// What a recording shows: tiles on a canvas, and small pictures of names and of the clock.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace native {

struct SceneTile {
  std::string source;  // Id of a video track, or empty.
  int x = 0;
  int y = 0;
  int w = 0;
  int h = 0;
  bool share = false;
  bool speaking = false;
  std::string label;  // Id of a bitmap, or empty.

  bool operator==(const SceneTile&) const = default;
};

struct Scene {
  std::vector<SceneTile> tiles;  // Later tiles paint over earlier ones.
  std::string clock;             // Id of a bitmap, or empty.

  bool operator==(const Scene&) const = default;
};

// Pixels in the byte order blue, green, red, alpha; the colours are multiplied by alpha already.
struct SceneBitmap {
  int width = 0;
  int height = 0;
  std::vector<std::uint8_t> pixels;
};

}  // namespace native
