#include "services/media/device_service.h"

#include <algorithm>

#include <QRegularExpression>
#include <QSet>

#include "kit/log.h"
#include "media/capture/devices.h"

using namespace Qt::StringLiterals;

namespace services {
namespace {

using Kind = AudioDeviceKind;
using media::Device;

QString plain(const QString& text) { return text.trimmed().toLower(); }

// --- Kinds; the first rule that fits decides ---

enum class Test { equals, begins, contains };

struct Rule {
  QString Device::*field;
  Test test;
  QStringList words;
  Kind kind;

  bool fits(const Device& device) const {
    const QString text = plain(device.*field);
    return std::ranges::any_of(words, [&](const QString& word) {
      return test == Test::equals   ? text == word
             : test == Test::begins ? text.startsWith(word)
                                    : text.contains(word);
    });
  }
};

// Some systems name devices and their groups by what they are.
const std::vector<Rule> systemNames{
    {&Device::id, Test::equals, {u"bluetooth"_s}, Kind::bluetooth},
    {&Device::id, Test::equals, {u"wired-headset"_s}, Kind::wiredHeadset},
    {&Device::id, Test::equals, {u"speaker"_s}, Kind::speaker},
    {&Device::id, Test::equals, {u"earpiece"_s}, Kind::earpiece},
    {&Device::groupId, Test::equals, {u"microphone"_s}, Kind::builtIn},
    {&Device::id, Test::begins, {u"microphone-"_s}, Kind::builtIn},
    {&Device::groupId, Test::begins, {u"bluetooth"_s}, Kind::bluetooth},
    {&Device::groupId,
     Test::equals,
     {u"headphones"_s, u"microphonewired"_s, u"headsetmic"_s},
     Kind::wiredHeadset},
    {&Device::groupId, Test::equals, {u"speaker"_s, u"builtinspeaker"_s}, Kind::speaker},
    {&Device::groupId, Test::equals, {u"receiver"_s, u"builtinreceiver"_s}, Kind::earpiece},
    {&Device::groupId, Test::equals, {u"microphonebuiltin"_s, u"builtinmic"_s}, Kind::builtIn},
    {&Device::groupId,
     Test::equals,
     {u"usbaudio"_s, u"lineout"_s, u"linein"_s, u"hdmi"_s, u"airplay"_s, u"caraudio"_s},
     Kind::external}};

const QStringList builtInWords{u"built-in"_s, u"builtin"_s, u"internal"_s, u"macbook"_s,
                               u"default"_s};

const std::vector<Rule> labels{
    {&Device::label,
     Test::contains,
     {u"monitor of"_s, u"loopback"_s, u"virtual"_s, u"vb-audio"_s, u"blackhole"_s, u"soundflower"_s,
      u"stereo mix"_s},
     Kind::virtualDevice},
    {&Device::label,
     Test::contains,
     {u"bluetooth"_s, u"airpods"_s, u"wireless"_s},
     Kind::bluetooth},
    {&Device::label,
     Test::contains,
     {u"headset"_s, u"headphone"_s, u"earbud"_s, u"earphone"_s, u"hands-free"_s, u"handsfree"_s},
     Kind::wiredHeadset},
    {&Device::label, Test::contains, {u"earpiece"_s, u"receiver"_s, u"handset"_s}, Kind::earpiece},
    {&Device::label,
     Test::contains,
     {u"hdmi"_s, u"displayport"_s, u"display"_s, u"monitor"_s},
     Kind::displayAudio},
    {&Device::label, Test::contains, {u"speaker"_s, u"spk"_s, u"built-in output"_s}, Kind::speaker},
    {&Device::label, Test::contains, builtInWords, Kind::builtIn},
    // Linux translates labels, and often names only the maker or the chip.
    {&Device::id, Test::begins, {u"bluez"_s}, Kind::bluetooth},
    {&Device::id, Test::contains, {u"hdmi"_s}, Kind::displayAudio},
    {&Device::id, Test::contains, {u".pci-"_s}, Kind::builtIn}};

const Rule builtInLabel{&Device::label, Test::contains, builtInWords, Kind::builtIn};

bool isAlias(const Device& device) {
  const QString label = plain(device.label);
  return device.id == u"default" || device.id == u"communications" ||
         label.startsWith(u"default -") || label.startsWith(u"communications -");
}

// --- Preferences ---

using Ranking = std::vector<Kind>;
const Ranking inputRanking{Kind::bluetooth,    Kind::wiredHeadset,  Kind::builtIn,
                           Kind::external,     Kind::speaker,       Kind::earpiece,
                           Kind::displayAudio, Kind::virtualDevice, Kind::alias};
const Ranking outputRanking{Kind::bluetooth, Kind::wiredHeadset, Kind::speaker,  Kind::earpiece,
                            Kind::builtIn,   Kind::displayAudio, Kind::external, Kind::alias};
// For a microphone that has its own output.
const Ranking pairRanking{Kind::bluetooth, Kind::wiredHeadset, Kind::external, Kind::builtIn};

std::optional<Device> pickByRanking(const Devices& devices, const Ranking& ranking) {
  for (const Kind kind : ranking) {
    const Device* first = nullptr;
    for (const auto& device : devices) {
      if (audioKindOf(device) != kind) continue;
      if (builtInLabel.fits(device)) return device;
      if (!first) first = &device;
    }
    if (first) return *first;
  }
  return devices.empty() ? std::nullopt : std::optional(devices.front());
}

// One card may have an output for each monitor, too: the one that the system uses, or the best.
template <typename Fits>
std::optional<Device> outputOf(const Devices& outs, Fits isOfThisCard) {
  Devices own;
  std::ranges::copy_if(outs, std::back_inserter(own), isOfThisCard);
  const auto usual = std::ranges::find_if(own, &Device::isDefault);
  return usual == own.end() ? pickByRanking(own, outputRanking) : *usual;
}

// --- Labels ---

QString withoutAliasPrefix(const QString& label) {
  static const QRegularExpression prefix(u"^(Default|Communications) - "_s,
                                         QRegularExpression::CaseInsensitiveOption);
  return label.trimmed().remove(prefix);
}

QString withoutUsbId(const QString& label) {
  static const QRegularExpression suffix(uR"(\s*\([0-9a-f]{4}:[0-9a-f]{4}\)\s*$)"_s,
                                         QRegularExpression::CaseInsensitiveOption);
  return withoutAliasPrefix(label).remove(suffix);
}

}  // namespace

DeviceLists sortDevices(const Devices& all) {
  const auto only = [&](media::DeviceKind kind) {
    Devices some;
    std::ranges::copy_if(all, std::back_inserter(some),
                         [&](const Device& device) { return device.kind == kind; });
    return dedupeDevices(some);
  };
  return {only(media::DeviceKind::videoInput), only(media::DeviceKind::audioInput),
          only(media::DeviceKind::audioOutput)};
}

Devices dedupeDevices(const Devices& devices) {
  const bool onlyAliases = std::ranges::all_of(devices, isAlias);
  Devices kept;
  QStringList dropped;
  QSet<QString> seen;
  for (const auto& device : devices) {
    const QString group = device.groupId.trimmed();
    const QString key =
        group.isEmpty() ? device.id : group + u'|' + withoutAliasPrefix(device.label);
    if ((isAlias(device) && !onlyAliases) || seen.contains(key)) {
      dropped += device.label;
      continue;
    }
    seen += key;
    kept.push_back(device);
  }
  if (!dropped.isEmpty())
    kit::logDebug(u"[devices] %1 enumerated -> %2 after dedupe (dropped: "_s.arg(devices.size())
                      .arg(kept.size()) +
                  dropped.join(u" | ") + u')');
  return kept;
}

AudioDeviceKind audioKindOf(const Device& device) {
  for (const auto& rule : systemNames)
    if (rule.fits(device)) return rule.kind;
  if (isAlias(device)) return Kind::alias;
  for (const auto& rule : labels)
    if (rule.fits(device)) return rule.kind;
  return Kind::external;
}

AudioOutputType classifyAudioOutputDevice(const Device& output) {
  switch (audioKindOf(output)) {
    case Kind::bluetooth:
      return AudioOutputType::bluetooth;
    case Kind::wiredHeadset:
      return AudioOutputType::headphones;
    case Kind::earpiece:
      return AudioOutputType::earpiece;
    case Kind::speaker:
    case Kind::builtIn:
    case Kind::displayAudio:
      return AudioOutputType::speaker;
    default:
      return AudioOutputType::other;
  }
}

bool isLoudspeaker(const Device& output) {
  const Kind kind = audioKindOf(output);
  return kind == Kind::speaker || kind == Kind::builtIn || kind == Kind::displayAudio ||
         kind == Kind::external;
}

std::optional<Device> findDevice(const Devices& devices, const std::optional<QString>& id) {
  if (!id) return std::nullopt;
  auto found = std::ranges::find(devices, *id, &Device::id);
  const QString headset = id->startsWith(u"bluez") ? media::hardwareOf(*id) : QString();
  if (found == devices.end() && !headset.isEmpty())
    found = std::ranges::find(devices, headset, &Device::groupId);
  return found == devices.end() ? std::nullopt : std::optional(*found);
}

std::optional<Device> pickPreferredAudioInput(const Devices& mics) {
  return pickByRanking(mics, inputRanking);
}

std::optional<Device> pickPreferredAudioOutput(const Devices& outs) {
  return pickByRanking(outs, outputRanking);
}

bool sameAudioHardware(const Device& mic, const Device& output) {
  const QString group = mic.groupId.trimmed();
  return (!group.isEmpty() && group == output.groupId.trimmed()) ||
         (builtInLabel.fits(mic) && builtInLabel.fits(output));
}

std::optional<std::pair<Device, Device>> matchedAudioPair(const Devices& mics,
                                                          const Devices& outs) {
  Devices ranked = mics;
  std::ranges::stable_sort(ranked, {}, [](const Device& mic) {
    return std::ranges::find(pairRanking, audioKindOf(mic)) - pairRanking.begin();
  });
  for (const auto& mic : ranked) {
    const auto output =
        outputOf(outs, [&](const Device& one) { return sameAudioHardware(mic, one); });
    if (output) return std::pair(mic, *output);
  }
  return std::nullopt;
}

std::optional<Device> counterpartFor(const Device& device, const Devices& among) {
  const QString group = device.groupId.trimmed();
  return outputOf(
      among, [&](const Device& one) { return !group.isEmpty() && one.groupId.trimmed() == group; });
}

QString displayLabel(const Device& device, const Devices& within) {
  const QString brief = withoutUsbId(device.label);
  const bool ambiguous = std::ranges::any_of(within, [&](const Device& other) {
    return other.id != device.id && withoutUsbId(other.label) == brief;
  });
  return brief.isEmpty() || ambiguous ? withoutAliasPrefix(device.label) : brief;
}

QString menuLabel(const Device& device, const Devices& within, const QString& fallback) {
  if (!device.label.trimmed().isEmpty()) return displayLabel(device, within);
  if (within.size() <= 1) return fallback;
  const auto at = std::ranges::find(within, device.id, &Device::id);
  return fallback + u' ' + QString::number(at == within.end() ? 1 : at - within.begin() + 1);
}

bool cameraLabelIsFront(const QString& label) {
  const QString text = label.toLower();
  return !text.contains(u"back") && !text.contains(u"rear") && !text.contains(u"environment");
}

std::optional<QString> defaultCameraDeviceId(const Devices& cams) {
  if (cams.empty()) return std::nullopt;
  const auto front = std::ranges::find_if(cams, cameraLabelIsFront, &Device::label);
  return front == cams.end() ? cams.front().id : front->id;
}

}  // namespace services
