// Puts the person of a frame over another background, and makes those backgrounds. Images are BGRA.
#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace native {

struct Picture {
  std::vector<std::uint8_t> pixels;
  int width = 0;
  int height = 0;

  bool isEmpty() const { return pixels.empty(); }
};

// Blends in place into the frame: mask 0 takes the background, 255 keeps the frame.
void compositeOverBackground(std::uint8_t* frame, const std::uint8_t* background,
                             const std::uint8_t* mask, int width, int height);

// A gradient of three colours; unknown names draw "sunrise".
void drawPresetGradient(const std::string& presetName, int width, int height, std::uint8_t* out);

// A JPEG, PNG or BMP file; empty when it cannot be read.
Picture loadBackgroundImage(const std::string& path);

// Cuts the middle of the picture to the output's shape and scales it to fill the output.
void coverFit(const Picture& picture, std::uint8_t* out, int width, int height);

}  // namespace native
