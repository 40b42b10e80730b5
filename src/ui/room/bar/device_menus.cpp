#include "device_menus.h"

#include "l10n/localization.h"
#include "providers/devices/camera_background.h"
#include "providers/devices/device_providers.h"
#include "providers/devices/device_switching.h"
#include "providers/room_view/room_view.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using data::BackgroundEffectType;
using providers::MicMode;

struct DeviceSection {
  QString heading;
  services::Devices devices;
  QString nameless;  // what a device without a name is called
  std::optional<QString> chosen;
  // Offers to follow the system. Without a choice of the user's own the program may have made one.
  bool followsSystem = true;
  bool isOwnChoice = false;
};

// Gives the list its rows; `choose` gets an empty id for the system's device.
void addDevices(MenuList& list, const DeviceSection& section, std::function<void(QString)> choose) {
  if (section.devices.empty()) return;
  list.section(section.heading);
  const QString chosen = section.chosen.value_or(QString());
  if (section.followsSystem) {
    const auto texts = l10n::texts();
    const bool byProgram = !chosen.isEmpty() && !section.isOwnChoice;
    list.add(texts.room_sameAsSystem(), [choose] { choose({}); },
             {.checked = chosen.isEmpty(),
              .note = byProgram ? texts.room_deviceAutomatic() : QString()});
  }
  for (const auto& device : section.devices)
    list.add(services::menuLabel(device, section.devices, section.nameless),
             [choose, id = device.id] { choose(id); }, {.checked = device.id == chosen});
}

DeviceSection speakers(const kit::Container& values) {
  const auto texts = l10n::texts();
  return {.heading = texts.room_selectSpeaker(),
          .devices = values.read(providers::audioOutputDevicesProvider),
          .nameless = texts.room_audioSpeaker(),
          .chosen = values.read(providers::selectedAudioOutputProvider),
          .isOwnChoice = values.read(providers::explicitDeviceChoiceProvider).output.has_value()};
}

}  // namespace

// --- Microphone ---

void MicrophoneMenu::start() {
  followAll(providers::mediaDevicesProvider, providers::preMeetingPreferencesProvider,
            providers::explicitDeviceChoiceProvider, providers::selectedAudioOutputProvider,
            providers::micModeProvider);
}

MenuList MicrophoneMenu::makeList() {
  const auto texts = l10n::texts();
  const auto& values = container();
  const auto switching = values.read(providers::deviceSwitchingProvider);
  MenuList list;
  addDevices(list,
             {.heading = texts.room_selectMicrophone(),
              .devices = values.read(providers::audioInputDevicesProvider),
              .nameless = texts.room_microphone(),
              .chosen = values.read(providers::preMeetingPreferencesProvider).micDeviceId,
              .isOwnChoice = values.read(providers::explicitDeviceChoiceProvider).mic.has_value()},
             [this, switching](const QString& id) {
               perform(switching->switchMicrophoneDevice(id),
                       l10n::texts().room_unableToUpdateMicrophone());
             });
  addDevices(list, speakers(values), [this, switching](const QString& id) {
    perform(switching->switchAudioOutputDevice(id), l10n::texts().room_unableToUpdateSpeaker());
  });
  addModes(list);
  list.line();
  list.add(texts.room_audioSettings(), [view = container().holder(providers::roomViewProvider)] {
    view->openSettings(providers::SettingsSection::audio);
  });
  return list;
}

void MicrophoneMenu::addModes(MenuList& list) {
  const auto texts = l10n::texts();
  const MicMode current = container().read(providers::micModeProvider);
  const auto add = [&](MicMode mode, const QString& text) {
    list.add(text,
             [this, mode] {
               perform(container().read(providers::localMediaControlProvider)->setMicMode(mode),
                       l10n::texts().room_micModeFailed());
             },
             {.checked = mode == current});
  };
  list.section(texts.room_micModes());
  add(MicMode::noiseRemoval, texts.room_micModeNoiseRemoval());
  add(MicMode::originalSound, texts.room_micModeOriginalSound());
}

// --- Camera ---

void CameraMenu::start() {
  followAll(providers::mediaDevicesProvider, providers::preMeetingPreferencesProvider,
            providers::backgroundsOfferedProvider);
}

MenuList CameraMenu::makeList() {
  const auto texts = l10n::texts();
  const auto& values = container();
  MenuList list;
  addDevices(list,
             {.heading = texts.room_selectCamera(),
              .devices = values.read(providers::videoInputDevicesProvider),
              .nameless = texts.room_camera(),
              .chosen = values.read(providers::preMeetingPreferencesProvider).cameraDeviceId,
              .followsSystem = false},
             [this](const QString& id) {
               perform(container().read(providers::deviceSwitchingProvider)->switchCameraDevice(id),
                       l10n::texts().room_unableToUpdateCamera());
             });
  if (!list.isEmpty()) list.line();
  if (values.read(providers::backgroundsOfferedProvider)) addBlur(list);
  list.add(texts.room_videoSettings(), [view = container().holder(providers::roomViewProvider)] {
    view->openSettings(providers::SettingsSection::video);
  });
  return list;
}

void CameraMenu::addBlur(MenuList& list) {
  const auto& chosen = container().read(providers::preMeetingPreferencesProvider).backgroundEffect;
  const bool blurred = chosen.type == BackgroundEffectType::blur;
  const auto change = [this, blurred] {
    const auto effect = blurred ? data::BackgroundEffect() : data::BackgroundEffect::blurred();
    perform(container().read(providers::cameraBackgroundProvider)->setBackgroundEffect(effect),
            l10n::texts().room_unableToUpdateCamera());
  };
  list.add(l10n::texts().room_tileBlurBackground(), change, {.checked = blurred});
}

// --- Speaker ---

void SpeakerMenu::start() {
  followAll(providers::mediaDevicesProvider, providers::explicitDeviceChoiceProvider,
            providers::selectedAudioOutputProvider, providers::speakerMutedProvider);
}

MenuList SpeakerMenu::makeList() {
  MenuList list;
  auto section = speakers(container());
  section.heading = l10n::texts().room_audioOutput();
  addDevices(list, section, [this](const QString& id) {
    perform(container().read(providers::deviceSwitchingProvider)->switchAudioOutputDevice(id),
            l10n::texts().room_unableToUpdateSpeaker());
  });
  return list;
}

QString SpeakerMenu::picture() const {
  if (container().read(providers::speakerMutedProvider)) return u"speaker-slash"_s;
  using enum services::AudioOutputType;
  const auto output =
      services::findDevice(container().read(providers::audioOutputDevicesProvider),
                           container().read(providers::selectedAudioOutputProvider));
  switch (output ? services::classifyAudioOutputDevice(*output) : speaker) {
    case bluetooth:
      return u"headset"_s;
    case headphones:
      return u"headphones"_s;
    case earpiece:
      return u"phone-call"_s;
    default:
      return u"speaker-high"_s;
  }
}

}  // namespace ui
