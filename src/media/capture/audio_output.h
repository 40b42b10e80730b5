// Plays the sound of all rooms on one device, which is open only while there is something to play.
#pragma once

#include <memory>

#include <QString>

#include "media/capture/sound_mixer.h"
#include "platform/sound/sound_stream.h"

namespace media {

class AudioOutput : public std::enable_shared_from_this<AudioOutput> {
 public:
  Tap play(Feed<AudioFrame>& sound);

  // For all that the program plays. Empty: the system default, also when that changes. Fails when
  // there is no such device.
  void select(const QString& deviceId);
  // After devices have come or gone.
  void update();

 private:
  // Keeps the list of devices up to date also while nothing plays.
  const std::shared_ptr<platform::SoundServer> server_ = platform::SoundServer::shared();
  const std::shared_ptr<SoundMixer> mixer_ = std::make_shared<SoundMixer>();
  std::unique_ptr<platform::SoundStream> stream_;
};

}  // namespace media
