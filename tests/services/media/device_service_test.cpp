#include "services/media/device_service.h"
#include "providers/devices/device_providers.h"
#include "testing/testing.h"

using namespace services;
using namespace Qt::StringLiterals;
using media::Device;
using Kind = AudioDeviceKind;

namespace {

Device named(const QString& label, const QString& id = {}, const QString& group = {}) {
  return {id.isEmpty() ? label : id, group, media::DeviceKind::audioOutput, label};
}

QStringList labelsOf(const Devices& devices) {
  QStringList labels;
  for (const auto& device : devices) labels += device.label;
  return labels;
}

TEST(Devices, AreOfAKind) {
  const std::pair<Device, Kind> cases[] = {
      {named(u"x"_s, u"Wired-Headset"_s), Kind::wiredHeadset},
      {named(u"Front"_s, u"microphone-2"_s), Kind::builtIn},
      {named(u"Speaker"_s, u"7"_s, u"USBAudio"_s), Kind::external},
      {named(u"Default - Headset"_s), Kind::alias},
      {named(u"Anything"_s, u"communications"_s), Kind::alias},
      {named(u"Monitor of Built-in Audio"_s), Kind::virtualDevice},
      {named(u"CABLE Output (VB-Audio)"_s), Kind::virtualDevice},
      {named(u"Bluetooth Hands-Free"_s), Kind::bluetooth},
      {named(u"USB Headphones"_s), Kind::wiredHeadset},
      {named(u"DELL Monitor"_s), Kind::displayAudio},
      {named(u"Built-in Output"_s), Kind::speaker},
      {named(u"Internal Microphone"_s), Kind::builtIn},
      {named(u"Audio interne Stéréo"_s, u"alsa_output.pci-0000_00_1f.3.analog-stereo"_s),
       Kind::builtIn},
      {named(u"WH-1000XM4"_s, u"bluez_output.00_1F.1"_s), Kind::bluetooth},
      {named(u"Radeon"_s, u"alsa_output.pci-0000_04_00.1.hdmi-surround"_s), Kind::displayAudio},
      {named(u"Scarlett 2i2"_s), Kind::external}};
  for (const auto& [device, kind] : cases)
    EXPECT_EQ(audioKindOf(device), kind) << device.label.toStdString();
  EXPECT_TRUE(isLoudspeaker(named(u"DELL Monitor"_s)));
  EXPECT_FALSE(isLoudspeaker(named(u"AirPods"_s)));
  EXPECT_EQ(classifyAudioOutputDevice(named(u"DELL Monitor"_s)), AudioOutputType::speaker);
  EXPECT_EQ(classifyAudioOutputDevice(named(u"Scarlett 2i2"_s)), AudioOutputType::other);
}

TEST(Devices, AreListedOnce) {
  const Device plain = named(u"Speakers"_s, u"1"_s, u"g"_s);
  const std::pair<Devices, QStringList> cases[] = {
      {{named(u"Default - Speakers"_s, u"2"_s, u"g"_s), plain,
        named(u"Communications - Speakers"_s, u"3"_s, u"g"_s)},
       {u"Speakers"_s}},
      {{named(u"Twin"_s, u"1"_s), named(u"Twin"_s, u"2"_s)}, {u"Twin"_s, u"Twin"_s}},
      {{named(u"A"_s, u"default"_s), named(u"B"_s, u"communications"_s)}, {u"A"_s, u"B"_s}},
      {{plain, plain}, {u"Speakers"_s}}};
  for (const auto& [devices, labels] : cases) EXPECT_EQ(labelsOf(dedupeDevices(devices)), labels);
}

TEST(Devices, ThatSuitBestArePreferred) {
  struct Case {
    QStringList labels;
    QString input;
    QString output;
  };
  const Case cases[] = {
      {{u"Array"_s, u"Internal Mic"_s}, u"Internal Mic"_s, u"Internal Mic"_s},
      {{u"Speaker"_s, u"USB Headset"_s, u"AirPods"_s}, u"AirPods"_s, u"AirPods"_s},
      {{u"HDMI"_s, u"Scarlett"_s}, u"Scarlett"_s, u"HDMI"_s},
      {{u"Headset"_s, u"Internal Headset"_s}, u"Internal Headset"_s, u"Internal Headset"_s},
      {{u"VB-Audio"_s}, u"VB-Audio"_s, u"VB-Audio"_s}};
  for (const auto& one : cases) {
    Devices devices;
    for (const auto& label : one.labels) devices.push_back(named(label));
    EXPECT_EQ(pickPreferredAudioInput(devices)->label, one.input);
    EXPECT_EQ(pickPreferredAudioOutput(devices)->label, one.output);
  }
  EXPECT_FALSE(pickPreferredAudioInput({}));
}

TEST(Devices, OfOneHardwareBelongTogether) {
  const Device laptopMic = named(u"Internal Mic"_s), laptop = named(u"Built-in Speaker"_s);
  const Device headsetMic = named(u"Headset Mic"_s, u"m"_s, u"usb"_s);
  const Device headset = named(u"Headset"_s, u"o"_s, u"usb"_s);
  EXPECT_EQ(matchedAudioPair({laptopMic, headsetMic}, {laptop, headset}),
            std::pair(headsetMic, headset));
  EXPECT_EQ(matchedAudioPair({laptopMic}, {headset, laptop}), std::pair(laptopMic, laptop));
  EXPECT_FALSE(matchedAudioPair({named(u"Webcam"_s)}, {laptop, headset}));
  EXPECT_EQ(counterpartFor(headsetMic, {laptop, headset}), headset);
  EXPECT_FALSE(counterpartFor(laptopMic, {laptop, headset}));

  // One card for all.
  const Device ownMic = named(u"Digital Microphone"_s, u"m"_s, u"pci"_s);
  Device screen = named(u"HDMI / DisplayPort 3"_s, u"s"_s, u"pci"_s);
  const Device speaker = named(u"Speaker"_s, u"o"_s, u"pci"_s);
  EXPECT_EQ(counterpartFor(ownMic, {screen, speaker}), speaker);
  EXPECT_EQ(matchedAudioPair({ownMic}, {screen, speaker}), std::pair(ownMic, speaker));
  screen.isDefault = true;
  EXPECT_EQ(counterpartFor(ownMic, {speaker, screen}), screen) << "he hears them there";
}

TEST(Devices, HaveLabelsForPeople) {
  const Device one = named(u"C920 (046d:082d)"_s, u"1"_s),
               two = named(u"C920 (046d:0892)"_s, u"2"_s);
  EXPECT_EQ(displayLabel(one, {one}), u"C920"_s);
  EXPECT_EQ(displayLabel(one, {one, two}), one.label);
  EXPECT_EQ(displayLabel(named(u"default - Headset"_s), {}), u"Headset"_s);
  EXPECT_EQ(displayLabel(named(u"(046d:082d)"_s), {}), u"(046d:082d)"_s);
  const Device blank = named(u" "_s, u"a"_s), other = named(u""_s, u"b"_s);
  EXPECT_EQ(menuLabel(other, {blank, other}, u"Camera"_s), u"Camera 2"_s);
  EXPECT_EQ(menuLabel(other, {other}, u"Camera"_s), u"Camera"_s);
}

TEST(Cameras, ThatLookAtTheUserComeFirst) {
  const Device rear = named(u"REAR camera"_s), front = named(u"Integrated"_s);
  EXPECT_EQ(defaultCameraDeviceId({rear, front}), front.id);
  EXPECT_EQ(defaultCameraDeviceId({rear}), rear.id);
  EXPECT_EQ(defaultCameraDeviceId({}), std::nullopt);
}

}  // namespace
