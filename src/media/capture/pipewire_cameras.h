// Cameras that only PipeWire offers, such as those that need its help to give pictures, or other
// programs. What the system offers as a camera of its own is Qt's.
#pragma once

#include <vector>

#include "media/capture/capture.h"
#include "media/media_types.h"

namespace media {

std::vector<Device> pipeWireCameras();

// Null when the device is none of them.
std::unique_ptr<VideoCapture> makePipeWireCamera(const CameraOptions& options);

}  // namespace media
