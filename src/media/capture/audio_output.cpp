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

void AudioOutput::update() {
  const bool isWanted = mixer_->sourceCount() > 0;
  if (isWanted && !stream_)
    kit::spawn(open(), QStringLiteral("[devices] opening the loudspeaker"));
  else if (!isWanted)
    stream_.reset();
}

bool AudioOutput::has(const QString& deviceId) const {
  return hasDevice(server_->devices().speakers, deviceId);
}

QString AudioOutput::present() const { return has(selected_) ? selected_ : QString(); }

kit::Task<> AudioOutput::select(QString deviceId) {
  if (!deviceId.isEmpty() && !has(deviceId))
    throw MediaError("no such loudspeaker", MediaProblem::deviceMissing);
  const auto self = shared_from_this();
  const QString former = std::exchange(selected_, deviceId);
  if (mixer_->sourceCount() == 0) co_return;
  std::exception_ptr failure;
  try {
    co_await open();
    co_return;
  } catch (const MediaError&) {
    failure = std::current_exception();
  }
  if (selected_ == deviceId) selected_ = former;
  update();
  std::rethrow_exception(failure);
}

// The chosen device was plugged in or out, or there is one again. The system's default is followed
// by the sound server.
void AudioOutput::followDevices() {
  if (stream_ && opened_ != present())
    kit::spawn(open(), QStringLiteral("[devices] following the loudspeaker"));
  else
    update();
}

kit::Task<> AudioOutput::open() {
  const auto self = shared_from_this();
  stream_.reset();
  if (server_->devices().speakers.empty()) co_return;  // the meeting goes on silently
  opened_ = present();
  stream_ = std::make_unique<platform::SoundStream>(
      opened_, platform::SoundFormat{soundRate, 2},
      [mixer = mixer_](std::span<int16_t> step, int left) {
        return mixer->read(step.first<2 * soundStep>(), left);
      });
  QObject::connect(stream_.get(), &platform::SoundStream::ended, stream_.get(),
                   [this] { stream_.reset(); });
  const auto opening = stream_->opening();
  if (co_await opening) co_return;
  stream_.reset();
  throw MediaError("the loudspeaker does not open", MediaProblem::deviceBusy);
}

}  // namespace media
