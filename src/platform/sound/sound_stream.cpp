#include "platform/sound/sound_stream.h"

#include <algorithm>

#include <QPointer>

#include <pulse/pulseaudio.h>

namespace platform {
namespace {

// A loudspeaker asks for more so often, and has room for so much.
constexpr int requestSteps = 2;
constexpr int storeSteps = 20;

constexpr uint32_t usual = UINT32_MAX;

}  // namespace

SoundStream::SoundStream(QString device, SoundFormat format, Fill fill)
    : device_(std::move(device)), format_(format), fill_(std::move(fill)) {
  server_->add(this);
}

SoundStream::SoundStream(QString device, SoundFormat format, Take take)
    : device_(std::move(device)), format_(format), take_(std::move(take)) {
  server_->add(this);
}

SoundStream::~SoundStream() {
  server_->remove(this);
  opened_.complete(true);  // nobody cares any more
}

void SoundStream::open() {
  if (hasEnded_) return;
  const pa_sample_spec format{PA_SAMPLE_S16NE, static_cast<uint32_t>(format_.rate),
                              static_cast<uint8_t>(format_.channels)};
  stream_ = pa_stream_new(server_->context_, fill_ ? "Playback" : "Recording", &format, nullptr);
  const auto follow = [](pa_stream*, void* self) { static_cast<SoundStream*>(self)->follow(); };
  pa_stream_set_state_callback(stream_, follow, this);
  pa_stream_set_moved_callback(stream_, follow, this);

  const QByteArray name = device_.toUtf8();
  const char* const device = name.isEmpty() ? nullptr : name.constData();
  const auto step = static_cast<uint32_t>(format_.step() * sizeof(int16_t));
  if (fill_) {
    pa_stream_set_write_callback(
        stream_, [](pa_stream*, size_t, void* self) { static_cast<SoundStream*>(self)->play(); },
        this);
    const pa_buffer_attr store{usual, storeSteps * step, requestSteps * step, requestSteps * step,
                               usual};
    pa_stream_connect_playback(stream_, device, &store, PA_STREAM_EARLY_REQUESTS, nullptr, nullptr);
  } else {
    pa_stream_set_read_callback(
        stream_, [](pa_stream*, size_t, void* self) { static_cast<SoundStream*>(self)->record(); },
        this);
    const pa_buffer_attr store{usual, usual, usual, usual, step};
    pa_stream_connect_record(stream_, device, &store, PA_STREAM_ADJUST_LATENCY);
  }
}

void SoundStream::close() {
  if (!stream_) return;
  pa_stream* const former = std::exchange(stream_, nullptr);
  pa_stream_set_state_callback(former, nullptr, nullptr);
  pa_stream_set_moved_callback(former, nullptr, nullptr);
  pa_stream_set_write_callback(former, nullptr, nullptr);
  pa_stream_set_read_callback(former, nullptr, nullptr);
  pa_stream_disconnect(former);
  pa_stream_unref(former);
  samples_.clear();
}

void SoundStream::end() {
  close();
  if (std::exchange(hasEnded_, true)) return;
  const auto tell = [self = QPointer(this), opened = opened_] {
    opened.complete(false);
    if (self) Q_EMIT self->ended();
  };
  QMetaObject::invokeMethod(this, tell, Qt::QueuedConnection);
}

void SoundStream::follow() {
  const auto state = pa_stream_get_state(stream_);
  if (state == PA_STREAM_READY) {
    if (hearsLoudspeaker()) return end();
    QMetaObject::invokeMethod(
        this, [opened = opened_] { opened.complete(true); }, Qt::QueuedConnection);
  } else if (!PA_STREAM_IS_GOOD(state) && server_->isConnected()) {
    server_->isRestarting() ? close() : end();
  }
}

// Without any microphone the server records what its loudspeakers play.
bool SoundStream::hearsLoudspeaker() const {
  return take_ && QByteArrayView(pa_stream_get_device_name(stream_)).endsWith(".monitor");
}

// The server moves streams when their device goes, and often when there is a new default.
void SoundStream::returnTo(const SoundDevices& present) {
  const auto& devices = take_ ? present.microphones : present.speakers;
  const QByteArray chosen = device_.toUtf8();
  if (!stream_ || pa_stream_get_state(stream_) != PA_STREAM_READY ||
      std::ranges::find(devices, device_, &SoundDevice::id) == devices.end() ||
      chosen == pa_stream_get_device_name(stream_))
    return;
  const auto move =
      take_ ? &pa_context_move_source_output_by_name : &pa_context_move_sink_input_by_name;
  pa_operation* const moving =
      move(server_->context_, pa_stream_get_index(stream_), chosen.constData(), nullptr, nullptr);
  if (moving) pa_operation_unref(moving);
}

void SoundStream::play() {
  const size_t writable = pa_stream_writable_size(stream_);
  if (writable == SIZE_MAX) return;
  const size_t store = pa_stream_get_buffer_attr(stream_)->tlength / sizeof(int16_t);
  samples_.resize(format_.step());
  for (size_t room = writable / sizeof(int16_t); room >= samples_.size(); room -= samples_.size()) {
    const size_t left = (store - std::min(store, room)) / format_.channels;
    if (!fill_(samples_, static_cast<int>(left))) return;
    pa_stream_write(stream_, samples_.data(), samples_.size() * sizeof(int16_t), nullptr, 0,
                    PA_SEEK_RELATIVE);
  }
}

void SoundStream::record() {
  const size_t step = format_.step();
  const void* data = nullptr;
  size_t size = 0;
  while (pa_stream_peek(stream_, &data, &size) >= 0 && size > 0) {
    const auto* const now = static_cast<const int16_t*>(data);
    const size_t count = size / sizeof(int16_t);
    if (now)
      samples_.insert(samples_.end(), now, now + count);
    else
      samples_.resize(samples_.size() + count);  // the server has lost some
    pa_stream_drop(stream_);
    size_t used = 0;
    for (; samples_.size() - used >= step; used += step)
      take_(std::span(samples_).subspan(used, step));
    samples_.erase(samples_.begin(), samples_.begin() + static_cast<std::ptrdiff_t>(used));
  }
}

}  // namespace platform
