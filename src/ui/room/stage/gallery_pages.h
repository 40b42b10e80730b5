// The gallery through time: its order, the page that is shown, and the turning of pages.
#pragma once

#include "stage_plan.h"
#include "ui/room/layout/gallery.h"
#include "ui/room/layout/gallery_order.h"

namespace ui {

class GalleryPages {
 public:
  using People = QList<room_layout::GalleryPerson>;

  struct Options {
    room_layout::StageShape stage;
    int pageSize = 9;
    int inRoom = 0;  // with those who are hidden
  };
  // Positions in the plan are those of the people.
  StagePlan arrange(const People& people, const Options& options);

  // Brings somebody who speaks elsewhere to the page. Answers when to ask again.
  std::optional<kit::Duration> followSpeaker(const People& people, kit::Duration now);

  int page() const { return page_; }
  // While a page is turned its neighbour stands beside it: -1 the one before, 1 the next.
  bool canTurn(int by) const { return page_ + by >= 0 && page_ + by < pages_; }
  void showNeighbour(int side) { beside_ = page_ + side; }
  void turn(int by, kit::Duration now);
  void endTurn() { beside_.reset(); }

 private:
  StagePlan arrangeSmall(const People& people, room_layout::SmallMeeting kind, const QRectF& box);

  room_layout::GalleryOrder order_;
  room_layout::PageGrid grid_;
  int page_ = 0;
  int pages_ = 1;
  std::optional<int> beside_;
};

}  // namespace ui
