#include "ui/devices/camera_view_model.h"

#include "providers/devices/device_providers.h"

namespace ui {

void CameraViewModel::start() {
  started_ = true;
  follow(cameraPreviewProvider, [this](const CameraPicture& picture) {
    now_ = picture;
    Q_EMIT changed();
  });
  follow(providers::cameraIsFrontProvider, [this](bool front) {
    mirrored_ = front;
    Q_EMIT changed();
  });
  look();
}

void CameraViewModel::setOn(bool on) {
  if (std::exchange(on_, on) == on) return;
  look();
  Q_EMIT changed();
}

void CameraViewModel::look() {
  if (!started_) return;
  shown_ = on_ ? container().holder(cameraPreviewProvider)->show() : kit::Subscription();
}

}  // namespace ui
