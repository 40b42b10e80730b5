// How a tile shows its video, for QML.
#pragma once

#include <QQmlEngine>
#include <QSizeF>

#include "media/video_item/video_view.h"
#include "ui/room/layout/video_fit.h"

namespace ui {

class VideoFitRule : public QObject {
  Q_OBJECT
  QML_ELEMENT
  QML_SINGLETON
 public:
  // The size of the last picture counts before the aspect that was announced.
  Q_INVOKABLE static media::VideoView::FillMode choose(QSizeF picture, qreal announcedAspect,
                                                       QSizeF tile, bool flipped) {
    std::optional<double> aspect;
    if (!picture.isEmpty())
      aspect = picture.width() / picture.height();
    else if (announcedAspect > 0)
      aspect = announcedAspect;
    const double tileAspect = tile.height() > 0 ? tile.width() / tile.height() : 16.0 / 9;
    const bool fills = room_layout::videoFitFor(aspect, tileAspect) == room_layout::VideoFit::fill;
    return fills != flipped ? media::VideoView::Crop : media::VideoView::Fit;
  }
};

}  // namespace ui
