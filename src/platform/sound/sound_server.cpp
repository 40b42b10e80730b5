#include "platform/sound/sound_server.h"

#include <algorithm>
#include <span>

#include <QCoreApplication>

#include <pulse/pulseaudio.h>

#include "platform/sound/process_family.h"
#include "platform/sound/sound_stream.h"

using namespace std::chrono_literals;

namespace platform {
namespace {

constexpr auto restartTime = 5s;
constexpr auto firstAnswerTime = 1s;
constexpr std::chrono::milliseconds pause = 200ms;   // between two tries during a restart
constexpr std::chrono::milliseconds longPause = 1s;  // while there is no server

template <typename Info>
SoundDevice deviceOf(const Info& info, const QString& defaultId) {
  const QString id = QString::fromUtf8(info.name);
  return {id, QString::fromUtf8(info.description), id == defaultId, info.mute != 0, info.index};
}

// A computer may have a device for each of its jacks. One with nothing plugged in is no device,
// unless the system uses it all the same. Some jacks never notice a plug: when the system has found
// no microphone, and hears a loudspeaker instead, all of them count.
template <typename Info>
bool isUsable(const Info& info, const QString& defaultId) {
  const std::span ports(info.ports, info.n_ports);
  const auto isPluggedIn = [](const auto* port) { return port->available != PA_PORT_AVAILABLE_NO; };
  return ports.empty() || std::ranges::any_of(ports, isPluggedIn) ||
         QString::fromUtf8(info.name) == defaultId ||
         defaultId.endsWith(QLatin1StringView(".monitor"));
}

bool hasAll(const std::vector<SoundDevice>& now, const std::vector<SoundDevice>& before) {
  return std::ranges::all_of(before, [&](const auto& one) { return hasDevice(now, one.id); });
}

bool isOurs(const pa_proplist* properties) {
  const char* const process = pa_proplist_gets(properties, PA_PROP_APPLICATION_PROCESS_ID);
  return process && isInOwnFamily(QByteArray(process).toInt());
}

void forget(pa_operation* operation) {
  if (operation) pa_operation_unref(operation);
}

}  // namespace

bool hasDevice(const std::vector<SoundDevice>& list, const QString& id) {
  return std::ranges::find(list, id, &SoundDevice::id) != list.end();
}

SoundServer::Lock::Lock(pa_threaded_mainloop* loop) : loop_(loop) {
  pa_threaded_mainloop_lock(loop_);
}
SoundServer::Lock::~Lock() { pa_threaded_mainloop_unlock(loop_); }

std::shared_ptr<SoundServer> SoundServer::shared() {
  static std::weak_ptr<SoundServer> present;
  auto server = present.lock();
  if (!server) present = server = std::shared_ptr<SoundServer>(new SoundServer);
  return server;
}

SoundServer::SoundServer() : loop_(pa_threaded_mainloop_new()) {
  connect(&tending_, &QTimer::timeout, this, [this] {
    const Lock lock(loop_);
    tend();
  });
  pa_threaded_mainloop_start(loop_);
  const Lock lock(loop_);
  connectAnew();
}

SoundServer::~SoundServer() {
  {
    const Lock lock(loop_);
    disconnectNow();
  }
  pa_threaded_mainloop_stop(loop_);
  pa_threaded_mainloop_free(loop_);
}

// --- Connection ---

bool SoundServer::isConnected() const {
  return context_ && pa_context_get_state(context_) == PA_CONTEXT_READY;
}

void SoundServer::connectAnew() {
  disconnectNow();
  context_ = pa_context_new(pa_threaded_mainloop_get_api(loop_),
                            QCoreApplication::applicationName().toUtf8());
  pa_context_set_state_callback(
      context_,
      [](pa_context*, void* self) { static_cast<SoundServer*>(self)->followConnection(); }, this);
  // Starting a server is tried at first, but not for ever.
  const bool mayStart = !hasAnswered_ || isRestarting();
  pa_context_connect(context_, nullptr, mayStart ? PA_CONTEXT_NOFLAGS : PA_CONTEXT_NOAUTOSPAWN,
                     nullptr);
  followConnection();
}

void SoundServer::disconnectNow() {
  for (SoundStream* const stream : streams_) stream->close();
  placed_.clear();
  isLooking_ = looksAgain_ = false;
  if (!context_) return;
  pa_context_set_state_callback(context_, nullptr, nullptr);
  pa_context_set_subscribe_callback(context_, nullptr, nullptr);
  pa_context_disconnect(context_);
  pa_context_unref(std::exchange(context_, nullptr));
}

void SoundServer::followConnection() {
  const auto state = pa_context_get_state(context_);
  if (state == PA_CONTEXT_READY) {
    wasConnected_ = true;
    pa_context_set_subscribe_callback(
        context_,
        [](pa_context*, pa_subscription_event_type_t, uint32_t, void* self) {
          static_cast<SoundServer*>(self)->look();
        },
        this);
    constexpr auto changes = PA_SUBSCRIPTION_MASK_SINK | PA_SUBSCRIPTION_MASK_SOURCE |
                             PA_SUBSCRIPTION_MASK_SINK_INPUT | PA_SUBSCRIPTION_MASK_SOURCE_OUTPUT |
                             PA_SUBSCRIPTION_MASK_SERVER | PA_SUBSCRIPTION_MASK_CARD;
    forget(pa_context_subscribe(context_, static_cast<pa_subscription_mask_t>(changes), nullptr,
                                nullptr));
    look();
    for (SoundStream* const stream : streams_) stream->open();
  } else if (!PA_CONTEXT_IS_GOOD(state)) {
    if (std::exchange(wasConnected_, false)) restartEnds_ = Clock::now() + restartTime;
    hasAnswered_ = true;
    pa_threaded_mainloop_signal(loop_, 0);
    const bool isOver = !isRestarting();
    for (SoundStream* const stream : streams_)
      if (isOver) stream->end();
    QMetaObject::invokeMethod(this, [=, this] { tending_.start(isOver ? longPause : pause); });
  }
}

// Every moment during a restart, and at its end.
void SoundServer::tend() {
  if (!context_ || !PA_CONTEXT_IS_GOOD(pa_context_get_state(context_))) connectAnew();
  const bool isOver = !isRestarting();
  for (SoundStream* const stream : streams_) {
    if (stream->isOpen()) continue;
    if (isOver)
      stream->end();
    else if (isConnected())
      stream->open();
  }
  if (!isOver) return;
  if (isConnected()) {
    tending_.stop();
    look();
  } else {
    tending_.start(longPause);
    publish({});
  }
}

void SoundServer::add(SoundStream* stream) {
  const Lock lock(loop_);
  streams_.push_back(stream);
  if (isConnected())
    stream->open();
  else if (!isRestarting() && hasAnswered_)
    stream->end();
}

void SoundServer::remove(SoundStream* stream) {
  const Lock lock(loop_);
  stream->close();
  std::erase(streams_, stream);
}

// --- Devices ---

SoundDevices SoundServer::devices() {
  const Lock lock(loop_);
  if (!hasAnswered_) {
    const auto giveUp = [](pa_mainloop_api*, pa_time_event*, const timeval*, void* self) {
      static_cast<SoundServer*>(self)->hasAnswered_ = true;
      pa_threaded_mainloop_signal(static_cast<SoundServer*>(self)->loop_, 0);
    };
    const auto limit = std::chrono::microseconds(firstAnswerTime).count();
    pa_time_event* const end =
        pa_context_rttime_new(context_, pa_rtclock_now() + limit, giveUp, this);
    while (!hasAnswered_) pa_threaded_mainloop_wait(loop_);
    pa_threaded_mainloop_get_api(loop_)->time_free(end);
  }
  return known_;
}

// Asks for one thing after the other, and is answered in the same order.
void SoundServer::look() {
  if (std::exchange(isLooking_, true)) {
    looksAgain_ = true;
    return;
  }
  found_ = {};
  forget(pa_context_get_server_info(
      context_,
      [](pa_context*, const pa_server_info* info, void* self) {
        if (!info) return;
        auto* const server = static_cast<SoundServer*>(self);
        server->defaultSpeaker_ = QString::fromUtf8(info->default_sink_name);
        server->defaultMicrophone_ = QString::fromUtf8(info->default_source_name);
      },
      this));
  forget(pa_context_get_sink_info_list(
      context_,
      [](pa_context*, const pa_sink_info* info, int end, void* self) {
        auto* const server = static_cast<SoundServer*>(self);
        if (!end && isUsable(*info, server->defaultSpeaker_))
          server->found_.speakers.push_back(deviceOf(*info, server->defaultSpeaker_));
      },
      this));
  forget(pa_context_get_source_info_list(
      context_,
      [](pa_context*, const pa_source_info* info, int end, void* self) {
        auto* const server = static_cast<SoundServer*>(self);
        if (!end && info->monitor_of_sink == PA_INVALID_INDEX &&  // else it hears a loudspeaker
            isUsable(*info, server->defaultMicrophone_))
          server->found_.microphones.push_back(deviceOf(*info, server->defaultMicrophone_));
      },
      this));
  forget(pa_context_get_sink_input_info_list(
      context_,
      [](pa_context*, const pa_sink_input_info* info, int end, void* self) {
        if (end || !isOurs(info->proplist)) return;
        auto* const server = static_cast<SoundServer*>(self);
        const Listed stream{true, info->index, info->sink, info->mute != 0};
        server->note(stream);
        server->place(stream, server->speaker_);
      },
      this));
  forget(pa_context_get_source_output_info_list(
      context_,
      [](pa_context*, const pa_source_output_info* info, int end, void* self) {
        auto* const server = static_cast<SoundServer*>(self);
        if (end) return server->finishLook();
        const Listed stream{false, info->index, info->source, info->mute != 0};
        if (const auto* const own = server->note(stream)) server->place(stream, own->wanted());
      },
      this));
}

void SoundServer::finishLook() {
  isLooking_ = false;
  judge(found_.speakers, true);
  judge(found_.microphones, false);
  const bool isWhole =
      hasAll(found_.speakers, known_.speakers) && hasAll(found_.microphones, known_.microphones);
  const bool areNew = found_ != known_;
  if (isWhole || !isRestarting()) publish(std::move(found_));
  for (SoundStream* const stream : streams_) stream->followSpeaker(areNew);
  if (std::exchange(looksAgain_, false)) look();
}

void SoundServer::publish(SoundDevices devices) {
  hasAnswered_ = true;
  pa_threaded_mainloop_signal(loop_, 0);
  if (devices == known_) return;
  known_ = std::move(devices);
  QMetaObject::invokeMethod(this, &SoundServer::devicesChanged, Qt::QueuedConnection);
}

// --- Streams on their devices ---

// Gives the stream if it is one of this process, and tells it whether it is heard.
const SoundStream* SoundServer::note(const Listed& stream) {
  const auto own = std::ranges::find_if(
      streams_, [&](const auto* one) { return one->isListedAs(stream.isPlayed, stream.index); });
  if (own == streams_.end()) return nullptr;
  const Devices& devices = stream.isPlayed ? found_.speakers : found_.microphones;
  const auto device = std::ranges::find(devices, stream.device, &SoundDevice::index);
  (*own)->isMuted_ = stream.muted || (device != devices.end() && device->muted);
  return *own;
}

// The system's default is said, too: the server remembers where it had the program's last stream.
void SoundServer::place(const Listed& stream, const QString& wanted) {
  const Devices& devices = stream.isPlayed ? found_.speakers : found_.microphones;
  const QString& usual = stream.isPlayed ? defaultSpeaker_ : defaultMicrophone_;
  auto device = std::ranges::find(devices, wanted, &SoundDevice::id);
  if (device == devices.end()) device = std::ranges::find(devices, usual, &SoundDevice::id);
  if (device == devices.end()) return;
  const Place place{device->index, usual};
  // Said even when it is there already: a new default may draw it away a moment later.
  if (std::exchange(placed_[{stream.isPlayed, stream.index}], place) == place) return;
  const auto move = stream.isPlayed ? &pa_context_move_sink_input_by_index
                                    : &pa_context_move_source_output_by_index;
  forget(move(context_, stream.index, device->index, nullptr, nullptr));
}

// Streams may be muted by themselves, or be on another device than the program has chosen for them.
void SoundServer::judge(Devices& devices, bool arePlayed) const {
  for (SoundDevice& device : devices) {
    std::optional<bool> muted;
    for (const SoundStream* const stream : streams_) {
      if (!stream->isMuted_ || stream->isPlayed() != arePlayed) continue;
      const QString wanted = stream->wanted();
      if (hasDevice(devices, wanted) ? wanted == device.id : device.isDefault)
        muted = muted.value_or(true) && *stream->isMuted_;
    }
    device.muted = muted.value_or(device.muted);
  }
}

void SoundServer::setSpeaker(const QString& id) {
  const Lock lock(loop_);
  speaker_ = id;
  std::erase_if(placed_, [](const auto& stream) { return stream.first.first; });
  if (isConnected()) look();
}

QString SoundServer::presentSpeaker() const {
  for (const SoundStream* const stream : streams_)
    if (stream->isPlayed() && stream->isReady()) return stream->present();
  return hasDevice(known_.speakers, speaker_) ? speaker_ : defaultSpeaker_;
}

void SoundServer::unmuteMicrophone(const QString& id) {
  const Lock lock(loop_);
  if (!isConnected()) return;
  const QString& chosen = id.isEmpty() ? defaultMicrophone_ : id;
  const auto unmute = [this](const QString& device) {
    forget(pa_context_set_source_mute_by_name(context_, device.toUtf8(), 0, nullptr, nullptr));
  };
  unmute(chosen);
  for (const SoundStream* const stream : streams_) {
    if (stream->kind_ != SoundStream::Kind::microphone || !stream->isReady() ||
        stream->wanted() != id)
      continue;
    unmute(stream->present());
    stream->unmute();
  }
}

}  // namespace platform
