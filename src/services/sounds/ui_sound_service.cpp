#include "services/sounds/ui_sound_service.h"

#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace services {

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
  const auto [place, isNew] = players_.try_emplace(asset);
  const kit::Completer<Player> loaded = place->second;
  if (isNew) load(makePlayer_(), asset, loaded).detach();
  const Player player = co_await loaded;
  if (!player) co_return;
  try {
    co_await player->play();
  } catch (...) {
    kit::logWarning(u"UiSoundService: play "_s + asset + u" failed: "_s + kit::currentErrorText());
  }
}

const kit::Provider<std::shared_ptr<UiSoundService>> uiSoundServiceProvider{
    "uiSoundService", [](kit::Ref ref) {
      return std::make_shared<UiSoundService>(ref.read(makeAudioPlayerProvider));
    }};

}  // namespace services
