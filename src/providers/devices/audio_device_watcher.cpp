#include "providers/devices/audio_device_watcher.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using services::Devices;

// What to use instead of the device in use; none when nothing has to change. The chosen one comes
// first. The system's default, which is no choice, never vanishes: the system puts another in its
// place.
std::optional<QString> replacement(const Devices& devices, const std::optional<QString>& chosen,
                                   const std::optional<QString>& inUse,
                                   const std::optional<media::Device>& preferred) {
  auto next = services::findDevice(devices, chosen);
  if (!next) next = services::findDevice(devices, inUse);
  if (!next && inUse) next = preferred;
  return next && next->id != inUse ? std::optional(next->id) : std::nullopt;
}

}  // namespace

kit::Task<> AudioDeviceWatcher::entered() {
  devices_ = ref_.read(mediaDevicesProvider);
  const auto changed = [this](const services::DeviceLists*, const services::DeviceLists&) {
    kit::spawn(refresh(), u"[devices] following a change"_s);
  };
  changes_ = ref_.subscribe(mediaDevicesProvider, changed);
  kit::spawn(refresh(), u"[devices] choosing for the meeting"_s);  // the join does not wait for it
  co_return;
}

kit::Task<> AudioDeviceWatcher::refresh() {
  again_ = true;
  if (refreshing_) co_return;
  const auto kept = shared_from_this();
  refreshing_ = true;
  while (std::exchange(again_, false) && ref_.alive()) co_await pass();
  refreshing_ = false;
}

kit::Task<> AudioDeviceWatcher::pass() {
  reportVanished(std::exchange(devices_, ref_.read(mediaDevicesProvider)));
  if (const Choice output = nextOutput()) {
    kit::logInfo(u"auto-selecting audio output "_s + *output);
    co_await switching_->useAudioOutput(output);
  }
  if (!ref_.alive()) co_return;
  if (const Choice microphone = nextMicrophone()) {
    kit::logInfo(u"auto-selecting microphone "_s + *microphone);
    try {
      co_await switching_->switchMicrophoneDevice(*microphone, false);
    } catch (const std::exception&) {
      kit::logWarning(u"auto mic switch failed: "_s + kit::currentErrorText());
    }
  }
  if (!devices_.mics.empty()) control_->microphone->lookAgain();
  if (!devices_.cams.empty()) control_->camera->lookAgain();
}

AudioDeviceWatcher::Choice AudioDeviceWatcher::nextOutput() const {
  return replacement(devices_.outs, ref_.read(preMeetingPreferencesProvider).audioOutputDeviceId,
                     ref_.read(selectedAudioOutputProvider),
                     services::pickPreferredAudioOutput(devices_.outs));
}

AudioDeviceWatcher::Choice AudioDeviceWatcher::nextMicrophone() const {
  return replacement(devices_.mics, ref_.read(explicitDeviceChoiceProvider).mic,
                     ref_.read(preMeetingPreferencesProvider).micDeviceId,
                     services::pickPreferredAudioInput(devices_.mics));
}

void AudioDeviceWatcher::reportVanished(const services::DeviceLists& before) {
  auto preferences = ref_.read(preMeetingPreferencesProvider);
  struct Kind {
    media::DeviceKind kind;
    Choice chosen;
    const Devices &before, &now;
    std::optional<media::Device> next;
  };
  const auto camera = devices_.cams.empty() ? std::nullopt : std::optional(devices_.cams.front());
  const Kind kinds[] = {
      {media::DeviceKind::audioInput, preferences.micDeviceId, before.mics, devices_.mics,
       services::pickPreferredAudioInput(devices_.mics)},
      {media::DeviceKind::audioOutput, ref_.read(selectedAudioOutputProvider), before.outs,
       devices_.outs, services::pickPreferredAudioOutput(devices_.outs)},
      {media::DeviceKind::videoInput, preferences.cameraDeviceId, before.cams, devices_.cams,
       camera}};
  std::optional<DeviceGone> notice;
  for (const auto& [kind, chosen, old, now, next] : kinds) {
    const auto gone = services::findDevice(old, chosen);
    if (!gone || services::findDevice(now, chosen)) continue;
    if (kind == media::DeviceKind::videoInput) {
      preferences.cameraDeviceId.reset();
      ref_.set(preMeetingPreferencesProvider, preferences);
    }
    if (notice) continue;  // one at a time is enough for people
    notice = {kind, services::displayLabel(*gone, old),
              next ? Choice(services::displayLabel(*next, now)) : std::nullopt};
  }
  if (!notice) return;
  kit::logInfo(u"device disconnected: \"%1\" → %2"_s.arg(
      notice->label, notice->replacement.value_or(u"(none)"_s)));
  kit::happened(ref_, deviceGoneProvider, *notice);
}

const kit::Provider<std::shared_ptr<AudioDeviceWatcher>> audioDeviceWatcherProvider{
    "audioDeviceWatcher",
    [](kit::Ref ref) { return std::make_shared<AudioDeviceWatcher>(std::move(ref)); }};

}  // namespace providers
