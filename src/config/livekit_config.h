// What every meeting room starts with: how it publishes and receives.
#pragma once

#include <QStringList>

#include "kit/state/container.h"

namespace config {

struct RoomOptions {
  double cameraFramesPerSecond = 30;
  double screenFramesPerSecond = 15;
  int screenMaxBitrate = 5'000'000;
  bool cameraSimulcast = true;
  bool adaptiveStream = true;  // receive only the video sizes that are shown
  bool dynacast = true;        // pause the video layers that nobody receives
};

struct LiveKitConfig {
  RoomOptions roomOptions;
  // Beside those that the media server names itself.
  QStringList stunServers{QStringLiteral("stun:stun.l.google.com:19302"),
                          QStringLiteral("stun:stun1.l.google.com:19302")};
  static LiveKitConfig defaults() { return {}; }
};

extern const kit::Provider<LiveKitConfig> liveKitConfigProvider;

}  // namespace config
