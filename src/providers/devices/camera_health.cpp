#include "providers/devices/camera_health.h"

#include "kit/state/basics.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace providers {
namespace {

constexpr auto camera = media::TrackSource::camera;
constexpr int maxAttempts = 5;

}  // namespace

CameraHealth::CameraHealth(kit::Ref ref)
    : clock_(ref.read(kit::clockProvider)),
      service_(ref.read(services::liveKitServiceProvider)),
      tracks_(ref.read(services::localTracksProvider)),
      control_(ref.read(localMediaControlProvider)) {}

kit::Task<> CameraHealth::connected(std::shared_ptr<media::MediaRoom>) {
  missingPasses_ = attempts_ = 0;
  timer_ = clock_->every(5s, [this] { check(); });
  co_return;
}

void CameraHealth::happened(const media::RoomEvent& event) {
  if (!std::holds_alternative<media::event::LocalTrackUnpublished>(event)) return;
  attempts_ = 0;
  check();
}

void CameraHealth::check() {
  if (!service_->isConnected() || !control_->isCameraWanted() || control_->isCameraBusy() ||
      attempts_ >= maxAttempts)
    return;
  if (tracks_->track(camera)) {
    missingPasses_ = attempts_ = 0;
    return;
  }
  if (++missingPasses_ < 2) return;
  missingPasses_ = 0;
  ++attempts_;
  kit::logWarning(
      u"camera should be on but has no publication — republishing (attempt %1/%2)"_s.arg(attempts_)
          .arg(maxAttempts));
  kit::spawn(republish(), u"[devices] bringing the camera back"_s);
}

kit::Task<> CameraHealth::republish() {
  const auto kept = shared_from_this();
  try {
    co_await control_->restoreCamera();
    if (!tracks_->track(camera)) co_return;
    attempts_ = 0;
    kit::logInfo(u"camera republished after the system ended it"_s);
  } catch (const std::exception&) {
    kit::logWarning(u"camera republish failed: "_s + kit::currentErrorText());
    if (attempts_ < maxAttempts) co_return;
    kit::logError(
        u"camera republish failed %1 times — giving up until the user turns the camera "
        "on again"_s.arg(maxAttempts));
    control_->setWish(media::TrackSource::camera, false);
    attempts_ = 0;
  }
}

const kit::Provider<std::shared_ptr<CameraHealth>> cameraHealthProvider{
    "cameraHealth", [](kit::Ref ref) { return std::make_shared<CameraHealth>(std::move(ref)); }};

}  // namespace providers
