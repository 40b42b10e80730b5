/*
 * Paints one picture into the caller's buffer, layer upon layer: the canvas colour, then for each
 * tile its background, picture, border and label, and the clock last. setScene and setBitmap swap
 * in immutable objects under the lock; compose takes its own references to them there and paints
 * without it. The buffers for columns and samples are reused between tiles and have no lock, which
 * is why compose belongs to one thread.
 */
#include "native/local_recording/compositor.h"

#include "native/pixels/row_kernels.h"

#include <algorithm>
#include <cstring>

namespace native {
namespace {

using Pixel = std::uint32_t;

constexpr Pixel colour(unsigned red, unsigned green, unsigned blue) {
  // On a little-endian machine this lies in memory as blue, green, red, alpha: colour(0, 128, 255)
  // is 0xff0080ff, stored as ff 80 00 ff.
  return 0xff000000u | red << 16 | green << 8 | blue;
}

constexpr Pixel emptyCanvas = colour(18, 18, 18);
constexpr Pixel emptyTile = colour(31, 31, 31);
constexpr Pixel behindShare = colour(0, 0, 0);
constexpr Pixel speakingBorder = colour(0, 128, 255);

}  // namespace

// Borrows the caller's buffer. at() checks nothing; fill and draw clip to the canvas first, so
// tiles and bitmaps may stick out.
struct Compositor::Canvas {
  std::uint8_t* bytes;
  int width;
  int height;

  std::uint8_t* at(int x, int y) const {
    return bytes + (static_cast<std::size_t>(y) * width + x) * 4;
  }

  void fill(int x, int y, int w, int h, Pixel pixel) const {
    const int left = std::max(x, 0), right = std::min(x + w, width);
    if (left >= right) return;
    for (int row = std::max(y, 0); row < std::min(y + h, height); ++row)
      std::fill_n(reinterpret_cast<Pixel*>(at(left, row)), right - left, pixel);
  }

