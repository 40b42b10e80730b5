// Resizing, small blurs and a minimum filter on packed byte images, in integer arithmetic: the same
// bytes on every machine. A colour image has 4 bytes a pixel, a gray one 1; scratch buffers have
// the size of the image they serve.
#pragma once

#include <cstdint>
#include <vector>

namespace native {

void resizeBilinearRgba(const std::uint8_t* source, int sourceWidth, int sourceHeight,
                        std::uint8_t* out, int width, int height);
void resizeBilinearGray(const std::uint8_t* source, int sourceWidth, int sourceHeight,
                        std::uint8_t* out, int width, int height);

void boxBlur3Rgba(std::uint8_t* image, std::uint8_t* scratch, int width, int height);
void boxBlur3Gray(std::uint8_t* image, std::uint8_t* scratch, int width, int height);

void erode3Gray(std::uint8_t* image, std::uint8_t* scratch, int width, int height);

// Shrinks the image by the factor, blurs it there and stretches it again. `out` may be the image
// itself; the two buffers only ever grow.
void downscaledBlur(const std::uint8_t* image, std::uint8_t* out, int width, int height, int factor,
                    int passes, std::vector<std::uint8_t>& small,
                    std::vector<std::uint8_t>& scratch);

// Where one output position of a resize falls between two source positions, along one axis.
struct SamplePosition {
  int first = 0;
  int second = 0;
  unsigned fraction = 0;  // Of 65536; that of the position before it was kept inside the source.
};
SamplePosition samplePosition(int index, int sourceSize, int size);

}  // namespace native
