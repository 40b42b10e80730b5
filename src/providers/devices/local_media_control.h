// Turns the user's camera and microphone in the room on and off.
#pragma once

#include <set>

#include "kit/clock.h"
#include "providers/devices/camera_background.h"
#include "providers/devices/device_queue.h"
#include "providers/devices/room_companion.h"
#include "providers/devices/room_media_values.h"
#include "services/media/camera_watchdog.h"
#include "services/media/local_tracks.h"

namespace providers {

class LocalMediaControl final : public RoomCompanion,
                                public std::enable_shared_from_this<LocalMediaControl> {
 public:
  explicit LocalMediaControl(kit::Ref ref);

  // While a room is being joined these only note the wish, and the last one decides what is sent.
  // Outside of a room, turning on fails with "LiveKit room is not connected", and with NotAllowed
  // when the host forbids it. A camera that takes too long fails with kit::TimedOut; a microphone
  // just stays as it was.
  kit::Task<> setCameraEnabled(bool enabled);
  // Opens a camera again that has gone although the user wants it.
  kit::Task<> restoreCamera();
  kit::Task<> setMicrophoneEnabled(bool enabled);
  // These do nothing while such a device is being switched.
  kit::Task<> toggleCamera();
  kit::Task<> toggleMicrophone();

  // A muted microphone takes the mode on when it is turned on. A failure brings the old mode back.
  kit::Task<> setMicMode(MicMode mode);

  // --- For those who replace and repair devices ---

  using Open = services::LocalTracks::Open;
  using Operation = DeviceQueue::Operation;
  kit::Task<> runCameraOp(Operation operation);
  kit::Task<> runMicOp(Operation operation);
  bool isCameraBusy() const { return camera_->isBusy(); }
  bool isMicrophoneBusy() const { return microphone_->isBusy(); }
  // Makes sure that the room knows whether the microphone is muted.
  void checkMuteSignal();

  // Inside an operation: publish the chosen device anew.
  kit::Task<> publishCamera(bool muted);
  kit::Task<> publishMicrophone(bool muted);
  // How the chosen devices are opened.
  Open cameraOpener() const;
  Open microphoneOpener(MicMode mode) const;
  Open defaultMicrophoneOpener(MicMode mode) const;  // the system's
  // A camera that shows nothing in its full size is opened in a smaller one, until another is
  // chosen.
  void expectFullCamera() { useSmallCamera(false); }
  void setAppliedMode(MicMode mode) { appliedMode_ = mode; }

  // From the beginning of a join on, wishes wait until the join asks for them, each device's once.
  void beginJoin(DeviceWishes wishes);
  bool takeWish(media::TrackSource source);
  // The device is in the room, or will not come.
  void endJoin(media::TrackSource source);
  void setWish(media::TrackSource source, bool wanted);
  // What the user wants, whatever has become of the camera.
  bool isCameraWanted() const { return wishes_.camera; }
  // The microphone was on and has left the room by itself.
  bool isMicrophoneLost() const;
  bool wasMicrophoneOn() const { return microphoneWasOn_; }
  void forgetMicrophone() { microphoneWasOn_ = false; }

  void happened(const media::RoomEvent& event) override;
  void ended() override;

 private:
  using Source = media::TrackSource;

  void tellWishes();
  kit::Task<> fulfil(Source source, kit::Task<> operation);

  kit::Task<> turnCamera(bool on);
  void watchCamera();
  void cameraIsSilent();
  kit::Task<> replaceSilentCamera(services::LocalTracks::Track silent);
  void useSmallCamera(bool small);
  kit::Task<> turnMicrophone(bool on);
  kit::Task<> changeMode();
  Open opener(media::MicrophoneOptions options) const;
  void enforceRights();
  void showBusy(bool DeviceOpState::*kind, bool busy);

  kit::Ref ref_;
  std::shared_ptr<kit::Clock> clock_;
  std::shared_ptr<services::LiveKitService> service_;
  std::shared_ptr<services::LocalTracks> tracks_;
  std::shared_ptr<DeviceQueue> camera_;
  std::shared_ptr<DeviceQueue> microphone_;
  kit::Timer muteCheck_;

  services::CameraWatchdog watchdog_;
  DeviceWishes wishes_;
  std::set<Source> joining_;  // whose wishes wait
  std::set<Source> coming_;   // what the join has still to bring
  bool smallCamera_ = false;
  bool microphoneWasOn_ = false;
  std::optional<MicMode> appliedMode_;  // of the published microphone
};

extern const kit::Provider<std::shared_ptr<LocalMediaControl>> localMediaControlProvider;

}  // namespace providers
