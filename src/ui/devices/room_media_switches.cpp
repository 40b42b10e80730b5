#include "ui/devices/room_media_switches.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/local_media_control.h"
#include "ui/devices/device_errors.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using media::TrackSource;
using providers::deviceButtonProvider;

namespace ui {
namespace {

kit::Task<> attempt(kit::Task<> change, QString failure) {
  try {
    co_await std::move(change);
  } catch (const std::exception&) {
    kit::logWarning(u"[devices] "_s + kit::currentErrorText());
    showAppToast(deviceErrorText(std::current_exception(), failure));
  }
}

}  // namespace

void RoomMediaSwitches::start() {
  const auto look = [this](const auto&) { Q_EMIT changed(); };
  follow(deviceButtonProvider(TrackSource::camera), look);
  follow(deviceButtonProvider(TrackSource::microphone), look);
}

providers::DeviceButton RoomMediaSwitches::camera() const {
  return container().read(deviceButtonProvider(TrackSource::camera));
}
providers::DeviceButton RoomMediaSwitches::microphone() const {
  return container().read(deviceButtonProvider(TrackSource::microphone));
}

void RoomMediaSwitches::toggleCamera() {
  attempt(container().read(providers::localMediaControlProvider)->toggleCamera(),
          l10n::texts().room_unableToUpdateCamera())
      .detach();
}

void RoomMediaSwitches::toggleMicrophone() {
  attempt(container().read(providers::localMediaControlProvider)->toggleMicrophone(),
          l10n::texts().room_unableToUpdateMicrophone())
      .detach();
}

}  // namespace ui
