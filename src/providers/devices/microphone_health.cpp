#include "providers/devices/microphone_health.h"

#include <numeric>

#include "kit/state/basics.h"
#include "providers/rights/rights.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr auto microphone = media::TrackSource::microphone;
constexpr int passesUntilRepair = 2;

}  // namespace

MicrophoneHealth::MicrophoneHealth(kit::Ref ref)
    : ref_(std::move(ref)),
      clock_(ref_.read(kit::clockProvider)),
      service_(ref_.read(services::liveKitServiceProvider)),
      tracks_(ref_.read(services::localTracksProvider)),
      control_(ref_.read(localMediaControlProvider)),
      switching_(ref_.read(deviceSwitchingProvider)) {}

kit::Task<> MicrophoneHealth::connected(std::shared_ptr<media::MediaRoom>) {
  found_.everPublished = tracks_->track(microphone) != nullptr;
  timer_ = clock_->every(5s, [this] { check(); });
  co_return;
}

void MicrophoneHealth::ended() {
  rooms_.next();
  timer_.cancel();
  found_ = {};
}

void MicrophoneHealth::happened(const media::RoomEvent& event) {
  if (tracks_->track(microphone)) found_.everPublished = true;
  if (std::holds_alternative<media::event::LocalTrackUnpublished>(event)) {
    check();
  } else if (std::holds_alternative<media::event::Reconnected>(event)) {
    control_->checkMuteSignal();
    // Who comes back after a while does not expect to be heard at once.
    if (!tracks_->track(microphone)) control_->forgetMicrophone();
    kit::spawn(repair(), u"[devices] repairing the microphone"_s);
  }
}

// --- Finding out ---

void MicrophoneHealth::check() {
  if (control_->isMicrophoneBusy()) return;
  const bool lost = control_->isMicrophoneLost();
  if (!service_->isConnected() || !found_.everPublished || (!lost && !tracks_->isOn(microphone))) {
    found_.brokenPasses = 0;
    found_.bytesSent.reset();
    found_.trial.reset();
  } else if (lost) {
    note(true, u"it left the room by itself"_s);
  } else if (found_.restartFailed) {
    note(true, u"resume-time restart failed"_s);
  } else if (!bringsNothing()) {
    kit::spawn(probe(), u"[devices] looking after the microphone"_s);
  }
}

kit::Task<> MicrophoneHealth::probe() {
  const auto kept = shared_from_this();
  const auto room = rooms_.current();
  const auto track = tracks_->track(microphone);
  std::vector<media::SentStream> sent;
  try {
    sent = co_await track->statistics();
  } catch (const std::exception&) {
    kit::logDebug(u"microphone send stats unavailable: "_s + kit::currentErrorText());
  }
  if (!room.current() || tracks_->track(microphone) != track) co_return;
  if (sent.empty()) {
    found_.bytesSent.reset();
    co_return;
  }
  const auto bytes = std::accumulate(
      sent.begin(), sent.end(), quint64(0),
      [](quint64 sum, const media::SentStream& stream) { return sum + stream.bytesSent; });
  const auto before = std::exchange(found_.bytesSent, bytes);
  if (before) note(bytes == *before, u"no bytes sent since last pass"_s);
}

void MicrophoneHealth::note(bool looksBroken, const QString& reason) {
  found_.brokenPasses = looksBroken ? found_.brokenPasses + 1 : 0;
  if (found_.brokenPasses < passesUntilRepair) return;
  found_.brokenPasses = 0;
  found_.broken = true;
  kit::logWarning(u"local microphone capture looks dead across %1 passes (%2) — repairing"_s.arg(
      QString::number(passesUntilRepair), reason));
  kit::spawn(repair(), u"[devices] repairing the microphone"_s);
}

// --- Repair ---

bool MicrophoneHealth::needsRepair() const {
  if (!found_.everPublished || !ref_.read(mayProvider(Act::speak))) return false;
  const auto track = tracks_->track(microphone);
  if (!track) return true;
  return !track->isMuted() && (found_.broken || found_.restartFailed || !track->isCapturing());
}

