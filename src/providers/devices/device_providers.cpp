#include "providers/devices/device_providers.h"

#include "kit/state/basics.h"
#include "services/media/media_client_provider.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

// The system's default stands in for a device that is not there.
std::optional<media::Device> inUse(const services::Devices& devices,
                                   const std::optional<QString>& chosen) {
  if (const auto device = services::findDevice(devices, chosen)) return device;
  const auto usual = std::ranges::find_if(devices, &media::Device::isDefault);
  return usual == devices.end() ? std::nullopt : std::optional(*usual);
}

bool isMuted(const std::optional<media::Device>& device) { return device && device->muted; }

const kit::Provider<std::optional<media::Device>> microphoneInUseProvider{
    "microphoneInUse", [](kit::Ref ref) {
      return inUse(ref.watch(audioInputDevicesProvider),
                   ref.watch(preMeetingPreferencesProvider).micDeviceId);
    }};

}  // namespace

services::DeviceLists MediaDevicesNotifier::build() {
  const auto client = ref().read(services::mediaClientProvider);
  settled_.emplace(ref().read(kit::clockProvider), 250ms);
  changes_ = client->deviceChanges().listen([this](const services::Devices& devices) {
    settled_->call([this, devices] {
      kit::logDebug(u"[devices] now there are %1"_s.arg(devices.size()));
      setState(services::sortDevices(devices));
    });
  });
  ref().onDispose([this] {
    changes_.end();
    settled_.reset();
  });
  return services::sortDevices(client->devices());
}

const kit::NotifierProvider<MediaDevicesNotifier> mediaDevicesProvider{"mediaDevices",
                                                                       kit::Keep::always};
const kit::Provider<services::Devices> audioInputDevicesProvider{
    "audioInputDevices", [](kit::Ref ref) { return ref.watch(mediaDevicesProvider).mics; }};
const kit::Provider<services::Devices> videoInputDevicesProvider{
    "videoInputDevices", [](kit::Ref ref) { return ref.watch(mediaDevicesProvider).cams; }};
const kit::Provider<services::Devices> audioOutputDevicesProvider{
    "audioOutputDevices", [](kit::Ref ref) { return ref.watch(mediaDevicesProvider).outs; }};
const kit::Family<kit::Cell<kit::News<>>, media::TrackSource> deviceTurnedOffProvider{
    "deviceTurnedOff", kit::News<>(), kit::Keep::always};
const kit::Cell<std::optional<QString>> selectedAudioOutputProvider{"selectedAudioOutput"};
const kit::Cell<ExplicitDeviceChoice> explicitDeviceChoiceProvider{"explicitDeviceChoice"};
const kit::Cell<kit::News<DeviceGone>> deviceGoneProvider{"deviceGone", {}, kit::Keep::always};
const kit::Provider<bool> microphoneMutedProvider{
    "microphoneMuted", [](kit::Ref ref) { return isMuted(ref.watch(microphoneInUseProvider)); }};
const kit::Provider<bool> speakerMutedProvider{
    "speakerMuted", [](kit::Ref ref) {
      return isMuted(
          inUse(ref.watch(audioOutputDevicesProvider), ref.watch(selectedAudioOutputProvider)));
    }};

kit::Subscription onMutedReplaced(const kit::state::Reader& values, std::function<void()> call) {
  return values.subscribe(microphoneInUseProvider,
                          [call = std::move(call)](const auto* former, const auto& now) {
                            if (former && isMuted(*former) && (!now || now->id != (*former)->id))
                              call();
                          });
}

const kit::Provider<bool> cameraIsFrontProvider{
    "cameraIsFront", [](kit::Ref ref) {
      const auto chosen = ref.watch(preMeetingPreferencesProvider).cameraDeviceId;
      const auto camera = services::findDevice(ref.watch(videoInputDevicesProvider), chosen);
      return !camera || services::cameraLabelIsFront(camera->label);
    }};

}  // namespace providers
