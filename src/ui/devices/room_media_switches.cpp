#include "ui/devices/room_media_switches.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/local_media_control.h"
#include "providers/room_session/publishing.h"
#include "providers/room_session/room_notifier.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using media::TrackSource;

namespace ui {
namespace {

kit::Task<> attempt(kit::Task<> change, QString failure) {
  try {
    co_await std::move(change);
    co_return;
  } catch (const std::exception&) {
    kit::logWarning(u"[devices] "_s + kit::currentErrorText());
  }
  showAppToast(failure);
}

}  // namespace

void RoomMediaSwitches::start() {
  follow(providers::roomNotifierProvider, [this](const auto&) { Q_EMIT changed(); });
}

bool RoomMediaSwitches::isCameraOn() const {
  return container().read(providers::roomNotifierProvider).isCameraEnabledForDisplay();
}
bool RoomMediaSwitches::isMicrophoneOn() const {
  return container().read(providers::roomNotifierProvider).isMicrophoneEnabledForDisplay();
}
bool RoomMediaSwitches::isCameraAllowed() const {
  return isCameraOn() || providers::mayPublish(container().read(providers::roomNotifierProvider),
                                               TrackSource::camera);
}
bool RoomMediaSwitches::isMicrophoneAllowed() const {
  return isMicrophoneOn() ||
         providers::mayPublish(container().read(providers::roomNotifierProvider),
                               TrackSource::microphone);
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
