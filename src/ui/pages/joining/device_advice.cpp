#include "device_advice.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/audio_device_watcher.h"
#include "providers/devices/device_switching.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

// The system's own choice stays its business.
bool isGone(const services::Devices& devices, const std::optional<QString>& id) {
  return id && !services::findDevice(devices, id);
}

}  // namespace

void DeviceAdvice::start() {
  // The system's default stands in for what is not there.
  auto choice = container().read(providers::preMeetingPreferencesProvider);
  const auto devices = container().read(providers::mediaDevicesProvider);
  if (isGone(devices.mics, choice.micDeviceId)) choice.micDeviceId.reset();
  container().set(providers::preMeetingPreferencesProvider, choice);
  if (isGone(devices.outs, container().read(providers::selectedAudioOutputProvider)))
    container().read(providers::deviceSwitchingProvider)->useAudioOutput(std::nullopt).detach();

  follow(providers::mediaDevicesProvider, [this](const auto& now) { replaceMissing(now); });
  follow(providers::preMeetingPreferencesProvider, [this](const auto&) { Q_EMIT changed(); });
  follow(providers::selectedAudioOutputProvider, [this](const auto&) { Q_EMIT changed(); });
}

void DeviceAdvice::replaceMissing(const services::DeviceLists& devices) {
  auto choice = container().read(providers::preMeetingPreferencesProvider);
  // Each meeting begins with the camera that looks at the user, also where it comes only now.
  const bool hadCamera = std::exchange(hasCamera_, !devices.cams.empty());
  if (!hadCamera || isGone(devices.cams, choice.cameraDeviceId))
    choice.cameraDeviceId = services::defaultCameraDeviceId(devices.cams);
  container().set(providers::preMeetingPreferencesProvider, choice);
  kit::spawn(container().read(providers::audioDeviceWatcherProvider)->refresh(),
             u"[devices] choosing for the preview"_s);
  Q_EMIT changed();
}

std::optional<DeviceAdvice::Pair> DeviceAdvice::findBetterPair() const {
  const auto devices = container().read(providers::mediaDevicesProvider);
  const auto mic = services::findDevice(
      devices.mics, container().read(providers::preMeetingPreferencesProvider).micDeviceId);
  const auto output =
      services::findDevice(devices.outs, container().read(providers::selectedAudioOutputProvider));
  if (!mic || !output || !services::isLoudspeaker(*output) ||
      services::sameAudioHardware(*mic, *output))
    return std::nullopt;
  const auto pair = services::matchedAudioPair(devices.mics, devices.outs);
  const bool same = pair && pair->first.id == mic->id && pair->second.id == output->id;
  return same ? std::nullopt : pair;
}

QString DeviceAdvice::betterPair() const {
  const auto pair = findBetterPair();
  if (!pair) return {};
  const auto devices = container().read(providers::mediaDevicesProvider);
  return l10n::texts().room_audioSplitUseMatched(
      services::displayLabel(pair->first, devices.mics),
      services::displayLabel(pair->second, devices.outs));
}

void DeviceAdvice::useBetterPair() {
  if (const auto pair = findBetterPair())
    kit::spawn(use(*pair), u"[devices] taking two that belong together"_s);
}

kit::Task<> DeviceAdvice::use(Pair pair) {
  const auto switching = container().read(providers::deviceSwitchingProvider);
  co_await switching->switchMicrophoneDevice(pair.first.id);
  co_await switching->switchAudioOutputDevice(pair.second.id);
}

}  // namespace ui
