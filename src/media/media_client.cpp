#include "media/media_client.h"

#include "media/capture/audio_output.h"
#include "media/capture/camera.h"
#include "media/capture/desktop_chooser.h"
#include "media/capture/devices.h"
#include "media/capture/microphone.h"
#include "media/capture/screen_catalogue.h"
#include "media/capture/screens.h"
#include "media/capture/synthetic.h"
#include "media/ffi/room.h"
#include "media/qt_multimedia.h"

namespace media {

namespace {

class RealMediaClient : public MediaClient {
 public:
  RealMediaClient()
      : watcher_([this](const std::vector<Device>& devices) {
          output_->update();
          deviceChanges_.send(devices);
        }) {}

  QString unavailableReason() const override { return ffi::Library::instance().loadError(); }

  kit::Task<std::shared_ptr<MediaRoom>> connect(QString url, QString token,
                                                ConnectOptions options) override {
    return ffi::FfiRoom::connect(std::move(url), std::move(token), std::move(options), output_);
  }

  kit::Task<std::shared_ptr<LocalTrack>> openCamera(CameraOptions options) override {
    const QSize size = options.size;
    return ffi::openVideoTrack(makeCamera(std::move(options)), {size, false});
  }
  kit::Task<std::shared_ptr<LocalTrack>> openMicrophone(MicrophoneOptions options) override {
    return ffi::openAudioTrack(makeMicrophone(std::move(options)));
  }
  kit::Task<std::shared_ptr<LocalTrack>> openScreen(ScreenOptions options) override {
    if (chooser_) {
      auto chosen = co_await chooser_->open(std::move(options));
      co_return co_await ffi::openVideoTrack(std::move(chosen.capture), {chosen.size, true});
    }
    const QSize size = screenSourceSize(options.sourceId);
    co_return co_await ffi::openVideoTrack(makeScreenCapture(std::move(options)), {size, true});
  }

  std::vector<Device> devices() const override { return listDevices(); }
  Feed<std::vector<Device>>& deviceChanges() override { return deviceChanges_; }
  void unmuteMicrophone(const QString& deviceId) override {
    platform::SoundServer::shared()->unmuteMicrophone(deviceId);
  }
  kit::Task<> selectAudioOutput(QString deviceId) override {
    output_->select(deviceId);
    co_return;
  }

  kit::Task<std::vector<ScreenSource>> screenSources(ScreenSource::Kind kind,
                                                     QSize thumbnails) override {
    return screens_->look(kind, thumbnails);
  }
  Feed<ScreenChange>& screenChanges() override { return screens_->changes(); }
  std::shared_ptr<ScreenChooser> screenChooser() override { return chooser_; }

 private:
  std::shared_ptr<AudioOutput> output_ = std::make_shared<AudioOutput>();
  Feed<std::vector<Device>> deviceChanges_;
  DeviceWatcher watcher_;
  std::shared_ptr<ScreenCatalogue> screens_ = std::make_shared<ScreenCatalogue>();
  std::shared_ptr<DesktopChooser> chooser_ =
      DesktopChooser::isNeeded() ? std::make_shared<DesktopChooser>() : nullptr;
};

class SyntheticMediaClient final : public RealMediaClient {
 public:
  kit::Task<std::shared_ptr<LocalTrack>> openCamera(CameraOptions options) override {
    auto picture = makeTestPicture(options.size, options.frameRate, std::move(options.processor));
    return ffi::openVideoTrack(std::move(picture), {options.size, false});
  }
  kit::Task<std::shared_ptr<LocalTrack>> openMicrophone(MicrophoneOptions) override {
    return ffi::openAudioTrack(makeTone(440));
  }
  kit::Task<std::shared_ptr<LocalTrack>> openScreen(ScreenOptions options) override {
    constexpr QSize size(1920, 1080);
    return ffi::openVideoTrack(makeTestPicture(size, options.frameRate), {size, true});
  }
  std::shared_ptr<ScreenChooser> screenChooser() override { return nullptr; }
  std::vector<Device> devices() const override {
    const QString id = QStringLiteral("synthetic"), group = QStringLiteral("synthetic");
    return {{id, group, DeviceKind::videoInput, QStringLiteral("Test picture"), true},
            {id, group, DeviceKind::audioInput, QStringLiteral("Test tone"), true},
            {id, group, DeviceKind::audioOutput, QStringLiteral("Nowhere"), true}};
  }
  kit::Task<> selectAudioOutput(QString) override { co_return; }
  kit::Task<std::vector<ScreenSource>> screenSources(ScreenSource::Kind kind,
                                                     QSize thumbnails) override {
    if (kind == ScreenSource::Kind::window) co_return {};
    QImage image(thumbnails, QImage::Format_RGB32);
    image.fill(Qt::darkCyan);
    co_return {
        {QStringLiteral("synthetic"), QStringLiteral("Test screen"), kind, {1920, 1080}, image}};
  }
};

}  // namespace

std::shared_ptr<MediaClient> createMediaClient(DeviceSet devices) {
  prepareQtMultimedia();
  if (devices == DeviceSet::synthetic) return std::make_shared<SyntheticMediaClient>();
  return std::make_shared<RealMediaClient>();
}

}  // namespace media
