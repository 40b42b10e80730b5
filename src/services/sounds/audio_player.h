// Plays one of the program's own sounds.
#pragma once

#include <functional>
#include <memory>

#include "kit/state/container.h"
#include "kit/task.h"

namespace services {

class AudioPlayer {
 public:
  virtual ~AudioPlayer() = default;

  // Loads an asset ("assets/sounds/….wav"); throws when it cannot be played.
  virtual kit::Task<> load(QString asset) = 0;
  virtual void setLooping(bool on) = 0;
  // From the beginning. Ends when the sound has ended or was stopped; without an audio device at
  // once, in silence.
  virtual kit::Task<> play() = 0;
  virtual void stop() = 0;
};

using MakeAudioPlayer = std::function<std::shared_ptr<AudioPlayer>()>;

extern const kit::Provider<MakeAudioPlayer> makeAudioPlayerProvider;

}  // namespace services
