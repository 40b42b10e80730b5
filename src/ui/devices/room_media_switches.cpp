#include "ui/devices/room_media_switches.h"

#include "kit/tasks.h"
#include "l10n/localization.h"
#include "providers/devices/local_media_control.h"
#include "providers/rights/rights.h"
#include "providers/room_session/room_notifier.h"
#include "ui/widgets/toasts.h"

using namespace Qt::StringLiterals;
using providers::Act, providers::mayProvider;

namespace ui {
namespace {

kit::Task<> attempt(kit::Task<> change, QString failure) {
  try {
    co_await std::move(change);
    co_return;
  } catch (const providers::NotAllowed& refusal) {
    failure = refusal.text();
  } catch (const std::exception&) {
    kit::logWarning(u"[devices] "_s + kit::currentErrorText());
  }
  showAppToast(failure);
}

}  // namespace

void RoomMediaSwitches::start() {
  const auto look = [this](const auto&) { Q_EMIT changed(); };
  follow(providers::roomNotifierProvider, look);
  follow(mayProvider(Act::speak), look);
  follow(mayProvider(Act::film), look);
}

bool RoomMediaSwitches::isCameraOn() const {
  return container().read(providers::roomNotifierProvider).isCameraEnabledForDisplay();
}
bool RoomMediaSwitches::isMicrophoneOn() const {
  return container().read(providers::roomNotifierProvider).isMicrophoneEnabledForDisplay();
}
bool RoomMediaSwitches::isCameraAllowed() const {
  return isCameraOn() || container().read(mayProvider(Act::film));
}
bool RoomMediaSwitches::isMicrophoneAllowed() const {
  return isMicrophoneOn() || container().read(mayProvider(Act::speak));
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
