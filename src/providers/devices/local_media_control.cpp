#include "providers/devices/local_media_control.h"

#include "kit/state/basics.h"
#include "providers/devices/device_button.h"
#include "providers/devices/device_providers.h"
#include "providers/rights/rights.h"

using namespace Qt::StringLiterals;

namespace providers {

LocalMediaControl::LocalMediaControl(kit::Ref ref)
    : camera(std::make_shared<OwnCamera>(ref)),
      microphone(std::make_shared<OwnMicrophone>(ref)),
      ref_(std::move(ref)) {
  // From when he wants to be heard, also while he waits to be let in, and while the room is lost.
  const auto follow = [this](const PreMeetingPreferences* former,
                             const PreMeetingPreferences& wishes) {
    if (wishes.micEnabled && !(former && former->micEnabled))
      mutedReplaced_ = onMutedReplaced(ref_, [this] { microphone->overrule(); });
  };
  ref_.listen(preMeetingPreferencesProvider, follow, kit::Fire::atOnceToo);
}

kit::Task<> LocalMediaControl::setCameraEnabled(bool enabled) {
  lastPress_ = ref_.read(kit::clockProvider)->steadyNow();
  return camera->turn(enabled);
}

kit::Task<> LocalMediaControl::setMicrophoneEnabled(bool enabled) {
  const auto kept = shared_from_this();
  lastPress_ = ref_.read(kit::clockProvider)->steadyNow();
  if (enabled) {
    demand(ref_, Act::speak);
    const auto chosen = ref_.read(preMeetingPreferencesProvider).micDeviceId;
    ref_.read(services::mediaClientProvider)->unmuteMicrophone(chosen.value_or(QString()));
  }
  try {
    co_await microphone->turn(enabled);
  } catch (const kit::TimedOut&) {
    kit::logWarning(u"[devices] the microphone does not answer"_s);
  }
}

// Whoever turns it off with a double click is not heard or seen again by the second half.
bool LocalMediaControl::press(media::TrackSource source) {
  const bool on = ref_.read(deviceButtonProvider(source)).on;
  if (on) kit::happened(ref_, deviceTurnedOffProvider(source));
  return !on;
}

kit::Task<> LocalMediaControl::toggleCamera() {
  return setCameraEnabled(press(media::TrackSource::camera));
}

kit::Task<> LocalMediaControl::toggleMicrophone() {
  return setMicrophoneEnabled(press(media::TrackSource::microphone));
}

void LocalMediaControl::fallSilent() {
  auto wishes = ref_.read(preMeetingPreferencesProvider);
  wishes.fallSilent();
  camera->overrule();
  microphone->overrule();
  ref_.set(preMeetingPreferencesProvider, wishes);
}

kit::Task<> LocalMediaControl::setMicMode(MicMode mode) {
  const auto kept = shared_from_this();
  if (mode == ref_.read(micModeProvider)) co_return;
  ref_.set(micModeProvider, mode);
  co_await microphone->settle();
}

// --- The room ---

void LocalMediaControl::joining() {
  camera->join();
  microphone->join();
}

kit::Task<> LocalMediaControl::connected(std::shared_ptr<media::MediaRoom>) {
  camera->enter();
  microphone->enter();
  co_return;
}

void LocalMediaControl::happened(const media::RoomEvent& event) {
  camera->happened(event);
  microphone->happened(event);
}

void LocalMediaControl::ended() {
  camera->leave();
  microphone->leave();
}

const kit::Provider<std::shared_ptr<LocalMediaControl>> localMediaControlProvider{
    "localMediaControl",
    [](kit::Ref ref) { return std::make_shared<LocalMediaControl>(std::move(ref)); }};

}  // namespace providers
