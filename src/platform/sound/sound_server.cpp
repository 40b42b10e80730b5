#include "platform/sound/sound_server.h"

#include <algorithm>

#include <QCoreApplication>

#include <pulse/pulseaudio.h>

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
  return {id, QString::fromUtf8(info.description), id == defaultId};
}

bool hasAll(const std::vector<SoundDevice>& now, const std::vector<SoundDevice>& before) {
  return std::ranges::all_of(before, [&](const auto& one) { return hasDevice(now, one.id); });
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
    constexpr auto changes =
        PA_SUBSCRIPTION_MASK_SINK | PA_SUBSCRIPTION_MASK_SOURCE | PA_SUBSCRIPTION_MASK_SERVER;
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

// Asks three questions, which the server answers in turn.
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
        if (!end) server->found_.speakers.push_back(deviceOf(*info, server->defaultSpeaker_));
      },
      this));
  forget(pa_context_get_source_info_list(
      context_,
      [](pa_context*, const pa_source_info* info, int end, void* self) {
        auto* const server = static_cast<SoundServer*>(self);
        if (end)
          server->finishLook();
        else if (info->monitor_of_sink == PA_INVALID_INDEX)  // else it hears a loudspeaker
          server->found_.microphones.push_back(deviceOf(*info, server->defaultMicrophone_));
      },
      this));
}

void SoundServer::finishLook() {
  isLooking_ = false;
  const bool isWhole =
      hasAll(found_.speakers, known_.speakers) && hasAll(found_.microphones, known_.microphones);
  if (isWhole || !isRestarting()) publish(std::move(found_));
  for (SoundStream* const stream : streams_) stream->returnTo(known_);
  if (std::exchange(looksAgain_, false)) look();
}

void SoundServer::publish(SoundDevices devices) {
  hasAnswered_ = true;
  pa_threaded_mainloop_signal(loop_, 0);
  if (devices == known_) return;
  known_ = std::move(devices);
  QMetaObject::invokeMethod(this, &SoundServer::devicesChanged, Qt::QueuedConnection);
}

}  // namespace platform
