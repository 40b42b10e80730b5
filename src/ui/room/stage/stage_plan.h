// Who stands where on the stage at this moment.
#pragma once

#include <QList>
#include <QRectF>

#include "ui/room/layout/stage_frame.h"

namespace ui {

struct StagePlan {
  struct Person {
    int index = 0;  // in the list of people
    QRectF area;
    bool floats = false;
    bool scrolls = false;
    bool pinned = false;  // shows that he is pinned
    bool inSight = true;  // his camera is wanted
  };
  QList<Person> people;
  room_layout::StageFrame frame;  // of everything that is no person
  int page = 0;
  int pages = 1;
  qreal arrowsAt = 0;  // beside a tile, where they cover neither its name nor its menu
};

}  // namespace ui
