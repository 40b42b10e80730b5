// Opens the panels that notifications ask for, and takes back what is no news any more.
#pragma once

#include "kit/state/news.h"
#include "providers/room_page/room_part.h"

namespace providers {

class PanelRequests : public RoomPart {
 public:
  explicit PanelRequests(RoomContext& context) : RoomPart(context) {}

  void start();
  // The user has come back to the program, and sees that he is let in.
  void withdrawAdmission() const;

 private:
  // Notifications name the meeting they are about.
  void followTaps(const kit::Cell<kit::News<QString>>& taps, std::function<void()> open);
};

}  // namespace providers
