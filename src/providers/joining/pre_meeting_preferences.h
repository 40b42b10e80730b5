// Camera, microphone and their devices as the user wants them, before a meeting and in it.
#pragma once

#include "data/models/background_effect.h"
#include "kit/state/container.h"

namespace providers {

struct PreMeetingPreferences {
  // Whether he wants to be seen and heard. The preview decides it, then his presses, and what
  // overrules them: a host, a lost right, a device that fails, a long absence, and a microphone
  // that takes the place of a muted one. Joining and leaving only read it.
  bool cameraEnabled = false;
  bool micEnabled = false;
  bool fellSilent = false;  // since a long absence, and he has not read it yet
  void decide(bool camera, bool microphone) {
    cameraEnabled = camera;
    micEnabled = microphone;
    fellSilent = false;
  }
  void fallSilent() {
    fellSilent |= cameraEnabled || micEnabled;
    cameraEnabled = micEnabled = false;
  }
  // None means the system's default.
  std::optional<QString> cameraDeviceId;
  std::optional<QString> micDeviceId;
  std::optional<QString> audioOutputDeviceId;
  data::BackgroundEffect backgroundEffect;
  friend bool operator==(const PreMeetingPreferences&, const PreMeetingPreferences&) = default;
};

extern const kit::Cell<PreMeetingPreferences> preMeetingPreferencesProvider;

}  // namespace providers
