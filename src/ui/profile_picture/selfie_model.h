// Makes a photo of what a camera shows.
#pragma once

#include <QtQml/qqmlregistration.h>
#include <QObject>

#include "media/video_item/video_view.h"

namespace ui {

class SelfieModel : public QObject {
  Q_OBJECT
  QML_ELEMENT

 public:
  // Of the next picture, as others see it.
  Q_INVOKABLE void take(const media::VideoSource& camera);

 Q_SIGNALS:
  void taken(const QByteArray& photo);

 private:
  void keep(const media::VideoFrame& frame);

  media::Tap tap_;
};

}  // namespace ui
