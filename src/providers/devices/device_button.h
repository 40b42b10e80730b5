// What the user is told of his own camera and microphone, wherever that is.
#pragma once

#include "kit/state/container.h"
#include "media/media_types.h"

namespace providers {

struct DeviceButton {
  bool on = false;      // never off while the device can go on the air without a press
  bool busy = false;    // on its way there, or being changed
  bool allowed = true;  // to be turned on; turning off always is
  int turnedOff = 0;    // another number whenever a press or others have turned it off
  friend bool operator==(const DeviceButton&, const DeviceButton&) = default;
};

extern const kit::Family<kit::Provider<DeviceButton>, media::TrackSource> deviceButtonProvider;

}  // namespace providers
