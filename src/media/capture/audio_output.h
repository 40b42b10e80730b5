// Plays the sound of all rooms on one device, which is open only while there is something to play.
#pragma once

#include <memory>

#include <QString>

#include "kit/task.h"
#include "media/capture/sound_mixer.h"
#include "platform/sound/sound_stream.h"

namespace media {

class AudioOutput : public std::enable_shared_from_this<AudioOutput> {
 public:
  Tap play(Feed<AudioFrame>& sound);
  // What really goes to the loudspeaker: the reference for echo cancellation.
  Feed<AudioFrame>& heard() { return mixer_->heard(); }

  // Empty: the system default, also when that changes. Fails when there is no such device.
  kit::Task<> select(QString deviceId);
  void followDevices();

 private:
  kit::Task<> open();
  void update();
  bool has(const QString& deviceId) const;
  QString present() const;  // the selected device as long as it is there

  // Keeps the list of devices up to date also while nothing plays.
  const std::shared_ptr<platform::SoundServer> server_ = platform::SoundServer::shared();
  const std::shared_ptr<SoundMixer> mixer_ = std::make_shared<SoundMixer>();
  QString selected_;
  QString opened_;
  std::unique_ptr<platform::SoundStream> stream_;
};

}  // namespace media
