// A moving test picture and a tone, for tests, measurements and the developer's company.
#pragma once

#include "media/capture/capture.h"

namespace media {

std::unique_ptr<VideoCapture> makeTestPicture(QSize size, double frameRate);
std::unique_ptr<AudioCapture> makeTone(double hertz);

}  // namespace media
