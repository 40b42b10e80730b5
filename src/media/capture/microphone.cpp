#include "media/capture/microphone.h"

#include "media/capture/worker.h"
#include "media/ffi/audio_processor.h"
#include "platform/sound/sound_stream.h"

namespace media {

namespace {

using SoundOutlet = FrameOutlet<AudioFrame>;
constexpr platform::SoundFormat voiceFormat{soundRate, 1};

class Microphone final : public AudioCapture {
 public:
  explicit Microphone(MicrophoneOptions options) : options_(std::move(options)) {}
  ~Microphone() override { stop(); }

  QString deviceId() const override { return options_.deviceId; }

  kit::Task<> start(Receiver receiver) override {
    if (!isThere()) throw MediaError("no such microphone", MediaProblem::deviceMissing);
    const auto outlet = outlet_ = std::make_shared<SoundOutlet>(std::move(receiver));
    // The devices open anew each time: what knows the former echo lets the next one pass.
    MicrophoneOptions cleaning = options_;
    cleaning.autoGainControl = false;
    const auto cleaner = std::make_shared<ffi::AudioProcessor>(cleaning);
    if (options_.echoCancellation)
      loudspeaker_ = std::make_unique<platform::SoundStream>(
          voiceFormat, [cleaner](std::span<int16_t> played) { cleaner->hear(played); });
    stream_ = std::make_unique<platform::SoundStream>(
        options_.deviceId, voiceFormat,
        [cleaner, leveller = leveller_, outlet](std::span<int16_t> step) {
          cleaner->clean(step);
          leveller->clean(step);
          outlet->send(step);
        });
    const auto isRunning = std::make_shared<bool>(false);
    QObject::connect(stream_.get(), &platform::SoundStream::ended, stream_.get(),
                     [outlet, isRunning] {
                       if (*isRunning) SoundOutlet::reportEnd(outlet);
                     });
    const auto opening = stream_->opening();
    if (!co_await opening)
      throw MediaError("the microphone does not open", MediaProblem::deviceBusy);
    *isRunning = true;
  }

  void stop() override {
    if (!outlet_) return;
    outlet_->close();
    outlet_.reset();
    loudspeaker_.reset();
    stream_.reset();
  }

 private:
  bool isThere() const {
    const auto there = server_->devices().microphones;
    return options_.deviceId.isEmpty() ? !there.empty() : hasDevice(there, options_.deviceId);
  }

  static MicrophoneOptions onlyLevelling(const MicrophoneOptions& options) {
    return {.noiseSuppression = false,
            .echoCancellation = false,
            .autoGainControl = options.autoGainControl,
            .highPassFilter = false};
  }

  const MicrophoneOptions options_;
  const std::shared_ptr<platform::SoundServer> server_ = platform::SoundServer::shared();
  std::shared_ptr<SoundOutlet> outlet_;
  // Kept over a mute: it needs seconds to learn how loud somebody speaks.
  const std::shared_ptr<ffi::AudioProcessor> leveller_ =
      std::make_shared<ffi::AudioProcessor>(onlyLevelling(options_));
  std::unique_ptr<platform::SoundStream> loudspeaker_;  // whose echo is removed
  std::unique_ptr<platform::SoundStream> stream_;
};

}  // namespace

std::unique_ptr<AudioCapture> makeMicrophone(MicrophoneOptions options) {
  return std::make_unique<Microphone>(std::move(options));
}

}  // namespace media