  void draw(const SceneBitmap& bitmap, int x, int y) const {
    for (int row = std::max(0, -y); row < std::min(bitmap.height, height - y); ++row) {
      for (int column = std::max(0, -x); column < std::min(bitmap.width, width - x); ++column) {
        const std::uint8_t* from =
            bitmap.pixels.data() + (static_cast<std::size_t>(row) * bitmap.width + column) * 4;
        const int alpha = from[3];
        if (alpha == 0) continue;
        std::uint8_t* to = at(x + column, y + row);
        // The bitmap's colour is added unscaled, so it has to be multiplied by its alpha
        // beforehand: 100 at alpha 128 over 200 gives 100 + 200 * 127 / 255 = 199.
        for (int c = 0; c < 3; ++c)
          to[c] = static_cast<std::uint8_t>(std::min(255, from[c] + to[c] * (255 - alpha) / 255));
        to[3] = 255;
      }
    }
  }
};

void Compositor::setScene(Scene scene) {
  auto next = std::make_shared<const Scene>(std::move(scene));
  const std::lock_guard lock(lock_);
  scene_ = std::move(next);
}

void Compositor::setBitmap(const std::string& id, SceneBitmap bitmap) {
  auto next = std::make_shared<const SceneBitmap>(std::move(bitmap));
  const std::lock_guard lock(lock_);
  bitmaps_[id] = std::move(next);
}

void Compositor::compose(std::vector<std::uint8_t>& pixels, int width, int height) {
  pixels.resize(static_cast<std::size_t>(width) * height * 4);
  // Only the pointers and the map are copied under the lock; the shared objects stay alive even if
  // a setter replaces them during painting.
  std::unique_lock lock(lock_);
  const std::shared_ptr<const Scene> scene = scene_;
  const Bitmaps bitmaps = bitmaps_;
  lock.unlock();

  const Canvas canvas{pixels.data(), width, height};
  canvas.fill(0, 0, width, height, emptyCanvas);
  for (const SceneTile& tile : scene->tiles)
    if (tile.w > 0 && tile.h > 0) drawTile(canvas, tile, bitmaps);
  if (const auto clock = bitmaps.find(scene->clock); clock != bitmaps.end())
    canvas.draw(*clock->second, width - clock->second->width - 12, 12);
}

void Compositor::drawTile(const Canvas& canvas, const SceneTile& tile, const Bitmaps& bitmaps) {
  const auto& [source, x, y, w, h, share, speaking, label] = tile;
  canvas.fill(x, y, w, h, emptyTile);
  const VideoFrame frame = source.empty() ? VideoFrame{} : sources_.frame(source);
  if (!frame.isEmpty()) {
    if (share) canvas.fill(x, y, w, h, behindShare);
    drawPicture(canvas, tile, frame);
  }
  if (speaking && !share) {
    constexpr int thick = 3;
    canvas.fill(x, y, w, thick, speakingBorder);
    canvas.fill(x, y + h - thick, w, thick, speakingBorder);
    canvas.fill(x, y, thick, h, speakingBorder);
    canvas.fill(x + w - thick, y, thick, h, speakingBorder);
  }
  if (const auto name = bitmaps.find(label); name != bitmaps.end())
    canvas.draw(*name->second, x + 10, y + h - name->second->height - 10);
}

// Fits the whole picture into the tile, upright, taking the nearest source pixel for each. A turned
// picture only swaps which way along its planes the rows and columns of the tile run.
void Compositor::drawPicture(const Canvas& canvas, const SceneTile& tile, const VideoFrame& frame) {
  // The remainder keeps its sign in C++, so -90 becomes 270 only through the added 360.
  const int turn = ((frame.rotation % 360) + 360) % 360;
  const bool lying = turn == 90 || turn == 270;
  const std::int64_t width = lying ? frame.height : frame.width;
  const std::int64_t height = lying ? frame.width : frame.height;
  // The smaller ratio makes both sides fit: 640x480 in a 640x360 tile scales by 0.75 to 480x360,
  // with 80 pixels free at the left and right.
  const double scale = std::min(static_cast<double>(tile.h) / static_cast<double>(height),
                                static_cast<double>(tile.w) / static_cast<double>(width));
  const int scaledWidth = static_cast<int>(scale * static_cast<double>(width));
  const int scaledHeight = static_cast<int>(scale * static_cast<double>(height));
  const int left = tile.x + (tile.w - scaledWidth) / 2, top = tile.y + (tile.h - scaledHeight) / 2;
  const int first = std::max(0, -left), end = std::min(scaledWidth, canvas.width - left);
  if (scaledWidth <= 0 || scaledHeight <= 0 || first >= end) return;

  // The next sample in a source row is 1 further on, the next source row a whole stride. For a
  // lying picture the columns of the tile step by strides and its rows by single samples.
  const auto offset = [](std::int64_t position, bool acrossRows, int stride) {
    return static_cast<int>(acrossRows ? position * stride : position);
  };
  const int count = end - first;
  for (auto* offsets : {&columns_.y, &columns_.u, &columns_.v}) offsets->resize(count);
  for (int i = 0; i < count; ++i) {
    std::int64_t column = width * (first + i) / scaledWidth;
    // At 90 the left column of the tile comes from the bottom row of the source, hence the count
    // from the far end.
    if (turn == 90 || turn == 180) column = width - 1 - column;
    columns_.y[i] = offset(column, lying, frame.strideY);
    columns_.u[i] = offset(column / 2, lying, frame.strideU);
    columns_.v[i] = offset(column / 2, lying, frame.strideV);
  }

  samples_.resize(static_cast<std::size_t>(count) * 3);
  std::uint8_t *y = samples_.data(), *u = y + count, *v = u + count;
  std::int64_t drawn = -1;
  for (int j = std::max(0, -top); j < std::min(scaledHeight, canvas.height - top); ++j) {
    std::uint8_t* to = canvas.at(left + first, top + j);
    std::int64_t row = height * j / scaledHeight;
    // An enlarged picture repeats source rows, so the finished row above is copied. The initial -1
    // matches no row, so the first visible one is converted and nothing above it is read.
    if (row == drawn) {
      std::memcpy(to, to - static_cast<std::ptrdiff_t>(canvas.width) * 4,
                  static_cast<std::size_t>(count) * 4);
      continue;
    }
    // Kept before the mirroring below, as the comparison uses the unmirrored row.
    drawn = row;
    if (turn == 180 || turn == 270) row = height - 1 - row;
    const std::uint8_t* fromY = frame.y + offset(row, !lying, frame.strideY);
    const std::uint8_t* fromU = frame.u + offset(row / 2, !lying, frame.strideU);
    const std::uint8_t* fromV = frame.v + offset(row / 2, !lying, frame.strideV);
    for (int i = 0; i < count; ++i) {
      y[i] = fromY[columns_.y[i]];
      u[i] = fromU[columns_.u[i]];
      v[i] = fromV[columns_.v[i]];
    }
    rowKernels().toBgra(y, u, v, to, count);
  }
}

}  // namespace native
