// Camera, microphone and their devices as the user wants them, before a meeting and in it.
#pragma once

#include "data/models/background_effect.h"
#include "kit/state/container.h"

namespace providers {

struct PreMeetingPreferences {
  // Whether he wants to be seen and heard. The preview decides it, then his presses, a host, a lost
  // right, a long absence and a device that fails. Joining and leaving only read it.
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
