#include "media/media_client.h"

#include "media/capture/audio_output.h"
#include "media/capture/camera.h"
#include "media/capture/devices.h"
#include "media/capture/microphone.h"
#include "media/capture/screens.h"
#include "media/ffi/room.h"

namespace media {

namespace {

class RealMediaClient final : public MediaClient {
 public:
  RealMediaClient()
      : watcher_([this] {
          output_->followDevices();
          deviceChanges_.send(listDevices());
        }) {}

  QString unavailableReason() const override { return ffi::Library::instance().loadError(); }

  kit::Task<std::shared_ptr<MediaRoom>> connect(QString url, QString token, ConnectOptions options) override {
    return ffi::FfiRoom::connect(std::move(url), std::move(token), std::move(options), output_);
  }

  kit::Task<std::shared_ptr<LocalTrack>> openCamera(CameraOptions options) override {
    const QSize size = options.size;
    return ffi::openVideoTrack(makeCamera(std::move(options)), {size, false});
  }
  kit::Task<std::shared_ptr<LocalTrack>> openMicrophone(MicrophoneOptions options) override {
    return ffi::openAudioTrack(makeMicrophone(std::move(options), output_));
  }
  kit::Task<std::shared_ptr<LocalTrack>> openScreen(ScreenOptions options) override {
    const QSize size = screenSourceSize(options.sourceId);
    return ffi::openVideoTrack(makeScreenCapture(std::move(options)), {size, true});
  }

  std::vector<Device> devices() const override { return listDevices(); }
  Feed<std::vector<Device>>& deviceChanges() override { return deviceChanges_; }
  kit::Task<> selectAudioOutput(QString deviceId) override { return output_->select(std::move(deviceId)); }

  std::vector<ScreenSource> screenSources() const override { return listScreenSources(); }
  QImage thumbnail(const QString& sourceId, QSize bounds) const override { return screenThumbnail(sourceId, bounds); }

 private:
  std::shared_ptr<AudioOutput> output_ = std::make_shared<AudioOutput>();
  Feed<std::vector<Device>> deviceChanges_;
  DeviceWatcher watcher_;
};

}  // namespace

std::shared_ptr<MediaClient> createMediaClient() { return std::make_shared<RealMediaClient>(); }

}  // namespace media
