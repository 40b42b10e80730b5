// The cameras, microphones and loudspeakers of this computer.
#pragma once

#include <vector>

#include <QCameraDevice>
#include <QObject>

#include "media/feed.h"
#include "media/media_types.h"
#include "platform/sound/sound_server.h"

namespace media {

std::vector<Device> listDevices();
// An empty id finds the system default; an unknown one gives a null device.
QCameraDevice findCamera(const QString& id);

// What a microphone and a loudspeaker of the same hardware have in common, from the sound server's
// names such as "alsa_input.usb-Maker_Model-00.mono-fallback". Empty for other names.
QString hardwareOf(const QString& deviceId);

// Tells the list whenever it has changed. Not every camera that comes or goes is reported, so it
// also looks by itself every two seconds.
class DeviceWatcher : public QObject {
 public:
  explicit DeviceWatcher(std::function<void(const std::vector<Device>&)> changed);

 private:
  void look();

  const std::shared_ptr<platform::SoundServer> server_ = platform::SoundServer::shared();
  const std::function<void(const std::vector<Device>&)> changed_;
  std::vector<Device> known_ = listDevices();
};

}  // namespace media
