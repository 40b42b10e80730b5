// Where the parts of a stage stand that is about one thing: a speaker, a shared screen, the
// whiteboard or a video, with the people in a strip beside it.
#pragma once

#include "ui/room/layout/stage_shape.h"
#include "ui/room/layout/thumbnail_strip.h"

namespace room_layout {

struct StageParts {
  qreal banner = 0;  // the heights and widths of the parts; 0: there is none
  qreal tools = 0;
  int people = 0;  // in the strip
  // Wide windows can put the strip away; it stays away when the window turns into a row.
  bool canCollapse = false;
  bool collapsed = false;
  bool largeStrip = false;  // nearly as large as what it stands beside
};

struct StageFrame {
  QRectF banner;
  QRectF tools;
  QRectF main;
  QRectF toggle;  // puts the strip away and brings it back
  ThumbnailStrip strip;
};

StageFrame frameStage(const StageShape& stage, const StageParts& parts);

}  // namespace room_layout
