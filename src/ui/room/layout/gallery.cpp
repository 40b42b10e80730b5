#include "ui/room/layout/gallery.h"

#include <algorithm>
#include <cmath>

namespace room_layout {
namespace {

constexpr double videoAspect = 16.0 / 9;

int divideUp(int count, int by) { return (count + by - 1) / by; }

// What each of `count` things gets when they share a length.
qreal share(qreal length, int count) { return (length - (count - 1) * gap) / count; }

QSizeF largestVideo(QSizeF cell) {
  return {std::min(cell.width(), cell.height() * videoAspect),
          std::min(cell.height(), cell.width() / videoAspect)};
}

// Cells of one size from the top left corner on.
QList<PlacedPerson> fillGrid(int tiles, int columns, QSizeF cell) {
  QList<PlacedPerson> placed;
  for (int i = 0; i < tiles; ++i)
    placed += {
        QRectF(QPointF((i % columns) * (cell.width() + gap), (i / columns) * (cell.height() + gap)),
               cell)};
  return placed;
}

QList<PlacedPerson> shareBox(int tiles, int columns, QSizeF box) {
  const int rows = divideUp(tiles, columns);
  return fillGrid(tiles, columns, {share(box.width(), columns), share(box.height(), rows)});
}

// The other one fills the box, the user's own picture floats in its corner.
QList<PlacedPerson> floatSelf(bool firstIsLocal, QSizeF box) {
  constexpr qreal margin = 16;
  const qreal width = std::clamp(0.2 * box.width(), 160.0, 260.0);
  const QSizeF size(width, width / videoAspect);
  const PlacedPerson other{QRectF({}, box)};
  const PlacedPerson self{
      QRectF(QPointF(box.width() - margin - size.width(), box.height() - margin - size.height()),
             size),
      true};
  return firstIsLocal ? QList{self, other} : QList{other, self};
}

PageGrid widePageGrid(int count, int pageSize, QSizeF box) {
  std::optional<PageGrid> largest, balanced;
  double largestArea = 0, bestScore = 0;
  for (int rows = 1; rows <= count; ++rows) {
    const int columns = divideUp(count, rows);
    const bool leavesRowEmpty = columns * rows - count >= columns;
    if (columns * rows > pageSize || leavesRowEmpty) continue;
    const qreal rowHeight = share(box.height(), rows);
    if (rowHeight <= 0) continue;
    const QSizeF tile = largestVideo({share(box.width(), columns), rowHeight});
    const double area = tile.width() * tile.height();
    if (!largest || area > largestArea) {
      largest = PageGrid{columns, rows};
      largestArea = area;
    }
    const double score = area / (1 + 0.05 * std::abs(columns - rows));
    if (tile.width() >= 120 && (!balanced || score > bestScore)) {
      balanced = PageGrid{columns, rows};
      bestScore = score;
    }
  }
  return balanced.value_or(largest.value_or(PageGrid{2, 2}));
}

}  // namespace

GalleryLayout solveGalleryLayout(int count, QSizeF box) {
  count = std::max(count, 1);
  std::optional<GalleryLayout> best;
  for (int rows = 1; rows <= count; ++rows) {
    const int columns = divideUp(count, rows);
    const qreal columnWidth = share(box.width(), columns), rowHeight = share(box.height(), rows);
    if (columnWidth <= 0 || rowHeight <= 0) continue;
    const qreal width = std::min(columnWidth, rowHeight * videoAspect);
    if (!best || width > best->tile.width()) best = {columns, {width, width / videoAspect}};
  }
  const qreal width = std::max(box.width(), 1.0);
  return best.value_or(GalleryLayout{1, {width, width / videoAspect}});
}

QList<QRectF> packedGallery(int tiles, int slots, QSizeF box) {
  const auto [columns, tile] = solveGalleryLayout(std::max(tiles, slots), box);
  const auto lengthOf = [](int count, qreal each) { return count * each + (count - 1) * gap; };
  const int rows = divideUp(tiles, columns);
  const qreal top = (box.height() - lengthOf(rows, tile.height())) / 2;
  QList<QRectF> placed;
  for (int i = 0; i < tiles; ++i) {
    const int row = i / columns, inRow = std::min(columns, tiles - row * columns);
    const qreal left = (box.width() - lengthOf(inRow, tile.width())) / 2;
    placed += QRectF(
        QPointF(left + (i % columns) * (tile.width() + gap), top + row * (tile.height() + gap)),
        tile);
  }
  return placed;
}

SmallMeeting smallMeetingFor(int shown, const StageShape& stage, std::optional<int> inRoom) {
  using enum SmallMeeting;
  if (shown < 1 || shown > 4) return none;
  if (shown == 1) return single;
  if (stage.isRow()) return singleRow;
  if (stage.wide) return shown == 2 && inRoom.value_or(2) <= 2 ? selfPip : gallery;
  return shown == 2 ? topBottom : shown == 3 ? threeStacked : twoByTwo;
}

PageGrid pageGridFor(int people, int pageSize, const StageShape& stage) {
  pageSize = std::max(pageSize, 1);
  const int count = std::clamp(people, 1, pageSize);
  if (stage.isRow()) return {count, 1};
  if (stage.wide)
    return widePageGrid(count, pageSize, {stage.size.width(), std::max(stage.size.height(), 1.0)});
  const int columns = static_cast<int>(std::ceil(std::sqrt(count)));
  return {columns, divideUp(count, columns)};
}

int pageCount(int people, const PageGrid& grid) {
  return std::max(1, divideUp(people, grid.tiles()));
}

QList<PlacedPerson> placeSmallMeeting(SmallMeeting kind, const QList<bool>& isLocal, QSizeF box) {
  const int count = static_cast<int>(isLocal.size());
  switch (kind) {
    case SmallMeeting::none:
      return {};
    case SmallMeeting::single:
    case SmallMeeting::topBottom:
    case SmallMeeting::threeStacked:
      return shareBox(count, 1, box);
    case SmallMeeting::twoByTwo:
      return shareBox(count, 2, box);
    case SmallMeeting::gallery: {
      QList<PlacedPerson> placed;
      for (const auto& area : packedGallery(count, count, box)) placed += {area};
      return placed;
    }
    case SmallMeeting::selfPip:
      if (count == 2 && isLocal[0] != isLocal[1]) return floatSelf(isLocal[0], box);
      break;
    case SmallMeeting::singleRow:
      break;
  }
  return shareBox(count, count, box);
}

QList<PlacedPerson> placePage(int tiles, int pages, const PageGrid& grid, const StageShape& stage) {
  if (stage.wide) {
    QList<PlacedPerson> placed;
    const int slots = pages > 1 ? grid.tiles() : tiles;
    for (const auto& area : packedGallery(tiles, slots, stage.size)) placed += {area};
    return placed;
  }
  const QSizeF cell(share(stage.size.width(), grid.columns), share(stage.size.height(), grid.rows));
  if (cell.isEmpty()) return fillGrid(tiles, grid.columns, {1, 1});
  const qreal aspect = std::clamp(cell.width() / cell.height(), 0.2, 10.0);
  return fillGrid(tiles, grid.columns, {cell.width(), cell.width() / aspect});
}

}  // namespace room_layout
