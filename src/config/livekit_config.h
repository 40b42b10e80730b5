// What every meeting room starts with: how it captures, publishes and receives.
#pragma once

#include <optional>

#include <QStringList>

#include "kit/state/container.h"

namespace config {

struct VideoFormat {
  int width = 0;
  int height = 0;
  int framesPerSecond = 0;
  int maxBitrate = 0;
  friend bool operator==(const VideoFormat&, const VideoFormat&) = default;
};

struct CameraCapture {
  VideoFormat format{1280, 720, 30, 1'700'000};
  double maxFramesPerSecond = 30.0;
  bool frontCamera = true;
  bool autoFocus = true;
  bool autoExposure = true;
};

struct ScreenCapture {
  VideoFormat format{2560, 1440, 15, 5'000'000};
};

struct MicrophoneCapture {
  bool echoCancellation = true;
  bool noiseSuppression = true;
  bool autoGainControl = true;
  bool highPassFilter = false;
  bool typingNoiseDetection = false;
};

struct VideoPublishing {
  QString codec = QStringLiteral("vp8");
  std::optional<VideoFormat> cameraEncoding;  // none: chosen from the camera's resolution
  int screenShareFramesPerSecond = 15;
  int screenShareMaxBitrate = 5'000'000;
  bool simulcast = true;
  VideoFormat extraCameraLayer{640, 360, 20, 450'000};
  QString backupCodec = QStringLiteral("vp8");
  bool backupCodecSimulcast = true;
};

struct AudioPublishing {
  bool dtx = true;
  bool red = true;
  bool preConnectBuffer = false;
};

struct RoomOptions {
  CameraCapture camera;
  ScreenCapture screen;
  MicrophoneCapture microphone;
  VideoPublishing video;
  AudioPublishing audio;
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
