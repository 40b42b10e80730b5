#include "media/capture/devices.h"

#include <algorithm>

#include <QMediaDevices>
#include <QTimer>

#include "media/capture/pipewire_cameras.h"

namespace media {

namespace {

void append(std::vector<Device>& to, const std::vector<platform::SoundDevice>& list,
            DeviceKind kind) {
  for (const auto& device : list)
    to.push_back(
        {device.id, hardwareOf(device.id), kind, device.name, device.isDefault, device.muted});
}

}  // namespace

std::vector<Device> listDevices() {
  std::vector<Device> devices;
  // Qt's default need not call itself one.
  const QCameraDevice usual = findCamera({});
  for (const QCameraDevice& camera : QMediaDevices::videoInputs())
    devices.push_back({QString::fromUtf8(camera.id()), QString(), DeviceKind::videoInput,
                       camera.description(), camera == usual});
  std::ranges::copy(pipeWireCameras(), std::back_inserter(devices));
  const auto sound = platform::SoundServer::shared()->devices();
  append(devices, sound.microphones, DeviceKind::audioInput);
  append(devices, sound.speakers, DeviceKind::audioOutput);
  return devices;
}

QCameraDevice findCamera(const QString& id) {
  if (id.isEmpty()) return QMediaDevices::defaultVideoInput();
  for (const QCameraDevice& camera : QMediaDevices::videoInputs())
    if (QString::fromUtf8(camera.id()) == id) return camera;
  return {};
}

QString hardwareOf(const QString& deviceId) {
  // PipeWire writes a headset's address in one way for its loudspeaker, in another for its
  // microphone.
  if (deviceId.startsWith(QLatin1StringView("bluez")))
    return deviceId.section(QLatin1Char('.'), 1, 1).replace(QLatin1Char(':'), QLatin1Char('_'));
  const qsizetype first = deviceId.indexOf(QLatin1Char('.')),
                  last = deviceId.lastIndexOf(QLatin1Char('.'));
  return first > 0 && last > first ? deviceId.mid(first + 1, last - first - 1) : QString();
}

DeviceWatcher::DeviceWatcher(std::function<void(const std::vector<Device>&)> changed)
    : changed_(std::move(changed)) {
  connect(new QMediaDevices(this), &QMediaDevices::videoInputsChanged, this, [this] { look(); });
  connect(server_.get(), &platform::SoundServer::devicesChanged, this, [this] { look(); });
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
