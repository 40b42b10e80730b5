// The cameras, microphones and outputs of this computer, always as they are now, and which of them
// people chose.
#pragma once

#include "kit/state/news.h"
#include "kit/state/notifier.h"
#include "kit/tasks.h"
#include "media/feed.h"
#include "providers/joining/pre_meeting_preferences.h"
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
extern const kit::NotifierProvider<MediaDevicesNotifier> mediaDevicesProvider;

extern const kit::Provider<services::Devices> audioInputDevicesProvider;
extern const kit::Provider<services::Devices> videoInputDevicesProvider;
extern const kit::Provider<services::Devices> audioOutputDevicesProvider;

// Whether the user wants to be seen, or heard.
constexpr bool PreMeetingPreferences::* wishFor(media::TrackSource source) {
  return source == media::TrackSource::camera ? &PreMeetingPreferences::cameraEnabled
                                              : &PreMeetingPreferences::micEnabled;
}
// A press, somebody else or something else has turned it off.
extern const kit::Family<kit::Cell<kit::News<>>, media::TrackSource> deviceTurnedOffProvider;

// The chosen devices are in the PreMeetingPreferences; this is the output in use, another one while
// the chosen one is not there. None means the system's default.
extern const kit::Cell<std::optional<QString>> selectedAudioOutputProvider;

// Devices that people chose themselves. While such a device is there, nothing is chosen for them.
struct ExplicitDeviceChoice {
  std::optional<QString> mic;
  std::optional<QString> camera;
  std::optional<QString> output;
  friend bool operator==(const ExplicitDeviceChoice&, const ExplicitDeviceChoice&) = default;
};
extern const kit::Cell<ExplicitDeviceChoice> explicitDeviceChoiceProvider;

// A chosen device has vanished; the labels are for people.
struct DeviceGone {
  media::DeviceKind kind;
  QString label;
  std::optional<QString> replacement;
  friend bool operator==(const DeviceGone&, const DeviceGone&) = default;
};
extern const kit::Cell<kit::News<DeviceGone>> deviceGoneProvider;

// Whether the system lets nothing of it through, because people or a key have muted it there.
extern const kit::Provider<bool> microphoneMutedProvider;
extern const kit::Provider<bool> speakerMutedProvider;
// Calls whenever another microphone takes the place of one that the system mutes: nobody has muted
// that one, and nobody has asked to be heard by it.
kit::Subscription onMutedReplaced(const kit::state::Reader& values, std::function<void()> call);

// Whether the chosen camera looks at the user.
extern const kit::Provider<bool> cameraIsFrontProvider;

}  // namespace providers
