#include "media/capture/camera.h"

#include <cmath>
#include <cstring>

#include <linux/videodev2.h>
#include <sys/ioctl.h>

#include <QCamera>
#include <QDir>
#include <QMediaCaptureSession>
#include <QMediaDevices>
#include <QThread>
#include <QVideoSink>

#include "kit/worker.h"
#include "media/capture/devices.h"
#include "media/capture/pipewire_cameras.h"
#include "media/capture/worker.h"

namespace media {

namespace {

using Outlet = FrameOutlet<VideoFrame>;

// A picture that stays mapped as long as somebody looks at it.
struct Mapped {
  explicit Mapped(const QVideoFrame& source) : frame(source) {
    valid = frame.map(QVideoFrame::ReadOnly);
  }
  ~Mapped() {
    if (valid) frame.unmap();
  }
  QVideoFrame frame;
  bool valid = false;
};

// Two pixels in four bytes: where the lumas and the colours sit.
struct PackedOrder {
  int luma, u, v;
};

VideoFrame fromPacked(const QVideoFrame& frame, PackedOrder order) {
  return VideoFrame::makeI420(frame.size(), [&](auto planes) {
    for (int y = 0; y < frame.height(); ++y) {
      const uchar* const row = frame.bits(0) + y * frame.bytesPerLine(0);
      uint8_t* const luma = planes[0].data + y * planes[0].stride;
      for (int x = 0; x < frame.width(); ++x) luma[x] = row[2 * x + order.luma];
      if (y % 2) continue;
      uint8_t* const u = planes[1].data + y / 2 * planes[1].stride;
      uint8_t* const v = planes[2].data + y / 2 * planes[2].stride;
      for (int x = 0; x < frame.width() / 2; ++x) {
        u[x] = row[4 * x + order.u];
        v[x] = row[4 * x + order.v];
      }
    }
  });
}

VideoFrame fromSemiPlanar(const QVideoFrame& frame, int uAt) {
  return VideoFrame::makeI420(frame.size(), [&](auto planes) {
    for (int y = 0; y < frame.height(); ++y)
      std::memcpy(planes[0].data + y * planes[0].stride, frame.bits(0) + y * frame.bytesPerLine(0),
                  frame.width());
    for (int y = 0; y < (frame.height() + 1) / 2; ++y) {
      const uchar* const row = frame.bits(1) + y * frame.bytesPerLine(1);
      for (int x = 0; x < (frame.width() + 1) / 2; ++x) {
        planes[1].data[y * planes[1].stride + x] = row[2 * x + uAt];
        planes[2].data[y * planes[2].stride + x] = row[2 * x + 1 - uAt];
      }
    }
  });
}

// The format nearest to the wish, rather larger than smaller, rather faster than slower.
QCameraFormat chooseFormat(const QCameraDevice& device, const CameraOptions& options) {
  const auto distance = [&](const QCameraFormat& format) {
    const double width = format.resolution().width() - options.size.width();
    const double height = format.resolution().height() - options.size.height();
    const double missing = std::max(0.0, options.frameRate - format.maxFrameRate());
    return std::abs(width) * (width < 0 ? 2 : 1) + std::abs(height) * (height < 0 ? 2 : 1) +
           50 * missing;
  };
  QCameraFormat best;
  for (const QCameraFormat& format : device.videoFormats())
    if (best.isNull() || distance(format) < distance(best)) best = format;
  return best;
}

// Whether any program has it, this one too. Qt 6.4 does not tell, and waits for its pictures.
bool isTaken(const QString& name) {
  bool taken = false;
  const QDir nodes(QStringLiteral("/sys/class/video4linux"));
  for (const QString& node : nodes.entryList(QDir::Dirs | QDir::NoDotAndDotDot)) {
    // Only those of this name are opened, which wakes them. A camera tells no more than 31 letters,
    // and the last of them can be a space.
    QFile label(nodes.filePath(node + QStringLiteral("/name")));
    if (!label.open(QIODevice::ReadOnly) ||
        QString::fromUtf8(label.readAll().left(31)).trimmed() != name.trimmed())
      continue;
    QFile camera(QStringLiteral("/dev/") + node);
    if (!camera.open(QIODevice::ReadOnly | QIODevice::Unbuffered)) continue;
    v4l2_requestbuffers none{.type = V4L2_BUF_TYPE_VIDEO_CAPTURE, .memory = V4L2_MEMORY_MMAP};
    if (ioctl(camera.handle(), VIDIOC_REQBUFS, &none) == 0) return false;  // maybe of two alike
    taken = taken || errno == EBUSY;
  }
  return taken;
}

// One that is being closed, here or in another program, is free in a moment.
bool becomesFree(const QString& name) {
  for (int looks = 0; isTaken(name); ++looks) {
    if (looks == 6) return false;
    QThread::msleep(100);
  }
  return true;
}

class Camera final : public VideoCapture {
 public:
  explicit Camera(CameraOptions options) : options_(std::move(options)) {}
  ~Camera() override { stop(); }

  QString deviceId() const override { return options_.deviceId; }

