// What the controls bar shows, worked out from the state of the meeting.
#pragma once

#include <QString>

#include "kit/state/container.h"

namespace ui {

struct DeviceButton {
  bool on = false;
  bool busy = false;
  bool allowed = true;  // to be turned on; turning off always is
  friend bool operator==(const DeviceButton&, const DeviceButton&) = default;
};

struct BarState {
  bool live = false;
  bool wide = true;
  DeviceButton microphone, camera;

  int people = 0;
  int waiting = 0;  // whom the user can let in
  int unread = 0;
  bool participantsOpen = false;
  bool chatOpen = false;

  bool gallery = true;
  bool canChangeView = true;
  bool leaveHasMenu = false;  // leaving asks first
  friend bool operator==(const BarState&, const BarState&) = default;
};

}  // namespace ui
