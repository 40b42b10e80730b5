// What a CameraView draws.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "media/video_item/video_view.h"
#include "ui/devices/camera_preview.h"
#include "ui/model/page_model.h"

namespace ui {

class CameraViewModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(bool on READ isOn WRITE setOn NOTIFY changed FINAL)
  Q_PROPERTY(media::VideoSource source READ source NOTIFY changed FINAL)
  Q_PROPERTY(bool mirrored READ isMirrored NOTIFY changed FINAL)
  Q_PROPERTY(bool opening READ isOpening NOTIFY changed FINAL)
  Q_PROPERTY(bool failed READ hasFailed NOTIFY changed FINAL)
  Q_PROPERTY(bool hidden READ isHidden NOTIFY changed FINAL)

 public:
  bool isOn() const { return on_; }
  void setOn(bool on);
  media::VideoSource source() const {
    return on_ ? media::VideoSource(now_.track) : media::VideoSource();
  }
  bool isMirrored() const { return mirrored_; }
  bool isOpening() const { return on_ && now_.opening; }
  bool hasFailed() const { return on_ && now_.failed; }
  bool isHidden() const { return on_ && now_.hidden; }

 protected:
  void start() override;

 private:
  void look();

  bool on_ = true;
  bool started_ = false;
  bool mirrored_ = true;
  CameraPicture now_;
  kit::Subscription shown_;
};

}  // namespace ui
