// The stages that are about one thing, with the other people in a strip beside it.
#pragma once

#include "stage_plan.h"
#include "ui/room/layout/gallery_order.h"
#include "ui/room/layout/stage_choice.h"

namespace ui {

class FocusStage {
 public:
  using People = QList<room_layout::GalleryPerson>;

  struct Options {
    room_layout::StageKind kind = room_layout::StageKind::speaker;
    room_layout::StageShape stage;
    qreal tools = 0;  // how thick the whiteboard's tools are
    bool largeStrip = false;
    QList<int> pinned;  // positions, in the order of pinning
  };
  StagePlan arrange(const People& people, const Options& options);

  void toggleStrip() { collapsed_ = !collapsed_; }
  bool isCollapsed() const { return collapsed_; }
  void scrollTo(qreal offset) { offset_ = offset; }

 private:
  void listen(const People& people);
  // Those in the large area of the speaker view.
  QList<int> chooseMain(const People& people, const Options& options) const;

  QString lastSpeaker_;
  bool collapsed_ = false;
  qreal offset_ = 0;
};

}  // namespace ui
