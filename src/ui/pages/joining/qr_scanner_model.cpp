#include "qr_scanner_model.h"

#include "core/utils/deep_link_utils.h"
#include "kit/state/basics.h"
#include "providers/app/app_router.h"
#include "providers/devices/device_providers.h"
#include "services/codes/qr_codes.h"
#include "services/media/media_client_provider.h"
#include "ui/devices/device_errors.h"

using namespace Qt::StringLiterals;
using namespace std::chrono_literals;

namespace ui {
namespace {

// Reading takes longer than a picture lasts.
constexpr int64_t pauseUs = 150'000;

}  // namespace

// Another camera takes the place of one that is unplugged.
void QrScannerModel::start() {
  follow(providers::videoInputDevicesProvider, [this](const services::Devices& cameras) {
    if (!services::findDevice(cameras, deviceId_))
      open(services::defaultCameraDeviceId(cameras).value_or(QString())).detach();
    Q_EMIT changed();
  });
}

bool QrScannerModel::canSwitch() const {
  return container().read(providers::videoInputDevicesProvider).size() > 1;
}

void QrScannerModel::switchCamera() {
  const auto cameras = container().read(providers::videoInputDevicesProvider);
  if (cameras.empty()) return;
  const auto present = std::ranges::find(cameras, deviceId_, &media::Device::id);
  const auto next = present == cameras.end() ? present : present + 1;
  open(next == cameras.end() ? cameras.front().id : next->id).detach();
}

kit::Task<> QrScannerModel::open(QString deviceId) {
  const auto page = life();
  close();
  const auto opening = openings_.current();
  deviceId_ = deviceId;
  failed_ = false;
  Q_EMIT changed();
  const auto clock = container().read(kit::clockProvider);
  // Without the user's background, which would hide the code.
  auto camera = container().read(services::mediaClientProvider)->openCamera({.deviceId = deviceId});
  std::shared_ptr<media::LocalTrack> opened;
  QString reason;
  try {
    opened = co_await kit::withTimeout(*clock, 10s, std::move(camera));
  } catch (const std::exception&) {
    kit::logWarning(u"[devices] the scanner has no camera: "_s + kit::currentErrorText());
    reason = deviceErrorText(std::current_exception(), {});
  }
  if (!page || !opening.current()) {
    if (opened) opened->stop();
    co_return;
  }
  camera_ = opened;
  failed_ = !opened;
  reason_ = reason;
  if (opened)
    pictures_ = opened->pictures().listen(
        [this, page, last = int64_t(0)](const media::VideoFrame& picture) mutable {
          if (picture.timestampUs() - last < pauseUs && picture.timestampUs() >= last) return;
          last = picture.timestampUs();
          const auto texts = services::readQrCodes(picture);
          if (texts.isEmpty()) return;
          QMetaObject::invokeMethod(qApp, [this, page, texts] {
            if (page) found(texts);
          });
        });
  Q_EMIT changed();
}

void QrScannerModel::close() {
  openings_.next();
  pictures_.end();
  if (const auto camera = std::exchange(camera_, nullptr)) camera->stop();
}

void QrScannerModel::found(const QStringList& texts) {
  // What a camera saw before it was closed comes too late.
  if (!camera_) return;
  for (const auto& text : texts) {
    if (core::DeepLinkUtils::extractMeetingId(text).value_or(QString()).isEmpty()) continue;
    close();
    return container().read(providers::appRouterProvider)->pop(text);
  }
}

}  // namespace ui
