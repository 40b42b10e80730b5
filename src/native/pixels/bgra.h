// Between the planes of a video frame and packed pixels in the byte order blue, green, red, alpha.
#pragma once

#include "native/pixels/video_frame.h"

#include <vector>

namespace native {

// Fills width * height * 4 bytes; the frame's rotation is left alone.
void i420ToBgra(const VideoFrame& frame, std::uint8_t* bgra);

VideoFrame bgraToI420(const std::uint8_t* bgra, int width, int height);

}  // namespace native
