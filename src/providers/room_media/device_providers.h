// The cameras, microphones and outputs of this computer, always as they are now, and which of them
// people chose.
#pragma once

#include "kit/state/notifier.h"
#include "kit/tasks.h"
#include "media/feed.h"
#include "providers/meeting/pre_meeting_preferences.h"
#include "services/media/device_service.h"

namespace providers {

// Follows devices that come and go; a burst of changes is one change.
class MediaDevicesNotifier : public kit::Notifier<services::DeviceLists> {
 protected:
  services::DeviceLists build() override;

 private:
  std::optional<kit::Debounce> settled_;
  media::Tap changes_;
};
inline const kit::NotifierProvider<MediaDevicesNotifier> mediaDevicesProvider{"mediaDevices"};

inline const kit::Provider<services::Devices> audioInputDevicesProvider{
    "audioInputDevices", [](kit::Ref ref) { return ref.watch(mediaDevicesProvider).mics; }};
inline const kit::Provider<services::Devices> videoInputDevicesProvider{
    "videoInputDevices", [](kit::Ref ref) { return ref.watch(mediaDevicesProvider).cams; }};
inline const kit::Provider<services::Devices> audioOutputDevicesProvider{
    "audioOutputDevices", [](kit::Ref ref) { return ref.watch(mediaDevicesProvider).outs; }};

// The chosen camera and microphone are in the PreMeetingPreferences; this is the output in use.
// None means the system's default.
inline const kit::Cell<std::optional<QString>> selectedAudioOutputProvider{"selectedAudioOutput"};

// Devices that people chose themselves. While such a device is there, nothing is chosen for them.
struct ExplicitDeviceChoice {
  std::optional<QString> mic;
  std::optional<QString> camera;
  std::optional<QString> output;
  friend bool operator==(const ExplicitDeviceChoice&, const ExplicitDeviceChoice&) = default;
};
inline const kit::Cell<ExplicitDeviceChoice> explicitDeviceChoiceProvider{"explicitDeviceChoice"};

// A chosen device has vanished; the labels are for people.
struct DeviceGone {
  media::DeviceKind kind;
  QString label;
  std::optional<QString> replacement;
  friend bool operator==(const DeviceGone&, const DeviceGone&) = default;
};
inline const kit::Cell<std::optional<DeviceGone>> deviceGoneProvider{"deviceGone"};

// Whether the chosen camera looks at the user.
inline const kit::Provider<bool> cameraIsFrontProvider{
    "cameraIsFront", [](kit::Ref ref) {
      const auto chosen = ref.watch(preMeetingPreferencesProvider).cameraDeviceId;
      const auto camera = services::findDevice(ref.watch(videoInputDevicesProvider), chosen);
      return !camera || services::cameraLabelIsFront(camera->label);
    }};

}  // namespace providers
