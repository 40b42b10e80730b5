// Camera, microphone and their devices as chosen before a meeting, and kept current during it.
#pragma once

#include "data/models/background_effect.h"
#include "kit/state/container.h"

namespace providers {

struct PreMeetingPreferences {
  bool cameraEnabled = false;
  bool micEnabled = false;
  // None means the system's default.
  std::optional<QString> cameraDeviceId;
  std::optional<QString> micDeviceId;
  std::optional<QString> audioOutputDeviceId;
  data::BackgroundEffect backgroundEffect;
  friend bool operator==(const PreMeetingPreferences&, const PreMeetingPreferences&) = default;
};

extern const kit::Cell<PreMeetingPreferences> preMeetingPreferencesProvider;

}  // namespace providers
