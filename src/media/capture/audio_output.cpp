#include "media/capture/audio_output.h"

#include <cstring>

#include <QAudioDevice>
#include <QAudioSink>
#include <QMediaDevices>

#include "media/capture/devices.h"
#include "media/capture/worker.h"
#include "media/media_types.h"

namespace media {

namespace {

// The device pulls any number of bytes; the mixer gives whole steps.
class MixerStream final : public QIODevice {
 public:
  explicit MixerStream(std::shared_ptr<SoundMixer> mixer) : mixer_(std::move(mixer)) {
    // A buffer of Qt's would ask for more at a time than the mixer has.
    open(QIODevice::ReadOnly | QIODevice::Unbuffered);
  }
  bool isSequential() const override { return true; }
  qint64 bytesAvailable() const override { return sizeof(step_) + QIODevice::bytesAvailable(); }

 protected:
  qint64 readData(char* data, qint64 size) override {
    for (qint64 done = 0; done < size;) {
      if (used_ == sizeof(step_)) {
        mixer_->read(step_);
        used_ = 0;
      }
      const auto count = std::min<qint64>(size - done, sizeof(step_) - used_);
      std::memcpy(data + done, reinterpret_cast<const char*>(step_.data()) + used_, count);
      used_ += count;
      done += count;
    }
    return size;
  }
  qint64 writeData(const char*, qint64) override { return -1; }

 private:
  std::shared_ptr<SoundMixer> mixer_;
  std::array<int16_t, soundStep> step_{};
  size_t used_ = sizeof(step_);
};

}  // namespace

// Lives partly on its own thread, so that a busy application does not make the sound stutter.
class AudioOutput::Player {
 public:
  ~Player() {
    thread_.post([this] { close(); });
  }

  kit::Task<> play(std::shared_ptr<SoundMixer> mixer, QAudioDevice device) {
    id_ = device.id();
    playing_ = true;
    return thread_.run([this, mixer, device] {
      close();
      stream_ = std::make_unique<MixerStream>(mixer);
      sink_ = std::make_unique<QAudioSink>(device, soundFormat());
      sink_->setBufferSize(20 * soundStep * sizeof(int16_t));  // with less, a busy machine stutters
      sink_->start(stream_.get());
      if (sink_->error() == QAudio::OpenError) {
        close();
        throw MediaError("the loudspeaker does not open", MediaProblem::deviceBusy);
      }
    });
  }
  void stop() {
    playing_ = false;
    thread_.post([this] { close(); });
  }
  bool isPlaying() const { return playing_; }
  const QByteArray& deviceId() const { return id_; }

 private:
  void close() {
    // Qt's sink serves events while it is destroyed; one that still plays would ask a stream that
    // is gone already, which ends the program.
    if (sink_) sink_->stop();
    sink_.reset();
    stream_.reset();
  }

  QByteArray id_;
  bool playing_ = false;
  std::unique_ptr<MixerStream> stream_;
  std::unique_ptr<QAudioSink> sink_;
  WorkerThread thread_{QStringLiteral("loudspeaker")};  // last: ends before what it uses
};

AudioOutput::AudioOutput() : player_(std::make_unique<Player>()) {}
AudioOutput::~AudioOutput() = default;

Tap AudioOutput::play(Feed<AudioFrame>& sound) {
  auto source = std::make_shared<Tap>(mixer_->play(sound));
  update();
  return Tap([weak = weak_from_this(), source] {
    source->end();
    if (const auto self = weak.lock()) self->update();
  });
}

void AudioOutput::update() {
  const bool wanted = mixer_->sourceCount() > 0;
  if (wanted && !player_->isPlaying())
    kit::spawn(reopen(), QStringLiteral("[devices] opening the loudspeaker"));
  else if (!wanted && player_->isPlaying())
    player_->stop();
}

kit::Task<> AudioOutput::select(QString deviceId) {
  if (!deviceId.isEmpty() && findOutput(deviceId).isNull())
    throw MediaError("no such loudspeaker", MediaProblem::deviceMissing);
  const auto self = shared_from_this();
  const QString former = std::exchange(selected_, deviceId);
  if (!player_->isPlaying()) co_return;
  std::exception_ptr failure;
  try {
    co_await reopen();
    co_return;
  } catch (const MediaError&) {
    failure = std::current_exception();
  }
  if (selected_ == deviceId) selected_ = former;
  update();
  std::rethrow_exception(failure);
}

// A device was plugged in or out, or the system has a new default.
void AudioOutput::followDevices() {
  const QAudioDevice device = findOutput(selected_);
  if (player_->isPlaying() && device.id() != player_->deviceId())
    kit::spawn(reopen(), QStringLiteral("[devices] following the loudspeaker"));
  else
    update();
}

kit::Task<> AudioOutput::reopen() {
  const auto self = shared_from_this();
  QAudioDevice device = findOutput(selected_);
  if (device.isNull()) device = QMediaDevices::defaultAudioOutput();
  if (device.isNull()) {
    player_->stop();  // no loudspeaker at all: the meeting goes on silently
    co_return;
  }
  std::exception_ptr failure;
  try {
    co_await player_->play(mixer_, device);
  } catch (...) {
    failure = std::current_exception();
  }
  if (!failure) co_return;
  player_->stop();
  std::rethrow_exception(failure);
}

}  // namespace media
