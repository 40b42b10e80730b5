// Which part of the board a surface shows, and how large.
#pragma once

#include <optional>

#include <QPointF>
#include <QRectF>
#include <QSizeF>

class QPainter;

namespace whiteboard {

struct WbViewport {
  double scale = 1;  // 1 shows the whole board
  QPointF offset;    // the board's point in the surface's top left corner

  bool isDefault() const { return scale == 1 && offset.x() == 0 && offset.y() == 0; }
  int percent() const { return qRound(scale * 100); }

  QPointF toBoard(QPointF surfacePoint, QSizeF size) const;
  QPointF toScreen(QPointF boardPoint, QSizeF size) const;
  // The board's point under the focus stays there.
  WbViewport zoomedAt(QPointF focus, QSizeF size, double newScale) const;
  // The board follows the movement.
  WbViewport pannedBy(QPointF movement, QSizeF size) const;
  // Shows the rectangle as large as it fits, with some space around it.
  static WbViewport fitTo(const std::optional<QRectF>& content);

  friend bool operator==(const WbViewport& a, const WbViewport& b) {
    return a.scale == b.scale && a.offset.x() == b.offset.x() && a.offset.y() == b.offset.y();
  }
};

void applyViewport(QPainter& painter, QSizeF size, const WbViewport& view);

}  // namespace whiteboard
