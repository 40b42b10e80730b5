// Changes the camera, the microphone and the audio output, in a meeting and before one. What is
// muted stays muted, and a device that is off is not opened.
#pragma once

#include "providers/devices/local_media_control.h"

namespace providers {

class DeviceSwitching final : public RoomCompanion,
                              public std::enable_shared_from_this<DeviceSwitching> {
 public:
  explicit DeviceSwitching(kit::Ref ref);

  // An empty id is the system's default. A choice that people made themselves holds against later
  // automatic ones. Cameras and microphones that fail leave the former choice and throw; an output
  // that fails is told in audioOutputErrorProvider. A device that the host forbids is chosen for
  // later, and who chose it is told that with NotAllowed.
  kit::Task<> switchCameraDevice(QString id);
  kit::Task<> switchMicrophoneDevice(QString id, bool isExplicit = true);
  kit::Task<> switchAudioOutputDevice(QString id, bool isExplicit = true);
  // Leaves the choice as it is, for when that is there again. Gives whether this is in use now.
  kit::Task<bool> useAudioOutput(std::optional<QString> output);

  // After the computer has slept.
  kit::Task<> recoverAudioAfterResume();

  // The meeting is heard where the user chose; while that is not there, where the sound was before,
  // or where the system wants it.
  kit::Task<> connected(std::shared_ptr<media::MediaRoom> room) override;

 private:
  // Gives whether no later choice has overtaken this one.
  kit::Task<bool> route(std::optional<QString> output);
  void followCounterpartOutput(const QString& microphoneId);

  kit::Ref ref_;
  std::shared_ptr<media::MediaClient> client_;
  std::shared_ptr<LocalMediaControl> control_;
  kit::Generation routes_;
};

extern const kit::Provider<std::shared_ptr<DeviceSwitching>> deviceSwitchingProvider;

}  // namespace providers
