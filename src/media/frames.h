// Pictures and sound on their way through the program. Copying a frame shares its samples.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <span>

#include <QImage>
#include <QSize>

namespace media {

// An immutable picture: three planes of luma and half-sized colour (i420), or one packed plane
// with the bytes blue, green, red, alpha (bgra).
class VideoFrame {
 public:
  enum class Format { i420, bgra };
  struct Plane {
    const uint8_t* data = nullptr;
    int stride = 0;
    bool operator==(const Plane&) const = default;
  };
  using Planes = std::array<Plane, 3>;

  VideoFrame() = default;
  // Refers to samples that live as long as the keeper.
  static VideoFrame wrap(Format format, QSize size, const Planes& planes,
                         std::shared_ptr<const void> keeper);
  static VideoFrame fromImage(const QImage& image);
  // A frame of its own; fill writes the planes before anybody else sees them.
  template <typename Fill>
  static VideoFrame makeI420(QSize size, Fill fill) {
    auto samples = std::make_shared<I420Samples>(size);
    fill(samples->writable());
    const auto planes = samples->planes();
    return wrap(Format::i420, size, planes, std::move(samples));
  }

  bool isNull() const { return size_.isEmpty(); }
  Format format() const { return format_; }
  QSize size() const { return size_; }
  const Plane& plane(int index) const { return planes_[index]; }
  static QSize planeSize(Format format, QSize size, int index);
  QSize planeSize(int index) const { return planeSize(format_, size_, index); }

  // Degrees by which a viewer turns the picture clockwise: 0, 90, 180 or 270.
  int rotation() const { return rotation_; }
  int64_t timestampUs() const { return timestampUs_; }
  VideoFrame with(int rotation, int64_t timestampUs) const;
  // The size as seen, after turning.
  QSize shownSize() const { return rotation_ % 180 ? size_.transposed() : size_; }

  // A 32-bit picture in software; a packed frame is not copied.
  QImage toImage() const;

 private:
  struct WritablePlane {
    uint8_t* data;
    int stride;
  };
  class I420Samples {
   public:
    explicit I420Samples(QSize size);
    std::array<WritablePlane, 3> writable();
    Planes planes();

   private:
    QSize size_;
    std::unique_ptr<uint8_t[]> data_;
  };

  Format format_ = Format::i420;
  QSize size_;
  Planes planes_;
  int rotation_ = 0;
  int64_t timestampUs_ = 0;
  std::shared_ptr<const void> keeper_;
};

// Sound in this program is 48 kHz, 16 bits, in steps of 10 ms.
inline constexpr int soundRate = 48000;
inline constexpr int soundStep = soundRate / 100;

// Samples of one channel, or of several in turn. Valid during the call that hands it over.
class AudioFrame : public std::span<const int16_t> {
 public:
  using span::span;
  AudioFrame(span samples, int channels) : span(samples), channels_(channels) {}

  int channels() const { return channels_; }

 private:
  int channels_ = 1;
};

}  // namespace media
