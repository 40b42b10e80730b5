// What the eraser took from a board here, for whoever took too much.
#pragma once

#include <QMap>

#include "whiteboard/board.h"

namespace whiteboard {

class WbErased {
 public:
  // Each stroke of the eraser comes back by itself.
  void eraserDown(std::int64_t time) { since_ = time; }
  void add(const MarkPtr& mark) { marks_[since_] += mark; }

  // When the eraser came down that took something last; 0 when nothing is left to bring back.
  std::int64_t newestTime() const { return marks_.isEmpty() ? 0 : marks_.lastKey(); }
  // What it took then, as new marks in the old places: what was erased stays away everywhere.
  QList<WbOp> takeLast(const QString& by);

 private:
  QMap<std::int64_t, Marks> marks_;  // by the time when the eraser came down
  std::int64_t since_ = 0;
};

}  // namespace whiteboard
