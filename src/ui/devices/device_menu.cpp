#include "ui/devices/device_menu.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/device_providers.h"
#include "providers/devices/device_switching.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"
#include "services/media/device_service.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;

namespace ui {
namespace {

// What differs between the kinds.
struct Rules {
  QString (l10n::AppLocalizations::*label)() const;
  services::Devices services::DeviceLists::*devices;
  // Sound is heard where it was brought last, not where the user wants it: nothing to read there.
  std::optional<QString> providers::PreMeetingPreferences::*chosen;
  std::optional<QString> providers::ExplicitDeviceChoice::*pinned;
};

const Rules& rulesOf(DeviceMenu::Kind kind) {
  using Texts = l10n::AppLocalizations;
  using Lists = services::DeviceLists;
  using Choice = providers::PreMeetingPreferences;
  using Pins = providers::ExplicitDeviceChoice;
  static const std::array<Rules, 3> rules{
      Rules{&Texts::room_camera, &Lists::cams, &Choice::cameraDeviceId, &Pins::camera},
      Rules{&Texts::room_microphone, &Lists::mics, &Choice::micDeviceId, &Pins::mic},
      Rules{&Texts::room_audioSpeaker, &Lists::outs, nullptr, &Pins::output}};
  return rules[kind];
}

QVariantMap entry(const QString& id, const QString& text) {
  return {{u"id"_s, id}, {u"text"_s, text}};
}

}  // namespace

void DeviceMenu::start() {
  const auto again = [this](const auto&) { Q_EMIT changed(); };
  follow(providers::mediaDevicesProvider, [this](const auto&) { list(); });
  follow(providers::preMeetingPreferencesProvider, again);
  follow(providers::explicitDeviceChoiceProvider, again);
  follow(providers::selectedAudioOutputProvider, again);
}

QString DeviceMenu::label() const { return (l10n::texts().*rulesOf(kind_).label)(); }

void DeviceMenu::list() {
  const auto devices = container().read(providers::mediaDevicesProvider).*rulesOf(kind_).devices;
  QVariantList entries;
  if (kind_ != Camera || systemCamera_) entries += entry({}, l10n::texts().room_sameAsSystem());
  for (const auto& device : devices)
    entries += entry(device.id, services::menuLabel(device, devices, label()));
  // An open select closes when its list is exchanged.
  if (std::exchange(entries_, entries) != entries) Q_EMIT entriesChanged();
  Q_EMIT changed();
}

DeviceMenu::DeviceId DeviceMenu::inUse() const {
  const auto chosen = rulesOf(kind_).chosen;
  return chosen ? container().read(providers::preMeetingPreferencesProvider).*chosen
                : container().read(providers::selectedAudioOutputProvider);
}

int DeviceMenu::chosen() const {
  const auto find = [this](const DeviceId& id) {
    for (int i = 0; i < entries_.size(); ++i)
      if (entries_[i].toMap()[u"id"_s] == id.value_or(QString())) return i;
    return -1;
  };
  const int found = find(inUse());
  if (found >= 0 || kind_ != Camera) return std::max(0, found);
  return find(
      services::defaultCameraDeviceId(container().read(providers::mediaDevicesProvider).cams));
}

QString DeviceMenu::note() const {
  const auto pins = container().read(providers::explicitDeviceChoiceProvider);
  return kind_ == Camera || pins.*rulesOf(kind_).pinned ? QString()
                                                        : l10n::texts().room_deviceAutomaticNote();
}

void DeviceMenu::choose(int index) {
  if (index >= 0 && index < entries_.size())
    kit::spawn(use(entries_[index].toMap()[u"id"_s].toString()), u"[devices] a choice"_s);
}

kit::Task<> DeviceMenu::use(QString id) {
  const auto open = life();
  const Kind kind = kind_;
  const auto switching = container().read(providers::deviceSwitchingProvider);
  const auto outputErrors = container().read(providers::audioOutputErrorProvider);
  bool failed = false;
  QString problem = l10n::texts().room_deviceSwitchFailed();
  try {
    if (kind == Camera) co_await switching->switchCameraDevice(id);
    if (kind == Microphone) co_await switching->switchMicrophoneDevice(id);
    if (kind == Speaker) co_await switching->switchAudioOutputDevice(id);
  } catch (const providers::NotAllowed& refusal) {
    problem = refusal.text();
    failed = true;
  } catch (const std::exception&) {
    kit::logDebug(u"[devices] device switch failed: "_s + kit::currentErrorText());
    failed = true;
  }
  if (!open) co_return;
  // In a meeting the room says so.
  if (container().read(providers::audioOutputErrorProvider) != outputErrors &&
      !container().read(providers::roomNotifierProvider).isLive())
    failed = true;
  if (failed) showAppToast(problem);
  Q_EMIT changed();
}

}  // namespace ui
