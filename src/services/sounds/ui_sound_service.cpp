#include "services/sounds/ui_sound_service.h"

#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

constexpr int atOnce = 3;

}  // namespace

kit::Task<> UiSoundService::load(Player player, QString asset, kit::Completer<Player> loaded) {
  try {
    co_await player->load(asset);
  } catch (...) {
    kit::logWarning(u"UiSoundService: failed to load "_s + asset + u": "_s +
                    kit::currentErrorText());
    player = nullptr;
  }
  loaded.complete(std::move(player));
}

kit::Task<> UiSoundService::play(QString asset) {
  const auto [place, isNew] = sounds_.try_emplace(asset);
  const Sound sound = place->second;
  if (*sound.playing >= atOnce) co_return;
  ++*sound.playing;
  if (isNew) load(makePlayer_(), asset, sound.loaded).detach();
  const Player player = co_await sound.loaded;
  try {
    if (player) co_await player->play();
  } catch (...) {
    kit::logWarning(u"UiSoundService: play "_s + asset + u" failed: "_s + kit::currentErrorText());
  }
  --*sound.playing;
}

const kit::Provider<std::shared_ptr<UiSoundService>> uiSoundServiceProvider{
    "uiSoundService", [](kit::Ref ref) {
      return std::make_shared<UiSoundService>(ref.read(makeAudioPlayerProvider));
    }};

}  // namespace services
