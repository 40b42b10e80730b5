// Draws video frames on the graphics card: planes go there as they are, the shader makes colours.
#pragma once

#include <QSGGeometryNode>

#include "media/frames.h"

namespace media {

class PictureNode final : public QSGGeometryNode {
 public:
  PictureNode();

  void setFrame(const VideoFrame& frame);
  // Where the picture is drawn, the part of the unturned frame that is seen (0 to 1), and how.
  void setShape(const QRectF& area, const QRectF& part, int rotation, bool mirrored, qreal radius);

 private:
  QSGGeometry geometry_;
};

}  // namespace media
