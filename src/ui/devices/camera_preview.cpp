#include "ui/devices/camera_preview.h"

#include "kit/state/basics.h"
#include "providers/devices/camera_background.h"
#include "providers/devices/device_providers.h"
#include "providers/room_session/room_notifier.h"
#include "services/media/media_client_provider.h"

using namespace Qt::StringLiterals;

namespace ui {

CameraPicture CameraPreview::build() {
  const auto clock = ref().read(kit::clockProvider);
  const auto open = [this, client = ref().read(services::mediaClientProvider),
                     background =
                         ref().read(providers::cameraBackgroundProvider)](const QString& device) {
    media::CameraOptions options{.deviceId = device};
    if (silent_ == device) options.size = {640, 480};
    return background->openCamera(client, options);
  };
  capture_ = std::make_shared<HeldCapture>(
      clock, HeldCapture::Owner{[this] { return wanted(); }, open, [this] { present(); }});
  watchdog_.emplace(clock, [this](bool) { showsNothing(); });
  const auto again = [capture = capture_](const auto*, const auto&) { capture->update(); };
  ref().listen(providers::roomNotifierProvider, again);
  ref().listen(providers::deviceOpStateProvider, again);
  ref().listen(providers::videoInputDevicesProvider, again);
  ref().listen(providers::preMeetingPreferencesProvider, again);
  ref().onDispose([capture = capture_] { capture->end(); });
  return {};
}

kit::Subscription CameraPreview::show() {
  ++viewers_;
  released_ = false;
  capture_->update();
  return kit::Subscription([this, kept = self()] {
    --viewers_;
    capture_->update();
  });
}

kit::Task<> CameraPreview::release() {
  released_ = true;
  return capture_->release();
}

// As in a meeting, it gets a second chance in a smaller size.
void CameraPreview::showsNothing() {
  const bool isSmall = silent_ == capture_->device();
  silent_ = isSmall ? std::nullopt : capture_->device();
  if (isSmall) return capture_->giveUp();
  capture_->reopen();
}

std::shared_ptr<media::Track> CameraPreview::roomPicture() const {
  const auto room = ref().read(providers::roomNotifierProvider);
  const auto* const me = room.localParticipant();
  const auto* const camera = me ? me->publication(media::TrackSource::camera) : nullptr;
  return camera && !camera->muted ? camera->track : nullptr;
}

HeldCapture::Device CameraPreview::wanted() const {
  const auto room = ref().read(providers::roomNotifierProvider);
  const bool taken = room.isConnecting() || room.isCameraEnabled() ||
                     ref().read(providers::deviceOpStateProvider).camera;
  if (viewers_ == 0 || released_ || taken || room.isScreenShareEnabled()) return std::nullopt;
  const auto cameras = ref().read(providers::videoInputDevicesProvider);
  const auto chosen = ref().read(providers::preMeetingPreferencesProvider).cameraDeviceId;
  if (services::findDevice(cameras, chosen)) return chosen;
  return services::defaultCameraDeviceId(cameras).value_or(QString());
}

void CameraPreview::present() {
  const auto own = capture_->track();
  watchdog_->watch(own);
  const auto room = roomPicture();
  const bool seen = viewers_ > 0;
  setState({.track = !seen  ? nullptr
                     : room ? room
                            : own,
            .opening = seen && capture_->isOpening(),
            .failed = capture_->hasFailed(),
            .hidden = !room && ref().read(providers::roomNotifierProvider).isScreenShareEnabled()});
  offerRelease(own || capture_->isOpening());
}

// The meeting asks here for the camera before it opens it.
void CameraPreview::offerRelease(bool holds) {
  const bool offered = release_ && ref().read(providers::previewCaptureReleaseProvider) == release_;
  if (holds == offered) return;
  release_ = holds ? std::make_shared<const std::function<kit::Task<>()>>(
                         [capture = capture_] { return capture->release(); })
                   : nullptr;
  ref().set(providers::previewCaptureReleaseProvider, release_);
}

const kit::NotifierProvider<CameraPreview> cameraPreviewProvider{"cameraPreview",
                                                                 kit::Keep::always};

}  // namespace ui
