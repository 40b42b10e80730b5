// Who is in the small window: the user, and those who spoke last.
#pragma once

#include <QRectF>

#include "ui/room/layout/stage_choice.h"

namespace ui {

constexpr int mostMiniTiles = 3;

class MiniPeople {
 public:
  // To be told of every change of the room.
  void listen(const room_layout::People& people);
  // Positions, in the order of their tiles. `visible` are those who may be seen.
  QList<int> choose(const room_layout::People& people, const QList<int>& visible) const;

 private:
  QStringList speaking_;
  QStringList heard_;  // the latest first
};

// Places below each other in the middle of the stage.
QList<QRectF> placeMiniTiles(int count, QSizeF stage);

}  // namespace ui
