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

// After that, a microphone whose clock is a little fast would lose sound.
constexpr auto longestHandOver = std::chrono::seconds(1);

// The server's names for what a loudspeaker plays.
constexpr QLatin1StringView monitor(".monitor");
QString monitorOf(const QString& speaker) {
  return speaker.isEmpty() ? QStringLiteral("@DEFAULT_MONITOR@") : speaker + monitor;
}

}  // namespace

SoundStream::SoundStream(SoundFormat format, Fill fill)
    : kind_(Kind::player), format_(format), fill_(std::move(fill)) {
  server_->add(this);
}

SoundStream::SoundStream(QString microphone, SoundFormat format, Take take)
    : kind_(Kind::microphone),
      microphone_(std::move(microphone)),
      format_(format),
      take_(std::move(take)) {
  server_->add(this);
}

SoundStream::SoundStream(SoundFormat format, Take take)
    : kind_(Kind::listener), format_(format), take_(std::move(take)) {
  server_->add(this);
}

SoundStream::~SoundStream() {
  server_->remove(this);
  opened_.complete(true);  // nobody cares any more
}

QString SoundStream::toOpen() const {
  switch (kind_) {
    case Kind::player:
      return hasDevice(server_->known_.speakers, server_->speaker_) ? server_->speaker_ : QString();
    case Kind::microphone:
      return microphone_;
    case Kind::listener:
      return monitorOf(server_->presentSpeaker());
  }
  return {};
}

void SoundStream::open() {
  if (hasEnded_) return;
  const pa_sample_spec format{PA_SAMPLE_S16NE, static_cast<uint32_t>(format_.rate),
                              static_cast<uint8_t>(format_.channels)};
  stream_ =
      pa_stream_new(server_->context_, isPlayed() ? "Playback" : "Recording", &format, nullptr);
  const auto follow = [](pa_stream*, void* self) { static_cast<SoundStream*>(self)->follow(); };
  pa_stream_set_state_callback(stream_, follow, this);
  pa_stream_set_moved_callback(stream_, follow, this);

  tried_ = toOpen();
  const QByteArray name = tried_.toUtf8();
  const char* const device = name.isEmpty() ? nullptr : name.constData();
  const auto step = static_cast<uint32_t>(format_.step() * sizeof(int16_t));
  // Else a stream begins as muted as the program's last one was, for ever.
  const auto flags = [](int more) {
    return static_cast<pa_stream_flags_t>(PA_STREAM_START_UNMUTED | more);
  };
  if (isPlayed()) {
    pa_stream_set_write_callback(
        stream_, [](pa_stream*, size_t, void* self) { static_cast<SoundStream*>(self)->play(); },
        this);
    const pa_buffer_attr store{usual, storeSteps * step, requestSteps * step, requestSteps * step,
                               usual};
    pa_stream_connect_playback(stream_, device, &store, flags(PA_STREAM_EARLY_REQUESTS), nullptr,
                               nullptr);
  } else {
    pa_stream_set_read_callback(
        stream_, [](pa_stream*, size_t, void* self) { static_cast<SoundStream*>(self)->record(); },
        this);
    // What listens to a loudspeaker must never be put on a microphone, and asks for no more haste
    // than what is played there.
    const bool listens = kind_ == Kind::listener;
    const pa_buffer_attr store{usual, usual, usual, usual, listens ? requestSteps * step : step};
    pa_stream_connect_record(stream_, device, &store,
                             flags(PA_STREAM_ADJUST_LATENCY | (listens ? PA_STREAM_DONT_MOVE : 0)));
  }
}