  kit::Task<> start(Receiver receiver) override {
    const auto mine = starts_.next();
    const QString name = findCamera(options_.deviceId).description();
    const bool isFree = co_await kit::inWorker([name] { return becomesFree(name); });
    if (!mine.current()) co_return;
    const QCameraDevice device = findCamera(options_.deviceId);
    if (device.isNull()) throw MediaError("no such camera", MediaProblem::deviceMissing);
    if (!isFree) throw MediaError("another program has the camera", MediaProblem::deviceBusy);
    outlet_ = std::make_shared<Outlet>(std::move(receiver));
    session_ = std::make_unique<QMediaCaptureSession>();
    camera_ = std::make_unique<QCamera>(device);
    sink_.reset(new QVideoSink);
    if (const auto format = chooseFormat(device, options_); !format.isNull())
      camera_->setCameraFormat(format);
    sink_->moveToThread(arrivals_.context()->thread());
    QObject::connect(sink_.get(), &QVideoSink::videoFrameChanged, sink_.get(),
                     [this, outlet = outlet_](const QVideoFrame& frame) { take(frame, outlet); });
    // In this order: where Qt exchanges the sink of a running camera, it may stand still for ever.
    session_->setVideoSink(sink_.get());
    session_->setCamera(camera_.get());
    camera_->start();
    if (camera_->error() != QCamera::NoError) {
      const QString reason = camera_->errorString();
      stop();
      throw MediaError(QStringLiteral("the camera does not open: ") + reason,
                       MediaProblem::deviceBusy);
    }
    QObject::connect(camera_.get(), &QCamera::errorOccurred, camera_.get(),
                     [outlet = outlet_] { Outlet::reportEnd(outlet); });
    // Qt does not call it an error when the camera is unplugged.
    QObject::connect(new QMediaDevices(camera_.get()), &QMediaDevices::videoInputsChanged,
                     camera_.get(), [outlet = outlet_, id = QString::fromUtf8(device.id())] {
                       if (findCamera(id).isNull()) Outlet::reportEnd(outlet);
                     });
  }

  void stop() override {
    starts_.next();
    if (!outlet_) return;
    outlet_->close();
    outlet_.reset();
    if (sink_) sink_->disconnect();
    if (camera_) camera_->disconnect();
    camera_.reset();
    session_.reset();
    sink_.reset();
  }

 private:
  // Converting and effects happen on the camera's own thread; it skips pictures when it is late.
  void take(const QVideoFrame& frame, const std::shared_ptr<Outlet>& outlet) {
    if (!frame.isValid() || busy_->exchange(true)) return;
    thread_.post([frame, busy = busy_, outlet, process = options_.processor] {
      VideoFrame picture = fromCamera(frame);
      if (process && !picture.isNull()) picture = process(picture);
      if (!picture.isNull()) outlet->send(picture);
      *busy = false;
    });
  }

  CameraOptions options_;
  kit::Generation starts_;
  std::shared_ptr<Outlet> outlet_;
  std::shared_ptr<std::atomic<bool>> busy_ = std::make_shared<std::atomic<bool>>(false);
  std::unique_ptr<QVideoSink, QScopedPointerDeleteLater> sink_;
  std::unique_ptr<QCamera> camera_;
  std::unique_ptr<QMediaCaptureSession> session_;
  WorkerThread thread_{QStringLiteral("camera")};
  // Qt gives each picture to the thread of the sink, and waits for it. The application's closes the
  // camera, and waits for the picture: its window stood still for up to two seconds.
  WorkerThread arrivals_{QStringLiteral("camera pictures")};
};

}  // namespace

VideoFrame fromCamera(const QVideoFrame& frame) {
  const auto mapped = std::make_shared<const Mapped>(frame);
  if (!mapped->valid) return {};
  const QVideoFrame& pixels = mapped->frame;
  switch (pixels.pixelFormat()) {
    case QVideoFrameFormat::Format_YUV420P: {
      VideoFrame::Planes planes;
      for (int i = 0; i < 3; ++i) planes[i] = {pixels.bits(i), pixels.bytesPerLine(i)};
      return VideoFrame::wrap(VideoFrame::Format::i420, pixels.size(), planes, mapped);
    }
    case QVideoFrameFormat::Format_NV12:
      return fromSemiPlanar(pixels, 0);
    case QVideoFrameFormat::Format_NV21:
      return fromSemiPlanar(pixels, 1);
    case QVideoFrameFormat::Format_YUYV:
      return fromPacked(pixels, {0, 1, 3});
    case QVideoFrameFormat::Format_UYVY:
      return fromPacked(pixels, {1, 0, 2});
    default:
      return VideoFrame::fromImage(frame.toImage());
  }
}

std::unique_ptr<VideoCapture> makeCamera(CameraOptions options) {
  if (options.deviceId.isEmpty() && findCamera({}).isNull()) {
    const auto others = pipeWireCameras();
    if (!others.empty()) options.deviceId = others.front().id;
  }
  if (auto camera = makePipeWireCamera(options)) return camera;
  return std::make_unique<Camera>(std::move(options));
}

}  // namespace media
