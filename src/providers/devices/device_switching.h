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

  // After the system has interrupted the sound.
  kit::Task<> reassertAudioOutput();

  // The meeting is heard where the user chose.
  kit::Task<> connected(std::shared_ptr<media::MediaRoom> room) override;

 private:
  using Choice = std::optional<QString>;

  bool isForbidden(media::TrackSource source) const;
  kit::Task<> chooseForLater(media::TrackSource source, bool isExplicit);
  kit::Task<> replaceCamera();
  QString microphoneBehind(const QString& id) const;
  kit::Task<> replaceMicrophone(bool isExplicit);
  // Gives whether no later choice has overtaken this one.
  kit::Task<bool> route(Choice output);
  void followCounterpartOutput(const QString& microphoneId);

  // What was chosen, and what of it by the user himself.
  struct Selection {
    Choice device;
    Choice pin;
  };
  Selection cameraSelection() const;
  void selectCamera(const Selection& camera);
  Selection microphoneSelection() const;
  void selectMicrophone(const Selection& microphone);

  // The selection to return to while others are being tried.
  struct Proven {
    Selection selection;
    int attempts = 0;
  };
  struct Attempt {
    explicit Attempt(Proven& proven) : proven(proven) { ++proven.attempts; }
    ~Attempt() { --proven.attempts; }
    Attempt(const Attempt&) = delete;
    Proven& proven;
  };

  kit::Ref ref_;
  std::shared_ptr<media::MediaClient> client_;
  std::shared_ptr<LocalMediaControl> control_;
  std::shared_ptr<services::LocalTracks> tracks_;
  Proven camera_;
  Proven microphone_;
  kit::Generation routes_;
};

extern const kit::Provider<std::shared_ptr<DeviceSwitching>> deviceSwitchingProvider;

}  // namespace providers
