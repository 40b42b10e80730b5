// The tone of an incoming ring, repeated until it is stopped.
#pragma once

#include "kit/tasks.h"
#include "services/sounds/audio_player.h"

namespace services {

class RingtoneService {
 public:
  explicit RingtoneService(MakeAudioPlayer makePlayer) : makePlayer_(std::move(makePlayer)) {}
  ~RingtoneService() { stop(); }

  // Takes the place of an earlier ring; silent when the sound is not enabled.
  void start(bool soundEnabled);
  void stop();

 private:
  static kit::Task<> ring(std::shared_ptr<AudioPlayer> player, kit::Generation::Token token);

  MakeAudioPlayer makePlayer_;
  std::shared_ptr<AudioPlayer> player_;
  kit::Generation generation_;
};

extern const kit::Provider<std::shared_ptr<RingtoneService>> ringtoneServiceProvider;

}  // namespace services
