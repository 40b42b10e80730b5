#include "services/sounds/audio_player.h"

#include <stdexcept>

#include <QAudioDevice>
#include <QMediaDevices>
#include <QSoundEffect>

#include "kit/tasks.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

using ChosenOutput = std::function<QByteArray()>;

QAudioDevice outputWithId(const QByteArray& id) {
  if (!id.isEmpty()) {
    for (const QAudioDevice& device : QMediaDevices::audioOutputs())
      if (device.id() == id) return device;
  }
  return QMediaDevices::defaultAudioOutput();
}

class EffectPlayer final : public AudioPlayer {
 public:
  explicit EffectPlayer(ChosenOutput chosen) : chosen_(std::move(chosen)) {
    QObject::connect(&effect_, &QSoundEffect::statusChanged, &effect_, [this] { settle(); });
    QObject::connect(&effect_, &QSoundEffect::playingChanged, &effect_, [this] {
      if (!effect_.isPlaying()) ended_.complete();
    });
  }

  kit::Task<> load(QString asset) override {
    if (loaded_.done()) loaded_ = {};
    effect_.setSource(QUrl(u"qrc:/"_s + asset));
    settle();
    const auto loaded = loaded_;
    co_await loaded;
  }

  void setLooping(bool on) override { effect_.setLoopCount(on ? QSoundEffect::Infinite : 1); }

  kit::Task<> play() override {
    const QAudioDevice device = outputWithId(chosen_());
    if (device.isNull()) co_return;
    stop();
    if (effect_.audioDevice() != device) effect_.setAudioDevice(device);
    ended_.complete();
    ended_ = {};
    effect_.play();
    if (!effect_.isPlaying()) co_return;
    const auto ended = ended_;
    co_await ended;
  }

  void stop() override { effect_.stop(); }

 private:
  void settle() {
    if (effect_.status() == QSoundEffect::Ready) loaded_.complete();
    if (effect_.status() == QSoundEffect::Error)
      loaded_.fail(std::runtime_error("not a sound that can be played"));
  }

  const ChosenOutput chosen_;
  kit::Completer<> loaded_;
  kit::Completer<> ended_;
  QSoundEffect effect_;  // Tells the others of its end, so it goes first.
};

}  // namespace

const kit::Provider<MakeAudioPlayer> makeAudioPlayerProvider{
    "makeAudioPlayer", [](kit::Ref ref) -> MakeAudioPlayer {
      return [ref]() -> std::shared_ptr<AudioPlayer> {
        return std::make_shared<EffectPlayer>(
            [ref] { return ref.alive() ? ref.read(soundOutputProvider) : QByteArray(); });
      };
    }};

const kit::Cell<QByteArray> soundOutputProvider{"soundOutput"};

}  // namespace services
