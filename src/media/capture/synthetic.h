// A moving test picture and a tone, for tests, measurements and the developer's company.
#pragma once

#include "media/capture/capture.h"
#include "media/media_types.h"

namespace media {

std::unique_ptr<VideoCapture> makeTestPicture(QSize size, double frameRate,
                                              VideoProcessor processor = {});
std::unique_ptr<AudioCapture> makeTone(double hertz);

}  // namespace media