void SoundStream::close() {
  if (!stream_) return;
  pa_stream* const former = std::exchange(stream_, nullptr);
  // One that is still being created cannot be disconnected yet, and would stay open for ever.
  const auto endWhenReady = [](pa_stream* stream, void*) {
    if (pa_stream_get_state(stream) == PA_STREAM_READY) pa_stream_disconnect(stream);
  };
  pa_stream_set_state_callback(former, endWhenReady, nullptr);
  pa_stream_set_moved_callback(former, nullptr, nullptr);
  pa_stream_set_write_callback(former, nullptr, nullptr);
  pa_stream_set_read_callback(former, nullptr, nullptr);
  pa_stream_disconnect(former);
  pa_stream_unref(former);
  samples_.clear();
  isMuted_.reset();
}

void SoundStream::end() {
  close();
  if (kind_ == Kind::listener || std::exchange(hasEnded_, true)) return;
  const auto tell = [self = QPointer(this), opened = opened_] {
    opened.complete(false);
    if (self) Q_EMIT self->ended();
  };
  QMetaObject::invokeMethod(this, tell, Qt::QueuedConnection);
}

void SoundStream::follow() {
  const auto state = pa_stream_get_state(stream_);
  if (state == PA_STREAM_READY) {
    // Without any microphone the server records what its loudspeakers play.
    if (kind_ == Kind::microphone && present().endsWith(monitor)) return end();
    hearsSince_ = std::chrono::steady_clock::now();
    taken_ = 0;
    QMetaObject::invokeMethod(
        this, [opened = opened_] { opened.complete(true); }, Qt::QueuedConnection);
  } else if (!PA_STREAM_IS_GOOD(state) && server_->isConnected()) {
    server_->isRestarting() ? close() : end();
  }
}

// One that did not open is tried again when there are other devices, or another loudspeaker is in
// use: each try is news by itself.
void SoundStream::followSpeaker(bool areDevicesNew) {
  if (kind_ != Kind::listener || (isOpen() && !isReady())) return;
  if (isOpen() ? present() == toOpen() : !areDevicesNew && tried_ == toOpen()) return;
  close();
  open();
}

bool SoundStream::isReady() const {
  return isOpen() && pa_stream_get_state(stream_) == PA_STREAM_READY;
}

bool SoundStream::isListedAs(bool played, uint32_t index) const {
  return kind_ != Kind::listener && isReady() && isPlayed() == played &&
         pa_stream_get_index(stream_) == index;
}

QString SoundStream::present() const {
  return QString::fromUtf8(pa_stream_get_device_name(stream_));
}

void SoundStream::unmute() const {
  pa_operation* const unmuting = pa_context_set_source_output_mute(
      server_->context_, pa_stream_get_index(stream_), 0, nullptr, nullptr);
  if (unmuting) pa_operation_unref(unmuting);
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

// The server keeps a microphone running for a while after its last stream has ended, and hands to
// the next one what it has heard meanwhile: more than there was time for.
size_t SoundStream::heardBefore(size_t count) {
  const std::chrono::duration<double> time = std::chrono::steady_clock::now() - hearsSince_;
  if (kind_ != Kind::microphone || time > longestHandOver) return 0;
  const auto possible = static_cast<size_t>(time.count() * format_.rate) * format_.channels;
  const size_t own = std::min(count, possible - std::min(possible, taken_));
  taken_ += own;
  return count - own;
}

void SoundStream::record() {
  const size_t step = format_.step();
  const void* data = nullptr;
  size_t size = 0;
  while (pa_stream_peek(stream_, &data, &size) >= 0 && size > 0) {
    const auto* const now = static_cast<const int16_t*>(data);
    const size_t count = size / sizeof(int16_t);
    const size_t older = heardBefore(count);
    if (now)
      samples_.insert(samples_.end(), now + older, now + count);
    else
      samples_.resize(samples_.size() + count - older);  // the server has lost some
    pa_stream_drop(stream_);
    size_t used = 0;
    for (; samples_.size() - used >= step; used += step)
      take_(std::span(samples_).subspan(used, step));
    samples_.erase(samples_.begin(), samples_.begin() + static_cast<std::ptrdiff_t>(used));
  }
}

}  // namespace platform
