// Pictures of a camera.
#pragma once

#include <QVideoFrame>

#include "media/capture/capture.h"
#include "media/media_types.h"

namespace media {

std::unique_ptr<VideoCapture> makeCamera(CameraOptions options);

// Planar pictures are shared, others converted.
VideoFrame fromCamera(const QVideoFrame& frame);

}  // namespace media
