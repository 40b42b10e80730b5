#include "media/capture/microphone.h"

#include <QAudioSource>

#include "media/capture/devices.h"
#include "media/capture/worker.h"
#include "media/ffi/audio_processor.h"

namespace media {

namespace {

using SoundOutlet = FrameOutlet<AudioFrame>;

// Cuts what the device writes into whole steps.
class StepStream final : public QIODevice {
 public:
  StepStream(std::shared_ptr<SoundOutlet> outlet, std::shared_ptr<ffi::AudioProcessor> processor)
      : outlet_(std::move(outlet)), processor_(std::move(processor)) {
    open(QIODevice::WriteOnly | QIODevice::Unbuffered);
  }

 protected:
  qint64 readData(char*, qint64) override { return -1; }
  qint64 writeData(const char* data, qint64 size) override {
    bytes_.append(data, size);
    constexpr qsizetype stepBytes = soundStep * sizeof(int16_t);
    qsizetype used = 0;
    for (; bytes_.size() - used >= stepBytes; used += stepBytes) {
      const std::span step(reinterpret_cast<int16_t*>(bytes_.data() + used), soundStep);
      processor_->clean(step);
      outlet_->send(step);
    }
    bytes_.remove(0, used);
    return size;
  }

 private:
  QByteArray bytes_;
  std::shared_ptr<SoundOutlet> outlet_;
  std::shared_ptr<ffi::AudioProcessor> processor_;
};

class Microphone final : public AudioCapture {
 public:
  Microphone(MicrophoneOptions options, std::shared_ptr<AudioOutput> output)
      : options_(std::move(options)), output_(std::move(output)) {}
  ~Microphone() override { stop(); }

  QString deviceId() const override { return options_.deviceId; }

  kit::Task<> start(Receiver receiver) override {
    const QAudioDevice device = findInput(options_.deviceId);
    if (device.isNull()) throw MediaError("no such microphone", MediaProblem::deviceMissing);
    outlet_ = std::make_shared<SoundOutlet>(std::move(receiver));
    const auto processor = std::make_shared<ffi::AudioProcessor>(options_);
    if (options_.echoCancellation)
      echo_ = output_->heard().listen(
          [processor](const AudioFrame& played) { processor->hear(played); });
    return thread_.run(
        [this, device, processor, outlet = outlet_] { open(device, processor, outlet); });
  }

  void stop() override {
    if (!outlet_) return;
    outlet_->close();
    outlet_.reset();
    echo_.end();
    thread_.post([this] { close(); });
  }

 private:
  // On the microphone's thread, as is close.
  void open(const QAudioDevice& device, const std::shared_ptr<ffi::AudioProcessor>& processor,
            const std::shared_ptr<SoundOutlet>& outlet) {
    close();
    stream_ = std::make_unique<StepStream>(outlet, processor);
    source_ = std::make_unique<QAudioSource>(device, soundFormat());
    source_->setBufferSize(soundStep * sizeof(int16_t));
    source_->start(stream_.get());
    if (source_->error() != QAudio::NoError) {
      close();
      throw MediaError("the microphone does not open", MediaProblem::deviceBusy);
    }
    QObject::connect(source_.get(), &QAudioSource::stateChanged, source_.get(),
                     [outlet](QAudio::State state) {
                       if (state == QAudio::StoppedState) SoundOutlet::reportEnd(outlet);
                     });
  }
  void close() {
    if (source_) source_->disconnect();
    source_.reset();
    stream_.reset();
  }

  MicrophoneOptions options_;
  std::shared_ptr<AudioOutput> output_;
  std::shared_ptr<SoundOutlet> outlet_;
  Tap echo_;
  std::unique_ptr<StepStream> stream_;
  std::unique_ptr<QAudioSource> source_;
  WorkerThread thread_{QStringLiteral("microphone")};  // last: ends before what it uses
};

}  // namespace

std::unique_ptr<AudioCapture> makeMicrophone(MicrophoneOptions options,
                                             std::shared_ptr<AudioOutput> output) {
  return std::make_unique<Microphone>(std::move(options), std::move(output));
}

}  // namespace media
