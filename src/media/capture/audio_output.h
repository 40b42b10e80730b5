// Plays the sound of all rooms on one device, which is open only while there is something to play.
#pragma once

#include <memory>

#include <QString>

#include "kit/task.h"
#include "media/capture/sound_mixer.h"

namespace media {

class AudioOutput : public std::enable_shared_from_this<AudioOutput> {
 public:
  AudioOutput();
  ~AudioOutput();

  Tap play(Feed<AudioFrame>& sound);
  // What really goes to the loudspeaker: the reference for echo cancellation.
  Feed<AudioFrame>& heard() { return mixer_->heard(); }

  // Empty: the system default, also when that changes. Fails when there is no such device.
  kit::Task<> select(QString deviceId);
  void followDevices();

 private:
  class Player;

  kit::Task<> reopen();
  void update();

  std::shared_ptr<SoundMixer> mixer_ = std::make_shared<SoundMixer>();
  std::unique_ptr<Player> player_;
  QString selected_;
};

}  // namespace media
