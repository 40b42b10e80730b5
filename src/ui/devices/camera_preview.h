// What the user's own camera shows, for every screen that wants to see it: the picture that the
// meeting gets, else one capture that all of them share. It follows the chosen camera and
// background, and makes way for the meeting.
//
//   const auto shown = container.holder(cameraPreviewProvider)->show();   // as long as it lives
//   container.read(cameraPreviewProvider).track
//
// In QML that is CameraView.
#pragma once

#include "kit/state/notifier.h"
#include "providers/devices/room_media_values.h"
#include "services/media/camera_watchdog.h"
#include "ui/devices/held_capture.h"

namespace ui {

struct CameraPicture {
  std::shared_ptr<media::Track> track;  // null while there is nothing to see
  bool opening = false;
  // The camera does not open or shows nothing. It is tried again when another one is chosen, when
  // cameras come or go, and when somebody wants to see it after nobody did.
  bool failed = false;
  // Whom the meeting does not show, others would see on his shared screen.
  bool hidden = false;
  friend bool operator==(const CameraPicture&, const CameraPicture&) = default;
};

class CameraPreview : public kit::Notifier<CameraPicture> {
 public:
  // The camera is open while such a handle lives. Letting go of the last one closes it at once, and
  // what is still being opened is closed when it comes.
  kit::Subscription show();
  // On the way into a meeting: the camera is closed for those who look now. Ends when it is free.
  kit::Task<> release();

 protected:
  CameraPicture build() override;

 private:
  // None while nobody looks, the meeting has the camera, or others would look, too.
  HeldCapture::Device wanted() const;
  std::shared_ptr<media::Track> roomPicture() const;
  void showsNothing();
  void present();
  void offerRelease(bool holds);

  int viewers_ = 0;
  bool released_ = false;
  std::shared_ptr<HeldCapture> capture_;
  std::optional<services::CameraWatchdog> watchdog_;
  HeldCapture::Device silent_;  // shows nothing in its full size
  providers::CaptureRelease release_;
};

extern const kit::NotifierProvider<CameraPreview> cameraPreviewProvider;

}  // namespace ui
