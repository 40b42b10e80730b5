#include "ui/room/layout/thumbnail_strip.h"

#include <algorithm>
#include <cmath>

#include "ui/room/layout/stage_shape.h"

namespace room_layout {

ThumbnailStrip::ThumbnailStrip(QRectF area, Qt::Orientation axis, int count)
    : area_(area), axis_(axis), count_(area.isEmpty() ? 0 : count) {
  const bool lies = axis == Qt::Horizontal;
  const qreal length = lies ? area.width() : area.height();
  const qreal thickness = lies ? area.height() : area.width();
  tile_ = std::round(lies ? thickness * 16 / 9 : thickness * 9 / 16);
  const int seenAtOnce = lies ? 2 : 1;
  if (seenAtOnce > 1) {
    const qreal share = (length - (seenAtOnce - 1) * gap) / seenAtOnce;
    if (share > 0 && tile_ > share) tile_ = std::floor(share);
  }
  const qreal total = count_ * tile_ + std::max(count_ - 1, 0) * gap;
  if (total > length + 0.5)
    reach_ = total - length;
  else
    start_ = (length - total) / 2;
}

QRectF ThumbnailStrip::tile(int index) const {
  const qreal along = start_ + index * (tile_ + gap);
  return axis_ == Qt::Horizontal ? QRectF(area_.x() + along, area_.y(), tile_, area_.height())
                                 : QRectF(area_.x(), area_.y() + along, area_.width(), tile_);
}

std::pair<int, int> ThumbnailStrip::shownAt(qreal offset) const {
  if (reach_ == 0) return {0, count_};
  const qreal length = axis_ == Qt::Horizontal ? area_.width() : area_.height();
  const qreal step = tile_ + gap;
  const int first = static_cast<int>(std::floor(offset / step)) - 1;
  const int last = static_cast<int>(std::ceil((offset + length) / step)) + 1;
  return {std::clamp(first, 0, count_), std::clamp(last, 0, count_)};
}

}  // namespace room_layout
