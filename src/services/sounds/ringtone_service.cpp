#include "services/sounds/ringtone_service.h"

#include "kit/log.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {
const QString asset = u"assets/sounds/ringtone.wav"_s;
}

void RingtoneService::start(bool soundEnabled) {
  stop();
  if (!soundEnabled) return;
  if (!player_) player_ = makePlayer_();
  ring(player_, generation_.current()).detach();
}

void RingtoneService::stop() {
  generation_.next();
  if (player_) player_->stop();
}

kit::Task<> RingtoneService::ring(std::shared_ptr<AudioPlayer> player,
                                  kit::Generation::Token token) {
  try {
    co_await player->load(asset);
    if (!token.current()) co_return;
    player->setLooping(true);
    co_await player->play();
  } catch (...) {
    kit::logWarning(u"RingtoneService: could not play "_s + asset + u": "_s +
                    kit::currentErrorText());
  }
}

const kit::Provider<std::shared_ptr<RingtoneService>> ringtoneServiceProvider{
    "ringtoneService", [](kit::Ref ref) {
      return std::make_shared<RingtoneService>(ref.read(makeAudioPlayerProvider));
    }};

}  // namespace services
