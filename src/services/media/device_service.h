// What the program knows about a device from its name: its kind, which one is preferred, what to
// call it. These work on the lists they are given.
#pragma once

#include <optional>

#include "media/media_types.h"

namespace services {

using Devices = std::vector<media::Device>;

struct DeviceLists {
  Devices cams;
  Devices mics;
  Devices outs;
  friend bool operator==(const DeviceLists&, const DeviceLists&) = default;
};
// Each list without the system's second names for the same device.
DeviceLists sortDevices(const Devices& all);
Devices dedupeDevices(const Devices& devices);

enum class AudioDeviceKind {
  bluetooth,
  wiredHeadset,
  speaker,
  earpiece,
  builtIn,
  virtualDevice,
  alias,  // a second name of another device
  displayAudio,
  external
};
AudioDeviceKind audioKindOf(const media::Device& device);

// As the choice of an audio output shows it.
enum class AudioOutputType { bluetooth, headphones, earpiece, speaker, other };
AudioOutputType classifyAudioOutputDevice(const media::Device& output);
// Whether others in the room, and the microphone, hear it.
bool isLoudspeaker(const media::Device& output);

// A Bluetooth headset is found by each of its ids: it has another one whenever its microphone is
// switched on or off.
std::optional<media::Device> findDevice(const Devices& devices, const std::optional<QString>& id);
// None only when there is no device.
std::optional<media::Device> pickPreferredAudioInput(const Devices& mics);
std::optional<media::Device> pickPreferredAudioOutput(const Devices& outs);

// A microphone and an output of one headset, one monitor, one laptop.
bool sameAudioHardware(const media::Device& mic, const media::Device& output);
std::optional<std::pair<media::Device, media::Device>> matchedAudioPair(const Devices& mics,
                                                                        const Devices& outs);
std::optional<media::Device> counterpartFor(const media::Device& device, const Devices& among);

// The label as shown within a list; two equal devices keep what tells them apart.
QString displayLabel(const media::Device& device, const Devices& within);
// Devices without a name are called by the fallback and their number.
QString menuLabel(const media::Device& device, const Devices& within, const QString& fallback);

// Whether a camera looks at the user, so that its preview is drawn as a mirror.
bool cameraLabelIsFront(const QString& label);
std::optional<QString> defaultCameraDeviceId(const Devices& cams);

}  // namespace services
