#include "providers/devices/own_device.h"

#include "kit/state/basics.h"
#include "providers/devices/device_providers.h"
#include "providers/joining/room_values.h"
#include "providers/rights/rights.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr auto stepLimit = 10s;
// Another device may take the place of one that has gone, and that one may be plugged in again.
constexpr auto beforeRepair = 5s;
constexpr auto betweenRepairs = 10s;
// What has opened and does not get into the room is kept back by the line, which may be cut without
// anybody having noticed.
constexpr int triesToBring = 3;

}  // namespace

OwnDevice::OwnDevice(kit::Ref ref, media::TrackSource source)
    : ref_(std::move(ref)),
      clock_(ref_.read(kit::clockProvider)),
      service_(ref_.read(services::liveKitServiceProvider)),
      source_(source),
      tracks_(ref_.read(services::localTracksProvider)) {}

// --- What is wanted ---

bool OwnDevice::isWanted() const {
  return ref_.alive() && ref_.read(preMeetingPreferencesProvider).*wishFor(source_);
}

void OwnDevice::want(bool on) {
  if (ref_.alive()) {
    auto preferences = ref_.read(preMeetingPreferencesProvider);
    preferences.*wishFor(source_) = on;
    ref_.set(preMeetingPreferencesProvider, preferences);
  }
  beginAnew();
  if (!on) hush();
  tell();
}

// Whoever presses its button at this moment means what that showed before.
void OwnDevice::overrule() {
  if (!isWanted()) return;
  want(false);
  kit::happened(ref_, deviceTurnedOffProvider(source_));
}

void OwnDevice::beginAnew() {
  wasOn_ = false;
  failures_ = 0;
  pause_.reset();
}

void OwnDevice::tell() {
  if (!ref_.alive()) return;
  auto busy = ref_.read(deviceOpStateProvider);
  (source_ == media::TrackSource::camera ? busy.camera : busy.mic) =
      isInside() && (work_.running() || (isWanted() && !isSending()));
  ref_.set(deviceOpStateProvider, busy);
  if (!isWanted() || !isInside() || !service_->isConnected())
    watch(nullptr);
  else if (isSending())
    watch(track());
}

kit::Task<> OwnDevice::turn(bool on) {
  const auto kept = shared_from_this();
  if (!on) co_return want(false);
  if (!isAllowed()) throw NotAllowed(actOf(source_));
  if (!isWanted() || !isSending()) want(true);
  co_await settle();
  if (!isAllowed()) throw NotAllowed(actOf(source_));
}

kit::Task<> OwnDevice::choose(std::optional<QString> device, bool isExplicit) {
  const auto kept = shared_from_this();
  const DeviceSetup former = setup();
  DeviceSetup next = former;
  next.device = device;
  if (isExplicit || !device) next.pinned = device;
  setUp(next);
  former_ = isExplicit || isWanted() ? std::nullopt : std::optional(former);
  if (!isAllowed()) {
    if (isExplicit) throw NotAllowed(actOf(source_));
    co_return;
  }
  if (const Track present = track(); present && inRoom_) {
    // People would hear the gap.
    if (!isExplicit && isSame(present->deviceId(), device.value_or(QString())))
      inRoom_->device = device;
    comes_ = inRoom_->device != device;
    // What takes over from a muted one is opened when it is wanted: to open a headset can make it
    // another device for the desktop.
    if (!isExplicit && !isWanted() && std::exchange(comes_, false)) inRoom_.reset();
  }
  pause_.reset();
  try {
    co_await settle();
  } catch (const std::exception&) {
    if (!ref_.alive() || setup().device == device) co_return;
    throw;
  }
}

services::Devices OwnDevice::known() const {
  const auto devices = ref_.read(mediaDevicesProvider);
  return source_ == media::TrackSource::camera ? devices.cams : devices.mics;
}

bool OwnDevice::isSame(const QString& one, const QString& other) const {
  const auto known = this->known();
  const auto chosen = std::ranges::find_if(known, &media::Device::isDefault);
  const auto named = [&](const QString& id) {
    return id.isEmpty() && chosen != known.end() ? chosen->id : id;
  };
  return named(one) == named(other);
}

