// What the button of the camera or the microphone shows, wherever there is one.
#pragma once

#include "kit/state/container.h"
#include "media/media_types.h"

namespace providers {

struct DeviceButton {
  bool on = false;  // never off while the device can go on the air without a press
  bool busy = false;
  bool allowed = true;  // to be turned on; turning off always is
  friend bool operator==(const DeviceButton&, const DeviceButton&) = default;
};

extern const kit::Family<kit::Provider<DeviceButton>, media::TrackSource> deviceButtonProvider;

}  // namespace providers
