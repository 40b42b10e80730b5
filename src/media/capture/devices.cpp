#include "media/capture/devices.h"

#include <algorithm>

#include <QMediaDevices>
#include <QTimer>

#include "media/capture/pipewire_cameras.h"
#include "media/frames.h"

namespace media {

namespace {

QString textOf(const QByteArray& id) { return QString::fromUtf8(id); }

template <typename List, typename Default>
auto find(const List& list, const Default& systemDefault, const QString& id) {
  if (id.isEmpty()) return systemDefault;
  for (const auto& device : list)
    if (textOf(device.id()) == id) return device;
  return typename List::value_type{};
}

template <typename List>
void append(std::vector<Device>& to, const List& list, DeviceKind kind) {
  for (const auto& device : list) {
    const QString id = textOf(device.id());
    to.push_back({id, kind == DeviceKind::videoInput ? QString() : hardwareOf(id), kind,
                  device.description(), device.isDefault()});
  }
}

}  // namespace

QAudioFormat soundFormat() {
  QAudioFormat format;
  format.setSampleRate(soundRate);
  format.setChannelCount(1);
  format.setSampleFormat(QAudioFormat::Int16);
  return format;
}

std::vector<Device> listDevices() {
  std::vector<Device> devices;
  append(devices, QMediaDevices::videoInputs(), DeviceKind::videoInput);
  std::ranges::copy(pipeWireCameras(), std::back_inserter(devices));
  append(devices, QMediaDevices::audioInputs(), DeviceKind::audioInput);
  append(devices, QMediaDevices::audioOutputs(), DeviceKind::audioOutput);
  return devices;
}

QAudioDevice findInput(const QString& id) {
  return find(QMediaDevices::audioInputs(), QMediaDevices::defaultAudioInput(), id);
}
QAudioDevice findOutput(const QString& id) {
  return find(QMediaDevices::audioOutputs(), QMediaDevices::defaultAudioOutput(), id);
}
QCameraDevice findCamera(const QString& id) {
  return find(QMediaDevices::videoInputs(), QMediaDevices::defaultVideoInput(), id);
}

QString hardwareOf(const QString& deviceId) {
  const qsizetype first = deviceId.indexOf(QLatin1Char('.')),
                  last = deviceId.lastIndexOf(QLatin1Char('.'));
  return first > 0 && last > first ? deviceId.mid(first + 1, last - first - 1) : QString();
}

DeviceWatcher::DeviceWatcher(std::function<void(const std::vector<Device>&)> changed)
    : changed_(std::move(changed)) {
  auto* const devices = new QMediaDevices(this);
  for (const auto signal : {&QMediaDevices::audioInputsChanged, &QMediaDevices::audioOutputsChanged,
                            &QMediaDevices::videoInputsChanged})
    connect(devices, signal, this, [this] { look(); });
  auto* const timer = new QTimer(this);
  timer->setTimerType(Qt::VeryCoarseTimer);
  connect(timer, &QTimer::timeout, this, [this] { look(); });
  timer->start(2000);
}

void DeviceWatcher::look() {
  auto devices = listDevices();
  if (devices == known_) return;
  known_ = std::move(devices);
  changed_(known_);
}

}  // namespace media
