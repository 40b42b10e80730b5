#include "providers/devices/local_media_control.h"

#include "kit/state/basics.h"
#include "providers/devices/device_providers.h"
#include "providers/rights/rights.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

media::MicrophoneOptions microphoneOptions(MicMode mode, const QString& device) {
  const bool clean = mode == MicMode::noiseRemoval;
  return {.deviceId = device,
          .noiseSuppression = clean,
          .echoCancellation = clean,
          .autoGainControl = clean,
          .highPassFilter = clean};
}

}  // namespace

LocalMediaControl::LocalMediaControl(kit::Ref ref)
    : ref_(std::move(ref)),
      clock_(ref_.read(kit::clockProvider)),
      service_(ref_.read(services::liveKitServiceProvider)),
      tracks_(ref_.read(services::localTracksProvider)),
      watchdog_(clock_, [this] { cameraIsSilent(); }) {
  // What comes after the time limit is thrown away, so no device goes live unasked.
  const auto queue = [this](const QString& name, bool DeviceOpState::*kind, Source source) {
    return std::make_shared<DeviceQueue>(
        name, clock_,
        DeviceQueue::Listener{[this, kind](bool busy) { showBusy(kind, busy); },
                              [tracks = tracks_, source] { tracks->giveUp(source); }});
  };
  camera_ = queue(u"camera"_s, &DeviceOpState::camera, Source::camera);
  microphone_ = queue(u"mic"_s, &DeviceOpState::mic, Source::microphone);
  tracks_->askLeave = [ref = ref_](Source source) {
    if (ref.alive()) demand(ref, actOf(source));
  };
}

void LocalMediaControl::showBusy(bool DeviceOpState::*kind, bool busy) {
  if (!ref_.alive()) return;
  auto state = ref_.read(deviceOpStateProvider);
  state.*kind = busy;
  ref_.set(deviceOpStateProvider, state);
}

// --- Wishes ---

void LocalMediaControl::beginJoin(DeviceWishes wishes) {
  joining_ = coming_ = {Source::camera, Source::microphone};
  setWish(Source::camera, wishes.camera);
  setWish(Source::microphone, wishes.microphone);
}

bool LocalMediaControl::takeWish(Source source) {
  joining_.erase(source);
  return source == Source::camera ? wishes_.camera : wishes_.microphone;
}

void LocalMediaControl::setWish(Source source, bool wanted) {
  (source == Source::camera ? wishes_.camera : wishes_.microphone) = wanted;
  tellWishes();
}

void LocalMediaControl::endJoin(Source source) {
  coming_.erase(source);
  tellWishes();
}

void LocalMediaControl::tellWishes() {
  if (!ref_.alive()) return;
  ref_.set(deviceWishesProvider,
           {.camera = wishes_.camera && coming_.contains(Source::camera),
            .microphone = wishes_.microphone && coming_.contains(Source::microphone)});
}

// --- The camera ---

kit::Task<> LocalMediaControl::runCameraOp(Operation operation) {
  const auto kept = shared_from_this();
  std::exception_ptr failure;
  try {
    co_await camera_->run(std::move(operation));
  } catch (...) {
    failure = std::current_exception();
  }
  watchCamera();
  if (failure) std::rethrow_exception(failure);
}

kit::Task<> LocalMediaControl::setCameraEnabled(bool enabled) {
  const auto kept = shared_from_this();
  if (enabled) demand(ref_, Act::film);
  setWish(Source::camera, enabled);
  if (joining_.contains(Source::camera)) co_return;
  co_await fulfil(Source::camera, runCameraOp([this, enabled] { return turnCamera(enabled); }));
}

// Of a device that does not open the user hears that it is off: it may not come on later.
kit::Task<> LocalMediaControl::fulfil(Source source, kit::Task<> operation) {
  const auto kept = shared_from_this();
  try {
    co_await std::move(operation);
  } catch (...) {
    setWish(source, false);
    throw;
  }
}

kit::Task<> LocalMediaControl::restoreCamera() {
  const auto kept = shared_from_this();
  co_await runCameraOp([this] { return turnCamera(wishes_.camera); });
}

kit::Task<> LocalMediaControl::toggleCamera() {
  if (isCameraBusy()) {
    kit::logWarning(u"toggleCamera ignored: operation already in progress"_s);
    co_return;
  }
  const bool isOn =
      joining_.contains(Source::camera) ? wishes_.camera : tracks_->isOn(Source::camera);
  co_await setCameraEnabled(!isOn);
}

