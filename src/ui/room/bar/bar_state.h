// What the controls bar shows, worked out from the state of the meeting.
#pragma once

namespace ui {

struct BarState {
  bool live = false;
  bool inMeeting = false;  // also on the way into it, and back
  bool wide = true;

  int people = 0;
  int waiting = 0;  // whom the user can let in
  int unread = 0;
  bool participantsOpen = false;
  bool chatOpen = false;

  bool gallery = true;
  bool canChangeView = true;
  friend bool operator==(const BarState&, const BarState&) = default;
};

}  // namespace ui
