#include "device_choice.h"

#include "l10n/localization.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

using DeviceId = DeviceChoice::DeviceId;
using providers::ExplicitDeviceChoice;
using providers::PreMeetingPreferences;

DeviceId orNone(const QString& id) { return id.isEmpty() ? std::nullopt : DeviceId(id); }

DeviceId idOf(const std::optional<media::Device>& device) {
  return device ? DeviceId(device->id) : std::nullopt;
}

QString labelOf(const media::Device& device, const services::Devices& within) {
  if (!device.label.trimmed().isEmpty()) return services::displayLabel(device, within);
  const QString id = device.id.trimmed();
  return id.isEmpty() || id == u"default" ? l10n::texts().room_systemDefaultDevice() : id;
}

}  // namespace

QVariantList DeviceChoice::menu(const services::Devices& devices) {
  const auto entry = [](const QString& value, const QString& text) {
    return QVariantMap{{u"value"_s, value}, {u"text"_s, text}};
  };
  QVariantList entries{entry(QString(), l10n::texts().room_sameAsSystem())};
  for (const auto& device : devices) entries += entry(device.id, labelOf(device, devices));
  return entries;
}

void DeviceChoice::start() {
  connect(&l10n::Localization::instance(), &l10n::Localization::changed, this,
          &DeviceChoice::changed);
  devices_ = container().read(providers::mediaDevicesProvider);
  const auto before = container().read(providers::preMeetingPreferencesProvider);
  microphone_ = idOf(services::findDevice(devices_.mics, before.micDeviceId));
  speaker_ = idOf(services::findDevice(devices_.outs, before.audioOutputDeviceId));
  store(&PreMeetingPreferences::cameraDeviceId, services::defaultCameraDeviceId(devices_.cams));

  follow(providers::mediaDevicesProvider, [this](const auto& devices) { adopt(devices); });
  follow(providers::preMeetingPreferencesProvider, [this](const auto&) { Q_EMIT changed(); });
}

// A device that has gone is replaced; what the system chooses stays its own business.
void DeviceChoice::adopt(const services::DeviceLists& devices) {
  devices_ = devices;
  const auto gone = [](const services::Devices& list, const DeviceId& id) {
    return id && !services::findDevice(list, id);
  };
  const DeviceId camera = orNone(this->camera());
  if (gone(devices.cams, camera))
    store(&PreMeetingPreferences::cameraDeviceId, services::defaultCameraDeviceId(devices.cams));
  if (gone(devices.mics, microphone_))
    microphone_ = idOf(services::pickPreferredAudioInput(devices.mics));
  if (gone(devices.outs, speaker_)) {
    speaker_ = idOf(services::pickPreferredAudioOutput(devices.outs));
    store(&PreMeetingPreferences::audioOutputDeviceId, speaker_);
  }
  Q_EMIT changed();
}

QString DeviceChoice::camera() const {
  return container()
      .read(providers::preMeetingPreferencesProvider)
      .cameraDeviceId.value_or(QString());
}

// --- Choosing ---

void DeviceChoice::store(DeviceId PreMeetingPreferences::*field, const DeviceId& id) {
  auto preferences = container().read(providers::preMeetingPreferencesProvider);
  preferences.*field = id;
  container().set(providers::preMeetingPreferencesProvider, preferences);
}

void DeviceChoice::pin(DeviceId ExplicitDeviceChoice::*field, const DeviceId& id) {
  auto choice = container().read(providers::explicitDeviceChoiceProvider);
  choice.*field = id;
  container().set(providers::explicitDeviceChoiceProvider, choice);
}

void DeviceChoice::chooseCamera(const QString& id) {
  store(&PreMeetingPreferences::cameraDeviceId, orNone(id));
  pin(&ExplicitDeviceChoice::camera, orNone(id));
}

void DeviceChoice::chooseMicrophone(const QString& id) {
  microphone_ = orNone(id);
  pin(&ExplicitDeviceChoice::mic, microphone_);
  Q_EMIT changed();
}

void DeviceChoice::chooseSpeaker(const QString& id) {
  speaker_ = orNone(id);
  pin(&ExplicitDeviceChoice::output, speaker_);
  store(&PreMeetingPreferences::audioOutputDeviceId, speaker_);
}

// --- A pair without echo ---

std::optional<DeviceChoice::Pair> DeviceChoice::findBetterPair() const {
  const auto mic = services::findDevice(devices_.mics, microphone_);
  const auto output = services::findDevice(devices_.outs, speaker_);
  if (!mic || !output || !services::isLoudspeaker(*output) ||
      services::sameAudioHardware(*mic, *output))
    return std::nullopt;
  auto pair = services::matchedAudioPair(devices_.mics, devices_.outs);
  if (pair && pair->first.id == mic->id && pair->second.id == output->id) pair.reset();
  return pair;
}

QString DeviceChoice::betterPair() const {
  const auto pair = findBetterPair();
  return pair ? l10n::texts().room_audioSplitUseMatched(labelOf(pair->first, devices_.mics),
                                                        labelOf(pair->second, devices_.outs))
              : QString();
}

void DeviceChoice::useBetterPair() {
  const auto pair = findBetterPair();
  if (!pair) return;
  chooseMicrophone(pair->first.id);
  chooseSpeaker(pair->second.id);
}

}  // namespace ui