kit::Task<> LocalMediaControl::turnCamera(bool on) {
  const auto kept = shared_from_this();
  if (!on) {
    co_await tracks_->turnOff(Source::camera);
    co_return;
  }
  const auto release = ref_.read(previewCaptureReleaseProvider);
  if (release) co_await (*release)();
  co_await tracks_->turnOn(Source::camera, cameraOpener());
}

LocalMediaControl::Open LocalMediaControl::cameraOpener() const {
  media::CameraOptions options{
      .deviceId = ref_.read(preMeetingPreferencesProvider).cameraDeviceId.value_or(QString())};
  if (smallCamera_) {
    options.size = {640, 480};
    options.frameRate = 20;
  }
  return [client = ref_.read(services::mediaClientProvider),
          background = ref_.read(cameraBackgroundProvider),
          options] { return background->openCamera(client, options); };
}

void LocalMediaControl::useSmallCamera(bool small) {
  smallCamera_ = small;
  tracks_->limitCameraBitrate(small ? 500'000 : 0);
}

void LocalMediaControl::watchCamera() {
  const bool open = wishes_.camera && !smallCamera_ && tracks_->isOn(Source::camera);
  watchdog_.watch(open ? tracks_->track(Source::camera) : nullptr);
}

void LocalMediaControl::cameraIsSilent() {
  const auto silent = tracks_->track(Source::camera);
  kit::spawn(runCameraOp([this, silent] { return replaceSilentCamera(silent); }),
             u"[devices] opening the camera in a smaller size"_s);
}

kit::Task<> LocalMediaControl::replaceSilentCamera(services::LocalTracks::Track silent) {
  const auto kept = shared_from_this();
  // The user may have turned it off or chosen another one meanwhile.
  if (!wishes_.camera || !tracks_->isOn(Source::camera) || tracks_->track(Source::camera) != silent)
    co_return;
  kit::logWarning(u"camera delivered no 720p frames in 3s — dropping to VGA 4:3"_s);
  useSmallCamera(true);
  co_await publishCamera(false);
}

kit::Task<> LocalMediaControl::publishCamera(bool muted) {
  const auto kept = shared_from_this();
  // Only one program, and one part of it, can have a camera open.
  const auto present = tracks_->track(Source::camera);
  const auto chosen = ref_.read(preMeetingPreferencesProvider).cameraDeviceId.value_or(QString());
  const bool maybeSame = present && (present->deviceId() == chosen ||
                                     present->deviceId().isEmpty() || chosen.isEmpty());
  if (maybeSame) co_await tracks_->unpublish(Source::camera);
  co_await tracks_->publish(Source::camera, cameraOpener(), muted);
}

// --- The microphone ---

kit::Task<> LocalMediaControl::runMicOp(Operation operation) {
  const auto kept = shared_from_this();
  muteCheck_ = clock_->after(2s, [this] { checkMuteSignal(); });
  std::exception_ptr failure;
  try {
    co_await microphone_->run(std::move(operation));
  } catch (const kit::TimedOut&) {
  } catch (...) {
    failure = std::current_exception();
  }
  microphoneWasOn_ = tracks_->isOn(Source::microphone);
  if (failure) std::rethrow_exception(failure);
}

kit::Task<> LocalMediaControl::setMicrophoneEnabled(bool enabled) {
  const auto kept = shared_from_this();
  if (enabled) {
    demand(ref_, Act::speak);
    const auto chosen = ref_.read(preMeetingPreferencesProvider).micDeviceId;
    ref_.read(services::mediaClientProvider)->unmuteMicrophone(chosen.value_or(QString()));
  }
  setWish(Source::microphone, enabled);
  if (joining_.contains(Source::microphone)) co_return;
  co_await fulfil(Source::microphone,
                  runMicOp([this, enabled] { return turnMicrophone(enabled); }));
}

kit::Task<> LocalMediaControl::toggleMicrophone() {
  if (isMicrophoneBusy()) {
    kit::logWarning(u"toggleMicrophone ignored: operation already in progress"_s);
    co_return;
  }
  const bool isOn = joining_.contains(Source::microphone) ? wishes_.microphone
                                                          : tracks_->isOn(Source::microphone);
  co_await setMicrophoneEnabled(!isOn || ref_.read(microphoneMutedProvider));
}

kit::Task<> LocalMediaControl::turnMicrophone(bool on) {
  const auto kept = shared_from_this();
  const MicMode mode = ref_.read(micModeProvider);
  if (!on) {
    co_await tracks_->turnOff(Source::microphone);
  } else if (appliedMode_ != mode) {
    co_await publishMicrophone(false);
  } else {
    co_await tracks_->turnOn(Source::microphone, microphoneOpener(mode));
  }
}

void LocalMediaControl::checkMuteSignal() {
  if (!tracks_->isOutOfStep(Source::microphone)) return;
  kit::spawn(
      microphone_->run([tracks = tracks_] { return tracks->resendMute(Source::microphone); }),
      u"[devices] telling whether the microphone is muted"_s);
}

kit::Task<> LocalMediaControl::setMicMode(MicMode mode) {
  const auto kept = shared_from_this();
  const MicMode previous = ref_.read(micModeProvider);
  if (mode == previous) co_return;
  ref_.set(micModeProvider, mode);
  std::exception_ptr failure;
  try {
    co_await runMicOp([this] { return changeMode(); });
  } catch (const std::exception&) {
    kit::logWarning(u"setMicMode failed, reverting: "_s + kit::currentErrorText());
    failure = std::current_exception();
  }
  if (!failure) co_return;
  if (ref_.alive() && ref_.read(micModeProvider) == mode) ref_.set(micModeProvider, previous);
  std::rethrow_exception(failure);
}

kit::Task<> LocalMediaControl::changeMode() {
  const auto kept = shared_from_this();
  if (tracks_->isOn(Source::microphone) && appliedMode_ != ref_.read(micModeProvider))
    co_await publishMicrophone(false);
}

LocalMediaControl::Open LocalMediaControl::microphoneOpener(MicMode mode) const {
  const auto chosen = ref_.read(preMeetingPreferencesProvider).micDeviceId;
  return opener(microphoneOptions(mode, chosen.value_or(QString())));
}

LocalMediaControl::Open LocalMediaControl::defaultMicrophoneOpener(MicMode mode) const {
  return opener(microphoneOptions(mode, QString()));
}

LocalMediaControl::Open LocalMediaControl::opener(media::MicrophoneOptions options) const {
  return [client = ref_.read(services::mediaClientProvider), options] {
    return client->openMicrophone(options);
  };
}

kit::Task<> LocalMediaControl::publishMicrophone(bool muted) {
  const auto kept = shared_from_this();
  const MicMode mode = ref_.read(micModeProvider);
  co_await tracks_->publish(Source::microphone, microphoneOpener(mode), muted);
  appliedMode_ = mode;
}

bool LocalMediaControl::isMicrophoneLost() const {
  return microphoneWasOn_ && !tracks_->track(Source::microphone);
}

// --- The room ---

void LocalMediaControl::happened(const media::RoomEvent& event) {
  // Others may mute this microphone.
  if (tracks_->track(Source::microphone)) microphoneWasOn_ = tracks_->isOn(Source::microphone);
  const auto* change = std::get_if<media::event::PermissionsChanged>(&event);
  if (change && change->identity == service_->localParticipant()->identity) enforceRights();
}

// What is still on its way goes off, too, and nothing comes back by itself once it is allowed
// again.
void LocalMediaControl::enforceRights() {
  if (!ref_.read(mayProvider(Act::speak)) &&
      (wishes_.microphone || tracks_->isOn(Source::microphone)))
    kit::spawn(setMicrophoneEnabled(false), u"[devices] muting by permission"_s);
  if (!ref_.read(mayProvider(Act::film)) && (wishes_.camera || tracks_->isOn(Source::camera)))
    kit::spawn(setCameraEnabled(false), u"[devices] closing the camera by permission"_s);
}

void LocalMediaControl::ended() {
  muteCheck_.cancel();
  watchdog_.watch(nullptr);
  joining_.clear();
  coming_.clear();
  wishes_ = {};
  microphoneWasOn_ = false;
  appliedMode_.reset();
}

const kit::Provider<std::shared_ptr<LocalMediaControl>> localMediaControlProvider{
    "localMediaControl",
    [](kit::Ref ref) { return std::make_shared<LocalMediaControl>(std::move(ref)); }};

}  // namespace providers
