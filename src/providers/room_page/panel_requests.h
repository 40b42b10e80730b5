// Opens the panels that notifications ask for.
#pragma once

#include "kit/state/wish.h"
#include "providers/room_page/room_part.h"

namespace providers {

class PanelRequests : public RoomPart {
 public:
  explicit PanelRequests(RoomDesk& desk) : RoomPart(desk) {}

  void start();

 private:
  // Notifications name the meeting they are about.
  void followTaps(const kit::Cell<kit::Wish<QString>>& taps, std::function<void()> open);
};

}  // namespace providers
