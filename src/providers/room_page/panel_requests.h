// Opens the panels that menus and notifications ask for.
#pragma once

#include "providers/joining/room_values.h"
#include "providers/room_page/room_part.h"

namespace providers {

class PanelRequests : public RoomPart {
 public:
  explicit PanelRequests(RoomDesk& desk) : RoomPart(desk) {}

  void start();

 private:
  void act(const RoomUiIntent& intent);
  // Notifications name the meeting they are about.
  void followTaps(const kit::Cell<QString>& taps, std::function<void()> open);
};

}  // namespace providers