kit::Task<> MicrophoneHealth::repair() {
  const auto kept = shared_from_this();
  if (!service_->isConnected() || !needsRepair()) co_return;
  const auto room = rooms_.current();
  try {
    co_await control_->runMicOp([this] { return republish(); });
    if (!room.current()) co_return;
    if (const auto track = tracks_->track(microphone)) {
      // Still the former one when it did not open again in time.
      found_.broken = false;
      if (!track->isMuted()) found_.trial.emplace(track);
      co_return;
    }
    if (!needsRepair()) co_return;  // forbidden meanwhile
    kit::logError(u"Microphone repair left no publication — reporting"_s);
  } catch (const std::exception&) {
    if (!room.current()) co_return;
    kit::logError(u"Microphone repair failed: "_s + kit::currentErrorText());
  }
  found_.everPublished = tracks_->track(microphone) != nullptr;  // there is nothing to bring back
  if (ref_.alive()) kit::happened(ref_, micRepairFailedProvider);
}

kit::Task<> MicrophoneHealth::republish() {
  const auto kept = shared_from_this();
  if (!needsRepair()) {
    kit::logInfo(u"mic repair no longer needed by the time it ran"_s);
    co_return;
  }
  const auto track = tracks_->track(microphone);
  const bool muted = track ? track->isMuted() : !control_->wasMicrophoneOn();
  kit::logWarning(u"Microphone unusable (published=%1, restartFailed=%2) — republishing %3"_s.arg(
      track ? u"true"_s : u"false"_s, found_.restartFailed ? u"true"_s : u"false"_s,
      muted ? u"muted"_s : u"unmuted"_s));
  co_await control_->publishMicrophone(muted);
  found_ = {.everPublished = true};
  kit::logInfo(u"Microphone republished"_s);
}

MicrophoneHealth::Trial::Trial(std::shared_ptr<media::LocalTrack> microphone)
    : track(std::move(microphone)),
      sound(
          track->sound().listen([heard = hasSound](const media::AudioFrame&) { *heard = true; })) {}

// Opening it once more would not help: only the user can.
bool MicrophoneHealth::bringsNothing() {
  auto& trial = found_.trial;
  if (!trial) return false;
  if (*trial->hasSound || trial->track != tracks_->track(microphone)) {
    trial.reset();
    return false;
  }
  if (++trial->passes == passesUntilRepair) {
    kit::logError(u"the microphone brings no sound, also after it was opened anew"_s);
    kit::happened(ref_, micSilentProvider);
  }
  return true;
}

// --- After sleep ---

kit::Task<> MicrophoneHealth::recoverAudioAfterResume() {
  if (!service_->room() || std::exchange(recovering_, true)) co_return;
  const auto kept = shared_from_this();
  const auto room = rooms_.current();
  try {
    co_await switching_->reassertAudioOutput();
  } catch (const std::exception&) {
    kit::logWarning(u"recoverAudioAfterResume: output re-assert failed: "_s +
                    kit::currentErrorText());
  }
  try {
    if (room.current()) co_await control_->runMicOp([this] { return restart(); });
    if (room.current()) found_.restartFailed = false;
  } catch (const std::exception&) {
    kit::logWarning(u"recoverAudioAfterResume: mic restart failed, the next check will retry: "_s +
                    kit::currentErrorText());
    if (room.current()) found_.restartFailed = true;
  }
  recovering_ = false;
  if (room.current()) check();
}

// A muted microphone is closed; it is opened when it is turned on.
kit::Task<> MicrophoneHealth::restart() {
  const auto track = tracks_->track(microphone);
  if (track && !track->isMuted()) co_await track->restart();
}

const kit::Provider<std::shared_ptr<MicrophoneHealth>> microphoneHealthProvider{
    "microphoneHealth",
    [](kit::Ref ref) { return std::make_shared<MicrophoneHealth>(std::move(ref)); }};

}  // namespace providers
