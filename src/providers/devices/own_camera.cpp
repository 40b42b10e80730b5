#include "providers/devices/own_camera.h"

#include "kit/state/basics.h"
#include "providers/devices/camera_background.h"
#include "providers/devices/device_providers.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {

OwnCamera::OwnCamera(kit::Ref ref)
    : OwnDevice(std::move(ref), media::TrackSource::camera),
      watchdog_(clock_, [this](bool hasShown) { showsNothing(hasShown); }) {
  repairs_ = 5;
}

DeviceSetup OwnCamera::setup() const {
  return {ref_.read(preMeetingPreferencesProvider).cameraDeviceId,
          ref_.read(explicitDeviceChoiceProvider).camera, isSmall_};
}

void OwnCamera::setUp(const DeviceSetup& next) {
  auto preferences = ref_.read(preMeetingPreferencesProvider);
  preferences.cameraDeviceId = next.device;
  ref_.set(preMeetingPreferencesProvider, preferences);
  auto pinned = ref_.read(explicitDeviceChoiceProvider);
  pinned.camera = next.pinned;
  ref_.set(explicitDeviceChoiceProvider, pinned);
  isSmall_ = next.manner;
}

kit::Task<OwnDevice::Track> OwnCamera::open() {
  const auto kept = shared_from_this();
  const auto release = ref_.read(previewCaptureReleaseProvider);
  if (release) co_await (*release)();
  media::CameraOptions options{
      .deviceId = ref_.read(preMeetingPreferencesProvider).cameraDeviceId.value_or(QString())};
  if (isSmall_) {
    options.size = {640, 480};
    options.frameRate = 20;
  }
  // Only one program, and one part of it, can have a camera open.
  const Track present = track();
  if (present && isSame(present->deviceId(), options.deviceId)) present->stop();
  const auto client = ref_.read(services::mediaClientProvider);
  const auto background = ref_.read(cameraBackgroundProvider);
  co_return co_await background->openCamera(client, options);
}

kit::Task<media::Publication> OwnCamera::publish(Track track) {
  return service_->publishCameraTrack(std::move(track), isSmall_ ? 500'000 : 0);
}

// A small one has had its second chance, and may be slow.
void OwnCamera::watch(const Track& track) { watchdog_.watch(track, isSmall_ ? 10s : 3s); }

void OwnCamera::showsNothing(bool hasShown) {
  if (hasShown) {
    kit::logWarning(u"the camera's picture stands still — opening it anew"_s);
    kit::spawn(openAnew(), u"[devices] opening a frozen camera"_s);
  } else if (!isSmall_) {
    kit::logWarning(u"camera delivered no 720p frames in 3s — dropping to VGA 4:3"_s);
    isSmall_ = true;
    kit::spawn(settle(), u"[devices] opening the camera in a smaller size"_s);
  } else {
    kit::logError(u"the camera shows nothing, in no size"_s);
    isSmall_ = false;
    giveUp();
  }
}

void OwnCamera::tellLost() {
  kit::logError(u"the camera is given up until the user turns it on again"_s);
  kit::happened(ref_, cameraLostProvider);
}

}  // namespace providers
