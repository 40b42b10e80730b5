#include "media/capture/audio_output.h"

#include "media/media_types.h"

namespace media {

Tap AudioOutput::play(Feed<AudioFrame>& sound) {
  auto source = std::make_shared<Tap>(mixer_->play(sound));
  update();
  return Tap([weak = weak_from_this(), source] {
    source->end();
    if (const auto self = weak.lock()) self->update();
  });
}

void AudioOutput::select(const QString& deviceId) {
  if (!deviceId.isEmpty() && !hasDevice(server_->devices().speakers, deviceId))
    throw MediaError("no such loudspeaker", MediaProblem::deviceMissing);
  server_->setSpeaker(deviceId);
}

// Without a loudspeaker the meeting goes on silently, until there is one.
void AudioOutput::update() {
  if (mixer_->sourceCount() == 0) return stream_.reset();
  if (stream_ || server_->devices().speakers.empty()) return;
  stream_ = std::make_unique<platform::SoundStream>(
      platform::SoundFormat{soundRate, 2}, [mixer = mixer_](std::span<int16_t> step, int left) {
        return mixer->read(step.first<2 * soundStep>(), left);
      });
  QObject::connect(stream_.get(), &platform::SoundStream::ended, stream_.get(),
                   [this] { stream_.reset(); });
}

}  // namespace media
