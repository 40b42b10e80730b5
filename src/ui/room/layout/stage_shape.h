// The room that the stage has.
#pragma once

#include <QSizeF>

namespace room_layout {

inline constexpr qreal gap = 8;  // between any two things on the stage

struct StageShape {
  QSizeF size;
  bool wide = true;  // the window has its wide form

  // The two narrow forms; a wide window is neither.
  bool isColumn() const { return !wide && size.height() >= size.width(); }
  bool isRow() const { return !wide && size.width() > size.height(); }
  bool operator==(const StageShape&) const = default;
};

}  // namespace room_layout