// --- Settling ---

bool OwnDevice::isSending() const {
  const Track present = track();
  return present && !present->isMuted() && present->isCapturing();
}

bool OwnDevice::isOutdated(const media::LocalTrack& present) const {
  const DeviceSetup now = setup();
  const bool isDead = !present.isMuted() && !present.isCapturing();
  return !inRoom_ || inRoom_->device != now.device || inRoom_->manner != now.manner || isDead;
}

// What is missing between that which is wanted and that which the room holds.
OwnDevice::Step OwnDevice::next() const {
  if (place_ == Place::outside || !isAllowed()) return nullptr;
  if (opened_) return isInside() && service_->isConnected() ? &OwnDevice::bringIntoRoom : nullptr;
  const Track present = track();
  if (comes_ || (isWanted() && (!present || isOutdated(*present))))
    return pause_ ? nullptr : &OwnDevice::openDevice;
  return isWanted() && present->isMuted() ? &OwnDevice::unmute : nullptr;
}

kit::Task<> OwnDevice::settle() {
  const auto kept = shared_from_this();
  if (!isWanted()) hush();
  std::exception_ptr failure;
  try {
    if (next()) co_await work_.run([this] { return work(); });
  } catch (...) {
    failure = std::current_exception();
  }
  tell();
  if (!failure) co_return;
  settleAlone();
  std::rethrow_exception(failure);
}

void OwnDevice::settleAlone() {
  if (!isWanted()) hush();
  if (!work_.running() && next()) kit::spawn(settle(), u"[devices] settling"_s);
}

void OwnDevice::lookAgain() {
  pause_.reset();
  settleAlone();
}

kit::Task<> OwnDevice::work() {
  const auto kept = shared_from_this();
  const auto meeting = meetings_.current();
  tell();
  while (const Step step = next()) {
    const DeviceSetup tried = setup();
    std::exception_ptr failure;
    try {
      co_await kit::withTimeout(*clock_, stepLimit, (this->*step)());
    } catch (...) {
      failure = std::current_exception();
    }
    if (!meeting.current()) co_return;
    if (failure) failed(tried, failure);
    if (!isWanted()) {
      hush();
    } else if (isSending()) {
      wasOn_ = true;
      failures_ = 0;
      former_.reset();
    }
  }
}

// Silence waits for nothing that is under way.
void OwnDevice::hush() {
  if (opened_) opened_->track->stop();
  if (!comes_) opened_.reset();
  const Track present = track();
  if (present && !present->isMuted()) kit::spawn(present->setMuted(true), u"[devices] muting"_s);
}

kit::Task<> OwnDevice::openDevice() {
  const auto kept = shared_from_this();
  const auto mine = steps_.next();
  const DeviceSetup chosen = setup();
  const Track opened = co_await open();
  if (mine.current())
    opened_ = {opened, chosen};
  else
    opened->stop();
}

kit::Task<> OwnDevice::bringIntoRoom() {
  const auto kept = shared_from_this();
  const auto mine = steps_.next();
  const auto room = service_->room();
  const Opened opened = *opened_;
  co_await tracks_->unpublish(source_);
  if (!isWanted()) co_await opened.track->setMuted(true);
  if (!mine.current()) co_return;
  const auto published = co_await publish(opened.track);
  if (!mine.current()) co_return co_await room->unpublish(published.sid);
  opened_.reset();
  inRoom_ = opened.setup;
  comes_ = false;
}

kit::Task<> OwnDevice::unmute() {
  const auto kept = shared_from_this();
  const auto mine = steps_.next();
  const Track present = track();
  try {
    // Somebody may have second thoughts while it opens.
    if (!present->isCapturing()) co_await present->restart();
    if (mine.current() && isWanted())
      co_await present->setMuted(false);
    else
      present->stop();
    co_return;
  } catch (const std::exception&) {
    kit::logWarning(u"[devices] a device did not come back, opening it anew: "_s +
                    kit::currentErrorText());
  }
  if (mine.current()) inRoom_.reset();
}

// --- What fails and what has gone ---

