// Small tiles in a row or a column beside what the stage is about.
#pragma once

#include <QRectF>

namespace room_layout {

class ThumbnailStrip {
 public:
  ThumbnailStrip() = default;
  // Tiles shrink until so many of them are seen at once.
  ThumbnailStrip(QRectF area, Qt::Orientation axis, int count);

  const QRectF& area() const { return area_; }
  Qt::Orientation axis() const { return axis_; }
  bool isEmpty() const { return count_ == 0; }

  // How far it can be scrolled; 0 when everybody has room.
  qreal reach() const { return reach_; }
  // Where a tile stands on the stage while nothing is scrolled.
  QRectF tile(int index) const;
  // The tiles that are seen at an offset, with one more at each end: first and behind the last.
  std::pair<int, int> shownAt(qreal offset) const;

 private:
  QRectF area_;
  Qt::Orientation axis_ = Qt::Vertical;
  int count_ = 0;
  qreal tile_ = 0;   // along the axis
  qreal start_ = 0;  // of the first one
  qreal reach_ = 0;
};

}  // namespace room_layout
