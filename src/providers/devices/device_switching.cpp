#include "providers/devices/device_switching.h"

#include "providers/devices/device_providers.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using Choice = std::optional<QString>;
Choice choiceOf(const QString& id) { return id.isEmpty() ? std::nullopt : Choice(id); }
QString nameOf(const Choice& id) { return id.value_or(u"the system default"_s); }

template <typename T>
void edit(const kit::Ref& ref, const kit::Cell<T>& cell, Choice T::*field, const Choice& choice) {
  auto value = ref.read(cell);
  value.*field = choice;
  ref.set(cell, value);
}

}  // namespace

DeviceSwitching::DeviceSwitching(kit::Ref ref)
    : ref_(std::move(ref)),
      client_(ref_.read(services::mediaClientProvider)),
      control_(ref_.read(localMediaControlProvider)) {}

// --- Camera and microphone ---

kit::Task<> DeviceSwitching::switchCameraDevice(QString id) {
  const auto kept = shared_from_this();
  control_->camera->expectFullSize();
  co_await control_->camera->choose(choiceOf(id), true);
}

kit::Task<> DeviceSwitching::switchMicrophoneDevice(QString id, bool isExplicit) {
  const auto kept = shared_from_this();
  const Choice choice = choiceOf(id);
  if (isExplicit && choice) followCounterpartOutput(*choice);
  try {
    co_await control_->microphone->choose(choice, isExplicit);
  } catch (const media::MediaError&) {
    if (choice) throw;
    kit::logWarning(u"switch to the system default microphone failed: "_s +
                    kit::currentErrorText());
  }
}

void DeviceSwitching::followCounterpartOutput(const QString& microphoneId) {
  if (ref_.read(explicitDeviceChoiceProvider).output) return;
  const auto devices = ref_.read(mediaDevicesProvider);
  const auto microphone = services::findDevice(devices.mics, microphoneId);
  const auto output =
      microphone ? services::counterpartFor(*microphone, devices.outs) : std::nullopt;
  if (!output) return;
  kit::logInfo(uR"(following microphone "%1" to its own output "%2" (shared groupId))"_s.arg(
      microphone->label, output->label));
  kit::spawn(switchAudioOutputDevice(output->id, false), u"[devices] following a microphone"_s);
}

// --- Output ---

kit::Task<> DeviceSwitching::switchAudioOutputDevice(QString id, bool isExplicit) {
  const auto kept = shared_from_this();
  const Choice choice = choiceOf(id);
  if (!co_await useAudioOutput(choice) || !ref_.alive()) co_return;
  edit(ref_, preMeetingPreferencesProvider, &PreMeetingPreferences::audioOutputDeviceId, choice);
  if (isExplicit || !choice)
    edit(ref_, explicitDeviceChoiceProvider, &ExplicitDeviceChoice::output, choice);
}

kit::Task<bool> DeviceSwitching::useAudioOutput(Choice output) {
  const auto kept = shared_from_this();
  try {
    co_return co_await route(output);
  } catch (const std::exception&) {
    kit::logError(u"audio output switch to "_s + nameOf(output) +
                  u" failed; leaving the previous device selected: "_s + kit::currentErrorText());
  }
  if (ref_.alive()) kit::happened(ref_, audioOutputErrorProvider);
  co_return false;
}

kit::Task<bool> DeviceSwitching::route(Choice output) {
  const auto kept = shared_from_this();
  const auto mine = routes_.next();
  const QString id = output.value_or(QString());
  co_await client_->selectAudioOutput(id);
  if (!mine.current() || !ref_.alive()) co_return false;
  ref_.set(selectedAudioOutputProvider, output);
  co_return true;
}

kit::Task<> DeviceSwitching::recoverAudioAfterResume() {
  const auto kept = shared_from_this();
  try {
    if (const Choice selected = ref_.read(selectedAudioOutputProvider)) co_await route(selected);
  } catch (const std::exception&) {
    kit::logWarning(u"recoverAudioAfterResume: output re-assert failed: "_s +
                    kit::currentErrorText());
  }
  co_await control_->microphone->restart();
}

kit::Task<> DeviceSwitching::connected(std::shared_ptr<media::MediaRoom>) {
  const auto outputs = ref_.read(audioOutputDevicesProvider);
  auto output =
      services::findDevice(outputs, ref_.read(preMeetingPreferencesProvider).audioOutputDeviceId);
  if (!output) output = services::findDevice(outputs, ref_.read(selectedAudioOutputProvider));
  const Choice present = output ? Choice(output->id) : std::nullopt;
  co_await route(present);
}

const kit::Provider<std::shared_ptr<DeviceSwitching>> deviceSwitchingProvider{
    "deviceSwitching",
    [](kit::Ref ref) { return std::make_shared<DeviceSwitching>(std::move(ref)); }};

}  // namespace providers
