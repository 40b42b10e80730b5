// The short sounds of the interface. A sound that cannot be played is logged, never an error, and
// one that plays already several times over is not begun again.
#pragma once

#include <map>

#include "kit/tasks.h"
#include "services/sounds/audio_player.h"

namespace services {

class UiSoundService {
 public:
  explicit UiSoundService(MakeAudioPlayer makePlayer) : makePlayer_(std::move(makePlayer)) {}

  // Each may be awaited; it ends with the sound.
  kit::Task<> playHandRaise() { return play(QStringLiteral("assets/sounds/hand_raise.wav")); }
  kit::Task<> playRecordingOn() { return play(QStringLiteral("assets/sounds/recording_on.wav")); }
  kit::Task<> playNotification() { return play(QStringLiteral("assets/sounds/notification.wav")); }

 private:
  using Player = std::shared_ptr<AudioPlayer>;
  struct Sound {
    kit::Completer<Player> loaded;
    std::shared_ptr<int> playing = std::make_shared<int>(0);
  };

  static kit::Task<> load(Player player, QString asset, kit::Completer<Player> loaded);
  kit::Task<> play(QString asset);

  MakeAudioPlayer makePlayer_;
  // One load for each asset, also of those that failed: they have no player.
  std::map<QString, Sound> sounds_;
};

extern const kit::Provider<std::shared_ptr<UiSoundService>> uiSoundServiceProvider;

}  // namespace services
