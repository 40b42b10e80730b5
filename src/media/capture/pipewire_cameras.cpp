#include "media/capture/pipewire_cameras.h"

#include <map>
#include <optional>

#include "kit/log.h"
#include "kit/tasks.h"
#include "media/capture/paced_capture.h"
#include "media/capture/pipewire_pictures.h"

using namespace Qt::StringLiterals;

namespace media {
namespace {

const QString prefix = u"pipewire:"_s;

// What the session offers, always as it is now.
class CameraList {
 public:
  using Cameras = std::map<uint32_t, Device>;  // by their node

  Cameras look() {
    const std::lock_guard lock(connection_);
    if (lost_) connect();
    return cameras_;
  }

 private:
  static CameraList& self(void* data) { return *static_cast<CameraList*>(data); }

  static void answered(void* data, uint32_t id, int) {
    if (id != PW_ID_CORE) return;
    self(data).answered_ = true;
    self(data).connection_.signal();
  }
  static void failed(void* data, uint32_t id, int, int, const char*) {
    if (id != PW_ID_CORE) return;
    self(data).lost_ = true;
    self(data).cameras_.clear();
    self(data).connection_.signal();
  }
  static void added(void* data, uint32_t id, uint32_t, const char*, uint32_t,
                    const spa_dict* properties) {
    const auto read = [&](const char* key) {
      const char* const value = properties ? spa_dict_lookup(properties, key) : nullptr;
      return QString::fromUtf8(value);
    };
    const QString name = read(PW_KEY_NODE_NAME), label = read(PW_KEY_NODE_DESCRIPTION);
    const bool isQts = name.startsWith("v4l2_"_L1);
    if (read(PW_KEY_MEDIA_CLASS) != "Video/Source"_L1 || read(PW_KEY_MEDIA_ROLE) != "Camera"_L1 ||
        isQts)
      return;
    self(data).cameras_[id] = {
        prefix + name, {}, DeviceKind::videoInput, label.isEmpty() ? name : label};
  }
  static void removed(void* data, uint32_t id) { self(data).cameras_.erase(id); }

  static constexpr pw_core_events coreEvents{
      .version = PW_VERSION_CORE_EVENTS, .done = answered, .error = failed};
  static constexpr pw_registry_events registryEvents{
      .version = PW_VERSION_REGISTRY_EVENTS, .global = added, .global_remove = removed};

  // Ends when the first list is complete.
  void connect() {
    connection_.close();
    coreHook_ = registryHook_ = {};
    lost_ = !connection_.openSession();
    if (lost_) return;
    pw_core_add_listener(connection_.core(), &coreHook_, &coreEvents, this);
    pw_registry_add_listener(connection_.registry(), &registryHook_, &registryEvents, this);
    answered_ = false;
    pw_core_sync(connection_.core(), PW_ID_CORE, 0);
    while (!answered_ && !lost_ && connection_.wait()) continue;
  }

  Cameras cameras_;
  spa_hook coreHook_{}, registryHook_{};
  bool lost_ = true;
  bool answered_ = false;
  PipeWireConnection connection_{"cameras"};  // last: ends before what it calls back with
};

CameraList::Cameras camerasNow() {
  static const auto list = []() -> std::unique_ptr<CameraList> {
    try {
      return std::make_unique<CameraList>();
    } catch (const MediaError& error) {
      kit::logInfo(u"[devices] no cameras of PipeWire: "_s + QString::fromUtf8(error.what()));
      return nullptr;
    }
  }();
  return list ? list->look() : CameraList::Cameras();
}

class PipeWireCamera final : public VideoCapture {
 public:
  explicit PipeWireCamera(CameraOptions options) : options_(std::move(options)) {}

  QString deviceId() const override { return options_.deviceId; }

  kit::Task<> start(Receiver receiver) override {
    const auto mine = starts_.next();
    const auto pictures =
        std::make_shared<PipeWirePictures>(QDBusUnixFileDescriptor(), node(), wish());
    co_await pictures->arrive();
    if (!mine.current()) co_return;
    const auto open = [pictures, process = options_.processor]() -> PacedCapture::Grab {
      return [pictures, process] {
        const VideoFrame picture = pictures->newest();
        return process && !picture.isNull() ? process(picture) : picture;
      };
    };
    pictures_.emplace(options_.deviceId, options_.frameRate, open);
    co_await pictures_->start(std::move(receiver));
  }

  void stop() override {
    starts_.next();
    pictures_.reset();
  }

 private:
  uint32_t node() const {
    for (const auto& [node, camera] : camerasNow())
      if (camera.id == options_.deviceId) return node;
    throw MediaError("no such camera", MediaProblem::deviceMissing);
  }
  PictureWish wish() const { return {"Camera", options_.size, uint(options_.frameRate), 120}; }

  const CameraOptions options_;
  kit::Generation starts_;
  std::optional<PacedCapture> pictures_;
};

}  // namespace

std::vector<Device> pipeWireCameras() {
  std::vector<Device> devices;
  for (const auto& [node, camera] : camerasNow()) devices.push_back(camera);
  return devices;
}

std::unique_ptr<VideoCapture> makePipeWireCamera(const CameraOptions& options) {
  if (!options.deviceId.startsWith(prefix)) return nullptr;
  return std::make_unique<PipeWireCamera>(options);
}

}  // namespace media
