#include "providers/devices/device_switching.h"

#include "providers/devices/device_providers.h"
#include "providers/rights/rights.h"

using namespace Qt::StringLiterals;

namespace providers {
namespace {

using Choice = std::optional<QString>;
using Source = media::TrackSource;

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
      control_(ref_.read(localMediaControlProvider)),
      tracks_(ref_.read(services::localTracksProvider)) {}

// --- While the host forbids it ---

bool DeviceSwitching::isForbidden(Source source) const {
  return !ref_.read(mayProvider(actOf(source)));
}

// What is muted would come back as the former device.
kit::Task<> DeviceSwitching::chooseForLater(Source source, bool isExplicit) {
  const auto kept = shared_from_this();
  co_await tracks_->unpublish(source);
  if (isExplicit) throw NotAllowed(actOf(source));
}

// --- Camera ---

DeviceSwitching::Selection DeviceSwitching::cameraSelection() const {
  return {ref_.read(preMeetingPreferencesProvider).cameraDeviceId,
          ref_.read(explicitDeviceChoiceProvider).camera};
}

void DeviceSwitching::selectCamera(const Selection& camera) {
  edit(ref_, preMeetingPreferencesProvider, &PreMeetingPreferences::cameraDeviceId, camera.device);
  edit(ref_, explicitDeviceChoiceProvider, &ExplicitDeviceChoice::camera, camera.pin);
}

kit::Task<> DeviceSwitching::switchCameraDevice(QString id) {
  const auto kept = shared_from_this();
  const Choice choice = choiceOf(id);
  if (!camera_.attempts) camera_.selection = cameraSelection();
  selectCamera({choice, choice});
  control_->expectFullCamera();
  if (isForbidden(Source::camera)) co_return co_await chooseForLater(Source::camera, true);
  if (!tracks_->track(Source::camera) && !camera_.attempts) co_return;
  const Attempt attempt(camera_);
  try {
    co_await control_->runCameraOp([this] { return replaceCamera(); });
  } catch (const std::exception&) {
    kit::logWarning(u"camera switch to "_s + nameOf(choice) +
                    u" failed — restoring the previous selection ("_s +
                    nameOf(camera_.selection.device) + u"): "_s + kit::currentErrorText());
    if (ref_.alive() && cameraSelection().device == choice) selectCamera(camera_.selection);
    throw;
  }
}

// The last choice, also when it came while this operation waited. What works is noted here: a later
// one may fail before anybody hears of this.
kit::Task<> DeviceSwitching::replaceCamera() {
  const auto kept = shared_from_this();
  const Selection tried = cameraSelection();
  if (const auto present = tracks_->track(Source::camera))
    co_await control_->publishCamera(present->isMuted());
  else if (control_->isCameraWanted())  // the choice before this one has failed
    co_await control_->publishCamera(false);
  camera_.selection = tried;
}

// --- Microphone ---

DeviceSwitching::Selection DeviceSwitching::microphoneSelection() const {
  return {ref_.read(preMeetingPreferencesProvider).micDeviceId,
          ref_.read(explicitDeviceChoiceProvider).mic};
}

void DeviceSwitching::selectMicrophone(const Selection& microphone) {
  edit(ref_, preMeetingPreferencesProvider, &PreMeetingPreferences::micDeviceId, microphone.device);
  edit(ref_, explicitDeviceChoiceProvider, &ExplicitDeviceChoice::mic, microphone.pin);
}

kit::Task<> DeviceSwitching::switchMicrophoneDevice(QString id, bool isExplicit) {
  const auto kept = shared_from_this();
  const Choice choice = choiceOf(id);
  const Selection before = microphoneSelection();
  if (!microphone_.attempts) microphone_.selection = before;
  selectMicrophone({choice, isExplicit || !choice ? choice : before.pin});
  if (isExplicit && choice) followCounterpartOutput(*choice);
  if (isForbidden(Source::microphone))
    co_return co_await chooseForLater(Source::microphone, isExplicit);
  const Attempt attempt(microphone_);
  try {
    co_await control_->runMicOp([this, isExplicit] { return replaceMicrophone(isExplicit); });
  } catch (const std::exception&) {
    kit::logWarning(u"mic switch to "_s + nameOf(choice) +
                    u" failed — restoring the previous selection ("_s +
                    nameOf(microphone_.selection.device) + u"): "_s + kit::currentErrorText());
    if (!choice || !ref_.alive()) co_return;
    if (microphoneSelection().device == choice) selectMicrophone(microphone_.selection);
    throw;
  }
}

// The device behind an id, also behind none.
QString DeviceSwitching::microphoneBehind(const QString& id) const {
  if (!id.isEmpty()) return id;
  for (const auto& device : ref_.read(audioInputDevicesProvider))
    if (device.isDefault) return device.id;
  return id;
}

kit::Task<> DeviceSwitching::replaceMicrophone(bool isExplicit) {
  const auto kept = shared_from_this();
  const auto present = tracks_->track(Source::microphone);
  const Selection tried = microphoneSelection();
  const QString chosen = tried.device.value_or(QString());
  // People would hear the gap.
  const bool isThere =
      present && !isExplicit && microphoneBehind(present->deviceId()) == microphoneBehind(chosen);
  if (present && !isThere)
    co_await control_->publishMicrophone(present->isMuted());
  else if (!present && control_->isMicrophoneLost())
    co_await control_->publishMicrophone(false);  // it was unplugged while on
  microphone_.selection = tried;
}

void DeviceSwitching::followCounterpartOutput(const QString& microphoneId) {
  if (ref_.read(explicitDeviceChoiceProvider).output) return;
  const auto devices = ref_.read(mediaDevicesProvider);
  const auto microphone = services::findDevice(devices.mics, microphoneId);
  const auto output =
      microphone ? services::counterpartFor(*microphone, devices.outs) : std::nullopt;
  if (!output || output->id == ref_.read(selectedAudioOutputProvider)) return;
  kit::logInfo(uR"(following microphone "%1" to its own output "%2" (shared groupId))"_s.arg(
      microphone->label, output->label));
  kit::spawn(switchAudioOutputDevice(output->id, false), u"[devices] following a microphone"_s);
}

// --- Output ---

kit::Task<> DeviceSwitching::switchAudioOutputDevice(QString id, bool isExplicit) {
  const auto kept = shared_from_this();
  const Choice choice = choiceOf(id);
  bool isLast = false;
  try {
    isLast = co_await route(choice);
  } catch (const std::exception&) {
    kit::logError(u"audio output switch to "_s + nameOf(choice) +
                  u" failed; leaving the previous device selected: "_s + kit::currentErrorText());
    if (ref_.alive()) kit::happened(ref_, audioOutputErrorProvider);
    co_return;
  }
  if (!isLast || !ref_.alive()) co_return;
  edit(ref_, preMeetingPreferencesProvider, &PreMeetingPreferences::audioOutputDeviceId, choice);
  if (isExplicit || !choice)
    edit(ref_, explicitDeviceChoiceProvider, &ExplicitDeviceChoice::output, choice);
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

kit::Task<> DeviceSwitching::reassertAudioOutput() {
  const auto kept = shared_from_this();
  const Choice selected = ref_.read(selectedAudioOutputProvider);
  if (selected) co_await route(selected);
}

kit::Task<> DeviceSwitching::connected(std::shared_ptr<media::MediaRoom>) {
  const auto chosen = ref_.read(preMeetingPreferencesProvider).audioOutputDeviceId;
  const auto output = services::findDevice(ref_.read(audioOutputDevicesProvider), chosen);
  const Choice present = output ? Choice(output->id) : std::nullopt;
  co_await route(present);
}

const kit::Provider<std::shared_ptr<DeviceSwitching>> deviceSwitchingProvider{
    "deviceSwitching",
    [](kit::Ref ref) { return std::make_shared<DeviceSwitching>(std::move(ref)); }};

}  // namespace providers
