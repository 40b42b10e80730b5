// Draws video frames on the graphics card: planes go there as they are, the shader makes colours.
#pragma once

#include <QSGGeometryNode>

#include "media/frames.h"

namespace media {

class PictureNode final : public QSGGeometryNode {
 public:
  PictureNode();

  void setFrame(const VideoFrame& frame);

  struct Shape {
    QRectF area;  // where the picture is drawn
    QRectF part;  // of the unturned frame that is seen, 0 to 1
    int rotation = 0;
    bool isMirrored = false;
    qreal radius = 0;
    bool operator==(const Shape&) const = default;
  };
  void setShape(const Shape& shape);

 private:
  Shape shape_;
  QSGGeometry geometry_;
};

}  // namespace media