void OwnDevice::failed(const DeviceSetup& tried, std::exception_ptr failure) {
  steps_.next();
  const auto opened = std::exchange(opened_, std::nullopt);
  if (opened) opened->track->stop();
  comes_ = false;
  if (tried != setup()) return;  // another one has been chosen meanwhile
  if (!opened && isWanted() && !isSending() && takeFormer()) return;
  const bool isThere = track() != nullptr;
  // The former one goes on: settle() opens it again if it had to make room.
  const bool hasFormer = isThere && inRoom_ && wasOn_ && inRoom_->device != tried.device;
  if (isThere && inRoom_) {
    DeviceSetup former = *inRoom_;
    if (!isWanted()) former.manner = tried.manner;
    setUp(former);
  } else if (isSending()) {
    inRoom_ = tried;
  }
  if (isWanted() && !isSending() && !hasFormer) {
    ++failures_;
    if (opened && failures_ < triesToBring) return tryLater(beforeRepair);
    if (wasOn_ && failures_ < repairs_) return tryLater(betweenRepairs);
    giveUp();
  } else if (!isThere) {
    return;  // it was turned off meanwhile
  }
  std::rethrow_exception(failure);
}

bool OwnDevice::takeFormer() {
  const auto former = std::exchange(former_, std::nullopt);
  if (!former || (former->device && !services::findDevice(known(), former->device))) return false;
  DeviceSetup next = setup();
  next.device = former->device;
  setUp(next);
  return true;
}

void OwnDevice::tryLater(kit::Duration pause) {
  pause_ = clock_->after(pause, [this] { lookAgain(); });
}

void OwnDevice::giveUp() {
  const bool wasOn = wasOn_;
  const bool wasTriedAgain = failures_ > 1;  // so nobody waits for it any more
  inRoom_.reset();
  overrule();
  if (!ref_.alive()) return;
  if (wasOn)
    tellLost();
  else if (wasTriedAgain)
    kit::happened(ref_, notTurnedOnProvider, source_);
}

kit::Task<> OwnDevice::openAnew() {
  inRoom_.reset();
  return settle();
}

kit::Task<> OwnDevice::restart() {
  const auto kept = shared_from_this();
  const Track present = track();
  if (!isSending()) co_return;
  try {
    co_await kit::withTimeout(*clock_, stepLimit, present->restart());
  } catch (const std::exception&) {
    kit::logWarning(u"[devices] a device did not restart: "_s + kit::currentErrorText());
  }
  if (track() != present || present->isMuted()) present->stop();
  co_await settle();
}

// --- The meeting ---

void OwnDevice::join() {
  place_ = Place::joining;
  settleAlone();
}

void OwnDevice::enter() {
  place_ = Place::inside;
  if (!isAllowed()) overrule();
  settleAlone();
  tell();
}

void OwnDevice::happened(const media::RoomEvent& event) {
  using namespace media::event;
  if (!isInside()) return;
  const auto* const own = tracks_->publication(source_);
  const auto* const muted = std::get_if<TrackMuted>(&event);
  if (!isAllowed()) {
    inRoom_.reset();
    comes_ = false;
  }
  // The program itself mutes only what is not wanted any more: this was a host.
  const bool isMuted = own && muted && muted->sid == own->sid;
  if (isWanted() && (isMuted || !isAllowed())) {
    const bool wasOn = wasOn_;
    overrule();
    const bool isCamera = source_ == media::TrackSource::camera;
    if (wasOn) kit::happened(ref_, isCamera ? cameraLostProvider : mutedByHostProvider);
  }
  const bool isGone = inRoom_ && !own && !isNew() && !work_.running();
  const auto* const gone = std::get_if<LocalTrackUnpublished>(&event);
  if (isGone && isWanted() && !pause_) tryLater(gone && gone->isLost ? 0s : beforeRepair);
  settleAlone();
  tell();
}

void OwnDevice::leave() {
  meetings_.next();
  steps_.next();
  work_ = {};
  place_ = Place::outside;
  comes_ = false;
  inRoom_.reset();
  former_.reset();
  if (const auto opened = std::exchange(opened_, std::nullopt)) opened->track->stop();
  beginAnew();
  tell();
}

}  // namespace providers
