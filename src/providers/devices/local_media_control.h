// The user's camera and microphone in the room, and how they are turned on and off.
#pragma once

#include "providers/devices/own_camera.h"
#include "providers/devices/own_microphone.h"
#include "providers/devices/room_companion.h"

namespace providers {

class LocalMediaControl final : public RoomCompanion,
                                public std::enable_shared_from_this<LocalMediaControl> {
 public:
  explicit LocalMediaControl(kit::Ref ref);

  // By the user's own hand. The last call counts, also while a device is still being opened, the
  // room joined or brought back. See OwnDevice::turn for what fails. A microphone that takes too
  // long just stays off.
  kit::Task<> setCameraEnabled(bool enabled);
  kit::Task<> setMicrophoneEnabled(bool enabled);
  // The other way round than its button shows.
  kit::Task<> toggleCamera();
  kit::Task<> toggleMicrophone();
  kit::Instant lastPress() const { return lastPress_; }  // of these
  // The user has been away for so long that he does not expect to be seen and heard.
  void fallSilent();

  // A muted microphone takes the mode on when it is turned on. A failure brings the old mode back.
  kit::Task<> setMicMode(MicMode mode);

  const std::shared_ptr<OwnCamera> camera;
  const std::shared_ptr<OwnMicrophone> microphone;

  void joining() override;
  kit::Task<> connected(std::shared_ptr<media::MediaRoom> room) override;
  void happened(const media::RoomEvent& event) override;
  void ended() override;

 private:
  bool press(media::TrackSource source);

  kit::Ref ref_;
  kit::Instant lastPress_;
  kit::Subscription mutedReplaced_;
};

extern const kit::Provider<std::shared_ptr<LocalMediaControl>> localMediaControlProvider;

}  // namespace providers
