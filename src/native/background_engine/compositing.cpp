/*
 * Makes background images in BGRA and lays the person of a frame over them. A picture file goes
 * through loadBackgroundImage and then coverFit, which brings it to the output's size, while
 * drawPresetGradient draws straight at that size; compositeOverBackground mixes either with the
 * frame. The functions keep no state, and output buffers belong to the caller, who must provide
 * width * height * 4 bytes.
 */
#include "native/background_engine/compositing.h"

#include "native/background_engine/image_primitives.h"
#include "native/pixels/row_kernels.h"

#include <QFile>
#include <QImageReader>

#include <algorithm>
#include <array>
#include <cstring>
#include <string_view>

namespace native {
namespace {

struct Gradient {
  std::string_view name;
  std::array<std::array<int, 3>, 3> colours;  // Red, green, blue: top left, middle, bottom right.
};

constexpr Gradient presetGradients[] = {
    {"sunrise", {{{36, 58, 100}, {255, 210, 125}, {11, 23, 48}}}},
    {"aurora", {{{16, 35, 59}, {28, 122, 112}, {48, 71, 212}}}},
    {"studio", {{{235, 221, 208}, {213, 193, 172}, {184, 138, 99}}}},
};

const Gradient& gradientNamed(std::string_view name) {
  // The first entry doubles as the fallback, so "sunrise" has to stay at the top of the table.
  const auto found = std::ranges::find(presetGradients, name, &Gradient::name);
  return found == std::end(presetGradients) ? presetGradients[0] : *found;
}

}  // namespace

void compositeOverBackground(std::uint8_t* frame, const std::uint8_t* background,
                             const std::uint8_t* mask, int width, int height) {
  rowKernels().composite(frame, background, mask, width * height);
}

void drawPresetGradient(const std::string& presetName, int width, int height, std::uint8_t* out) {
  constexpr float middle = 0.55f;
  const auto& colours = gradientNamed(presetName).colours;
  for (int y = 0; y < height; ++y) {
    const float down = static_cast<float>(y) / static_cast<float>(height);
    for (int x = 0; x < width; ++x) {
      // The position along the diagonal, from 0 at the top left to just under 1 at the bottom
      // right. The centre has 0.5, which is below 0.55 and so lies 0.5 / 0.55 = 0.91 of the way
      // from the first colour to the second.
      const float f = (static_cast<float>(x) / static_cast<float>(width) + down) * 0.5f;
      const bool upper = f <= middle;
      const float t = upper ? f / middle : (f - middle) / (1.0f - middle);
      const auto& from = colours[upper ? 0 : 1];
      const auto& to = colours[upper ? 1 : 2];
      for (int c = 0; c < 3; ++c)
        *out++ = static_cast<std::uint8_t>(static_cast<float>(from[2 - c]) +
                                           static_cast<float>(to[2 - c] - from[2 - c]) * t);
      *out++ = 255;
    }
  }
}

Picture loadBackgroundImage(const std::string& path) {
  QFile file(QString::fromStdString(path));
  if (!file.open(QIODevice::ReadOnly)) return {};
  QImageReader reader(&file);
  reader.setDecideFormatFromContent(true);
  reader.setAutoTransform(true);  // Photos of phones lie on their side.
  const QByteArray format = reader.format();
  if (format != "jpeg" && format != "png" && format != "bmp") return {};
  // ARGB32 is stored as blue, green, red, alpha on little-endian machines. A failed read gives a
  // null image, which stays null through the conversion and is caught below.
  const QImage image = reader.read().convertToFormat(QImage::Format_ARGB32);
  if (image.isNull()) return {};

  Picture picture{{}, image.width(), image.height()};
  const std::size_t stride = static_cast<std::size_t>(image.width()) * 4;
  picture.pixels.resize(stride * image.height());
  for (int y = 0; y < image.height(); ++y)
    std::memcpy(picture.pixels.data() + y * stride, image.constScanLine(y), stride);
  return picture;
}

void coverFit(const Picture& picture, std::uint8_t* out, int width, int height) {
  const std::int64_t pw = picture.width, ph = picture.height, w = width, h = height;
  std::int64_t cropWidth = pw, cropHeight = ph;
  // Shapes are compared by cross-multiplying, without fractions. A 4000x3000 picture for a
  // 1280x720 output skips this line and is cut by the next: 4000 * 720 / 1280 = 2250 rows, leaving
  // out 375 above and below. The lower limit of 1 keeps very long, thin pictures from losing a
  // whole side.
  if (ph * w < pw * h) cropWidth = std::clamp<std::int64_t>(ph * w / h, 1, pw);
  if (pw * h < ph * w) cropHeight = std::clamp<std::int64_t>(pw * h / w, 1, ph);
  if (cropWidth == pw && cropHeight == ph) {
    resizeBilinearRgba(picture.pixels.data(), picture.width, picture.height, out, width, height);
    return;
  }
  const std::size_t left = static_cast<std::size_t>((pw - cropWidth) / 2);
  const std::size_t top = static_cast<std::size_t>((ph - cropHeight) / 2);
  const std::size_t stride = static_cast<std::size_t>(cropWidth) * 4;
  // The resizer takes no stride, so the cut part is copied into a buffer of its own.
  std::vector<std::uint8_t> crop(stride * cropHeight);
  for (std::int64_t y = 0; y < cropHeight; ++y)
    std::memcpy(crop.data() + y * stride, picture.pixels.data() + ((top + y) * pw + left) * 4,
                stride);
  resizeBilinearRgba(crop.data(), static_cast<int>(cropWidth), static_cast<int>(cropHeight), out,
                     width, height);
}

}  // namespace native
