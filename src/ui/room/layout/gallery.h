// The gallery: a few people get an arrangement of their own, more of them stand on pages.
#pragma once

#include <optional>

#include <QList>
#include <QRectF>

#include "ui/room/layout/stage_shape.h"

namespace room_layout {

struct GalleryLayout {
  int columns = 1;
  QSizeF tile;
};

// The largest 16:9 tiles of which so many fit into the box.
GalleryLayout solveGalleryLayout(int count, QSizeF box);

// Tiles of one size in centred rows, as large as if there were `slots` of them.
QList<QRectF> packedGallery(int tiles, int slots, QSizeF box);

enum class SmallMeeting {
  none,
  single,
  singleRow,
  topBottom,
  selfPip,
  threeStacked,
  twoByTwo,
  gallery
};

// None for more than four people, who get pages. `inRoom` counts those who are hidden too.
SmallMeeting smallMeetingFor(int shown, const StageShape& stage, std::optional<int> inRoom = {});

struct PageGrid {
  int columns = 1;
  int rows = 1;
  int tiles() const { return columns * rows; }
  bool operator==(const PageGrid&) const = default;
};

// How a page is divided when it may hold so many tiles.
PageGrid pageGridFor(int people, int pageSize, const StageShape& stage);
int pageCount(int people, const PageGrid& grid);

struct PlacedPerson {
  QRectF area;
  bool floats = false;  // above the others
  bool operator==(const PlacedPerson&) const = default;
};

// `isLocal` tells of each person in order whether it is the user himself.
QList<PlacedPerson> placeSmallMeeting(SmallMeeting kind, const QList<bool>& isLocal, QSizeF box);
// The tiles of one page out of so many.
QList<PlacedPerson> placePage(int tiles, int pages, const PageGrid& grid, const StageShape& stage);

}  // namespace room_layout
