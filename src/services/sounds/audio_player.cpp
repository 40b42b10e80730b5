#include "services/sounds/audio_player.h"

#include <stdexcept>

#include <QCoreApplication>
#include <QFile>
#include <QtEndian>

#include "kit/tasks.h"
#include "platform/sound/sound_stream.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

using platform::SoundFormat;

// A sound file of the program: one channel, 16 bits.
struct Sound {
  SoundFormat format;
  std::vector<int16_t> samples;
};

std::shared_ptr<const Sound> readSound(const QString& asset) {
  constexpr qsizetype header = 44;
  QFile file(u":/"_s + asset);
  const QByteArray bytes = file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
  if (bytes.size() <= header || !bytes.startsWith("RIFF"))
    throw std::runtime_error("not a sound that can be played");
  const auto sound = std::make_shared<Sound>();
  sound->format.rate = qFromLittleEndian<qint32>(bytes.constData() + 24);
  sound->samples.resize((bytes.size() - header) / sizeof(int16_t));
  qFromLittleEndian<int16_t>(bytes.constData() + header, sound->samples.size(),
                             sound->samples.data());
  return sound;
}

// One playing of a sound. Its steps are asked for on a thread of the sound server.
class Course {
 public:
  Course(std::shared_ptr<const Sound> sound, bool isLooping, std::function<void()> ended)
      : sound_(std::move(sound)), isLooping_(isLooping), ended_(std::move(ended)) {}

  bool fill(std::span<int16_t> step, int left) {
    for (int16_t& sample : step) {
      if (at_ == sound_->samples.size() && isLooping_) at_ = 0;
      sample = at_ < sound_->samples.size() ? sound_->samples[at_++] : 0;
    }
    if (isLooping_ || at_ < sound_->samples.size()) return true;
    // It has ended once as much silence has followed as the loudspeaker had left.
    if (silence_ < 0) silence_ = left + static_cast<int>(2 * step.size());
    silence_ -= static_cast<int>(step.size());
    if (silence_ <= 0 && ended_) std::exchange(ended_, nullptr)();
    return true;
  }

 private:
  const std::shared_ptr<const Sound> sound_;
  const bool isLooping_;
  std::function<void()> ended_;
  size_t at_ = 0;
  int silence_ = -1;
};

class SoundPlayer final : public AudioPlayer, public std::enable_shared_from_this<SoundPlayer> {
 public:
  ~SoundPlayer() override { stop(); }

  kit::Task<> load(QString asset) override {
    sound_ = readSound(asset);
    co_return;
  }

  void setLooping(bool on) override { isLooping_ = on; }

  kit::Task<> play() override {
    stop();
    const auto ended = ended_;
    const auto end = [weak = weak_from_this(), ended] {
      const auto self = weak.lock();
      if (self && !ended.done()) self->stop();
    };
    const auto course = std::make_shared<Course>(
        sound_, isLooping_, [end] { QMetaObject::invokeMethod(qApp, end, Qt::QueuedConnection); });
    stream_ = std::make_unique<platform::SoundStream>(
        sound_->format,
        [course](std::span<int16_t> step, int left) { return course->fill(step, left); });
    QObject::connect(stream_.get(), &platform::SoundStream::ended, stream_.get(), end);
    co_await ended;
  }

  void stop() override {
    stream_.reset();
    std::exchange(ended_, {}).complete();
  }

 private:
  std::shared_ptr<const Sound> sound_;
  bool isLooping_ = false;
  kit::Completer<> ended_;
  std::unique_ptr<platform::SoundStream> stream_;
};

}  // namespace

const kit::Provider<MakeAudioPlayer> makeAudioPlayerProvider{
    "makeAudioPlayer", [](kit::Ref) -> MakeAudioPlayer {
      return []() -> std::shared_ptr<AudioPlayer> { return std::make_shared<SoundPlayer>(); };
    }};

}  // namespace services
