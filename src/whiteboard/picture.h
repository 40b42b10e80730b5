// The picture of a board at one view. It knows what it shows, and paints only what differs when
// the board or the view changes.
#pragma once

#include <QImage>
#include <QRegion>

#include "whiteboard/painter.h"

namespace whiteboard {

// Where a board is drawn: a surface in logical pixels, and the part of the board on it.
struct Scene {
  QSizeF size;
  double pixelRatio = 1;
  WbViewport view;

  QSize pixels() const { return (size * pixelRatio).toSize(); }
  // From paintedArea() to whole pixels.
  QRect pixelsOf(const QRectF& painted) const;
  // Prepares the painter of an image that holds this part of the pixels.
  void begin(QPainter& painter, const QRect& part) const;
  friend bool operator==(const Scene&, const Scene&) = default;
};

class Picture {
 public:
  // The pixels that changed. Works on several processors; callable from any thread.
  QRegion show(const Marks& marks, const Scene& scene);

  const QImage& image() const { return image_; }
  const Scene& scene() const { return scene_; }

 private:
  struct Shown {
    MarkPtr mark;
    QRectF painted;
  };

  QRegion follow(const Scene& scene);
  QRegion take(const Marks& marks);
  void paint(const QRegion& region);
  void paintPart(const QRect& part, uchar* bits) const;

  Scene scene_;
  Scene anchor_;  // as it was painted last; panning moves it by whole pixels
  QList<Shown> shown_;
  QImage image_;
};

}  // namespace whiteboard
