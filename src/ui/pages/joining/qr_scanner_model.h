// Looks through a camera for the code of a meeting, and closes the page with its text.
#pragma once

#include <QtQml/qqmlregistration.h>

#include "kit/tasks.h"
#include "media/video_item/video_view.h"
#include "ui/model/page_model.h"

namespace ui {

class QrScannerModel : public PageModel {
  Q_OBJECT
  QML_ELEMENT
  Q_PROPERTY(media::VideoSource picture READ picture NOTIFY changed FINAL)
  // There is no camera, or it does not open; and why, if that is known.
  Q_PROPERTY(bool failed MEMBER failed_ NOTIFY changed FINAL)
  Q_PROPERTY(QString reason MEMBER reason_ NOTIFY changed FINAL)
  Q_PROPERTY(bool canSwitch READ canSwitch NOTIFY changed FINAL)

 public:
  ~QrScannerModel() override { close(); }

  media::VideoSource picture() const { return media::VideoSource(camera_); }
  bool canSwitch() const;

  Q_INVOKABLE void switchCamera();

 protected:
  void start() override;

 private:
  kit::Task<> open(QString deviceId);
  void close();
  void found(const QStringList& texts);

  QString deviceId_;
  std::shared_ptr<media::LocalTrack> camera_;
  media::Tap pictures_;
  kit::Generation openings_;
  bool failed_ = false;
  QString reason_;
};

}  // namespace ui
