#include "media/frames.h"

#include <algorithm>

namespace media {

namespace {

constexpr int alignment = 32;
int aligned(int value) { return (value + alignment - 1) / alignment * alignment; }
QSize halved(QSize size) { return {(size.width() + 1) / 2, (size.height() + 1) / 2}; }

uint8_t clamped(int value) { return static_cast<uint8_t>(std::clamp(value, 0, 255)); }

// Limited-range BT.601 in 8-bit fixed point, two neighbours of a row sharing their colour.
void convertRow(const uint8_t* luma, const uint8_t* u, const uint8_t* v, QRgb* to, int width) {
  for (int x = 0; x < width; ++x) {
    const int c = 298 * (luma[x] - 16) + 128, d = u[x / 2] - 128, e = v[x / 2] - 128;
    to[x] = qRgb(clamped((c + 409 * e) >> 8), clamped((c - 100 * d - 208 * e) >> 8),
                 clamped((c + 516 * d) >> 8));
  }
}

}  // namespace

VideoFrame VideoFrame::wrap(Format format, QSize size, const Planes& planes,
                            std::shared_ptr<const void> keeper) {
  VideoFrame frame;
  frame.format_ = format;
  frame.size_ = size;
  frame.planes_ = planes;
  frame.keeper_ = std::move(keeper);
  return frame;
}

VideoFrame VideoFrame::fromImage(const QImage& image) {
  auto kept = std::make_shared<const QImage>(image.convertToFormat(QImage::Format_RGB32));
  const Planes planes{Plane{kept->constBits(), static_cast<int>(kept->bytesPerLine())}};
  const QSize size = kept->size();
  return wrap(Format::bgra, size, planes, std::move(kept));
}

QSize VideoFrame::planeSize(Format format, QSize size, int index) {
  if (format == Format::bgra) return index == 0 ? size : QSize();
  return index == 0 ? size : halved(size);
}

VideoFrame VideoFrame::with(int rotation, int64_t timestampUs) const {
  VideoFrame frame = *this;
  frame.rotation_ = rotation;
  frame.timestampUs_ = timestampUs;
  return frame;
}

QImage VideoFrame::toImage() const {
  if (isNull()) return {};
  if (format_ == Format::bgra) {
    auto* keeper = new std::shared_ptr<const void>(keeper_);
    return QImage(
        planes_[0].data, size_.width(), size_.height(), planes_[0].stride, QImage::Format_RGB32,
        [](void* kept) { delete static_cast<std::shared_ptr<const void>*>(kept); }, keeper);
  }
  QImage image(size_, QImage::Format_RGB32);
  for (int y = 0; y < size_.height(); ++y) {
    const auto row = [&](int plane, int line) {
      return planes_[plane].data + line * planes_[plane].stride;
    };
    convertRow(row(0, y), row(1, y / 2), row(2, y / 2), reinterpret_cast<QRgb*>(image.scanLine(y)),
               size_.width());
  }
  return image;
}

VideoFrame::I420Samples::I420Samples(QSize size)
    : size_(size),
      data_(new uint8_t[aligned(size.width()) * size.height() +
                        2 * aligned(halved(size).width()) * halved(size).height()]) {}

std::array<VideoFrame::WritablePlane, 3> VideoFrame::I420Samples::writable() {
  const QSize half = halved(size_);
  const int lumaStride = aligned(size_.width()), colourStride = aligned(half.width());
  uint8_t* const u = data_.get() + lumaStride * size_.height();
  return {{{data_.get(), lumaStride},
           {u, colourStride},
           {u + colourStride * half.height(), colourStride}}};
}

VideoFrame::Planes VideoFrame::I420Samples::planes() {
  Planes planes;
  std::ranges::transform(writable(), planes.begin(), [](const WritablePlane& plane) {
    return Plane{plane.data, plane.stride};
  });
  return planes;
}

}  // namespace media
