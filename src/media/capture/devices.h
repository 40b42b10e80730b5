// The cameras, microphones and loudspeakers of this computer.
#pragma once

#include <vector>

#include <QAudioDevice>
#include <QAudioFormat>
#include <QCameraDevice>
#include <QObject>

#include "media/feed.h"
#include "media/media_types.h"

namespace media {

QAudioFormat soundFormat();

std::vector<Device> listDevices();
// An empty id finds the system default; an unknown one gives a null device.
QAudioDevice findInput(const QString& id);
QAudioDevice findOutput(const QString& id);
QCameraDevice findCamera(const QString& id);

// What a microphone and a loudspeaker of the same hardware have in common, from the sound server's
// names such as "alsa_input.usb-Maker_Model-00.mono-fallback". Empty for other names.
QString hardwareOf(const QString& deviceId);

// Tells the list whenever it has changed. Qt does not report every sound device that comes or goes,
// so it also looks by itself every two seconds.
class DeviceWatcher : public QObject {
 public:
  explicit DeviceWatcher(std::function<void(const std::vector<Device>&)> changed);

 private:
  void look();

  std::function<void(const std::vector<Device>&)> changed_;
  std::vector<Device> known_ = listDevices();
};

}  // namespace media
