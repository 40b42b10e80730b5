#include "media/capture/pipewire_pictures.h"

#include <cstring>

#include <QTransform>
#include <QVideoFrame>

#include "media/capture/camera.h"
#include "media/capture/worker.h"
#include "media/media_types.h"

using namespace std::chrono_literals;

namespace media {
namespace {

QImage::Format imageFormat(spa_video_format format) {
  switch (format) {
    case SPA_VIDEO_FORMAT_BGRx:
      return QImage::Format_RGB32;
    case SPA_VIDEO_FORMAT_BGRA:
      return QImage::Format_ARGB32_Premultiplied;
    case SPA_VIDEO_FORMAT_RGBx:
      return QImage::Format_RGBX8888;
    case SPA_VIDEO_FORMAT_RGBA:
      return QImage::Format_RGBA8888_Premultiplied;
    default:
      return QImage::Format_Invalid;
  }
}

// What cameras have besides.
QVideoFrameFormat::PixelFormat cameraFormat(spa_video_format format) {
  switch (format) {
    case SPA_VIDEO_FORMAT_NV12:
      return QVideoFrameFormat::Format_NV12;
    case SPA_VIDEO_FORMAT_YUY2:
      return QVideoFrameFormat::Format_YUYV;
    case SPA_VIDEO_FORMAT_UYVY:
      return QVideoFrameFormat::Format_UYVY;
    default:
      return QVideoFrameFormat::Format_Invalid;
  }
}

template <typename T>
const T* metaOf(const spa_buffer& buffer, uint32_t type) {
  return static_cast<const T*>(spa_buffer_find_meta_data(&buffer, type, sizeof(T)));
}

// A camera's picture; its planes lie in one piece of memory or each in its own.
VideoFrame readCamera(const spa_buffer& buffer, QSize size, QVideoFrameFormat::PixelFormat format) {
  QVideoFrame frame(QVideoFrameFormat(size, format));
  if (!frame.map(QVideoFrame::WriteOnly)) return {};
  const spa_data* data = buffer.datas;
  const quint64 least = size.width() * (frame.planeCount() == 1 ? 2 : 1);
  const quint64 stride = std::max<qint64>(data->chunk->stride, least);
  quint64 offset = data->chunk->offset;
  for (int plane = 0; plane < frame.planeCount(); ++plane) {
    if (plane > 0 && plane < int(buffer.n_datas)) {
      ++data;
      offset = data->chunk->offset;
    }
    const int lines = plane == 0 ? size.height() : (size.height() + 1) / 2;
    const int own = frame.bytesPerLine(plane);
    if (!data->data || offset + stride * lines > data->maxsize) return {};
    const auto* from = static_cast<const uchar*>(data->data) + offset;
    for (int y = 0; y < lines; ++y, from += stride)
      std::memcpy(frame.bits(plane) + y * own, from, std::min<quint64>(own, stride));
    offset += stride * lines;
  }
  frame.unmap();
  return fromCamera(frame);
}

// Undoes what was done to the picture: first flipped (4), then turned left so many times (0 to 3).
QImage upright(QImage picture, uint32_t done) {
  if (done & 3) picture = picture.transformed(QTransform().rotate(90.0 * (done & 3)));
  return done & 4 ? picture.mirrored(true, false) : picture;
}

}  // namespace

struct PipeWirePictures::Calls {
  static PipeWirePictures& self(void* data) { return *static_cast<PipeWirePictures*>(data); }

  static void coreError(void* data, uint32_t id, int, int, const char*) {
    if (id == PW_ID_CORE) self(data).end();
  }
  // A stream whose source goes away merely pauses.
  static void removed(void* data, uint32_t id) {
    if (id == self(data).node_) self(data).end();
  }
  static void stateChanged(void* data, pw_stream_state before, pw_stream_state state, const char*) {
    const bool isLost =
        state == PW_STREAM_STATE_UNCONNECTED && before != PW_STREAM_STATE_UNCONNECTED;
    if (isLost || state == PW_STREAM_STATE_ERROR) self(data).end();
  }
  static void paramChanged(void* data, uint32_t id, const spa_pod* value) {
    if (id == SPA_PARAM_Format && value) self(data).takeFormat(value);
  }
  static void process(void* data) { self(data).takeBuffers(); }

  static constexpr pw_core_events core{.version = PW_VERSION_CORE_EVENTS, .error = coreError};
  static constexpr pw_registry_events registry{.version = PW_VERSION_REGISTRY_EVENTS,
                                               .global_remove = removed};
  static constexpr pw_stream_events stream{.version = PW_VERSION_STREAM_EVENTS,
                                           .state_changed = stateChanged,
                                           .param_changed = paramChanged,
                                           .process = process};
};

PipeWirePictures::PipeWirePictures(const QDBusUnixFileDescriptor& connection, uint node,
                                   const PictureWish& wish)
    : connection_(wish.role), node_(node) {
  {
    const std::lock_guard lock(connection_);
    const bool isOpen = connection.isValid() ? connection_.open(connection.fileDescriptor())
                                             : connection_.openSession();
    if (isOpen) connectStream(wish);
  }
  if (!stream_) throw MediaError("PipeWire does not open the pictures");
}

PipeWirePictures::~PipeWirePictures() {
  connection_.stop();
  end();
  if (stream_) library_.pw_stream_destroy(stream_);
  connection_.close();  // while what it calls back with is there
}

void PipeWirePictures::connectStream(const PictureWish& wish) {
  pw_core_add_listener(connection_.core(), &coreHook_, &Calls::core, this);
  pw_registry_add_listener(connection_.registry(), &registryHook_, &Calls::registry, this);

  auto* const stream = library_.pw_stream_new(
      connection_.core(), wish.role,
      library_.pw_properties_new(PW_KEY_MEDIA_TYPE, "Video", PW_KEY_MEDIA_CATEGORY, "Capture",
                                 PW_KEY_MEDIA_ROLE, wish.role, nullptr));
  if (!stream) return;
  library_.pw_stream_add_listener(stream, &streamHook_, &Calls::stream, this);

  std::array<uint8_t, 1024> memory;
  spa_pod_builder builder;
  spa_pod_builder_init(&builder, memory.data(), memory.size());
  const spa_rectangle usualSize{uint32_t(wish.size.width()), uint32_t(wish.size.height())};
  const spa_rectangle smallest{1, 1}, largest{16384, 16384};
  const spa_fraction usualRate{wish.frameRate, 1}, slowest{0, 1}, fastest{wish.highestRate, 1};
  // As no modifier is named, the pictures come in plain memory.
  const auto* format = static_cast<const spa_pod*>(spa_pod_builder_add_object(
      &builder, SPA_TYPE_OBJECT_Format, SPA_PARAM_EnumFormat, SPA_FORMAT_mediaType,
      SPA_POD_Id(SPA_MEDIA_TYPE_video), SPA_FORMAT_mediaSubtype, SPA_POD_Id(SPA_MEDIA_SUBTYPE_raw),
      SPA_FORMAT_VIDEO_format,
      SPA_POD_CHOICE_ENUM_Id(8, SPA_VIDEO_FORMAT_BGRx, SPA_VIDEO_FORMAT_BGRx, SPA_VIDEO_FORMAT_BGRA,
                             SPA_VIDEO_FORMAT_RGBx, SPA_VIDEO_FORMAT_RGBA, SPA_VIDEO_FORMAT_NV12,
                             SPA_VIDEO_FORMAT_YUY2, SPA_VIDEO_FORMAT_UYVY),
      SPA_FORMAT_VIDEO_size, SPA_POD_CHOICE_RANGE_Rectangle(&usualSize, &smallest, &largest),
      SPA_FORMAT_VIDEO_framerate, SPA_POD_CHOICE_RANGE_Fraction(&usualRate, &slowest, &fastest)));
  const auto flags = static_cast<pw_stream_flags>(
      PW_STREAM_FLAG_AUTOCONNECT | PW_STREAM_FLAG_MAP_BUFFERS | PW_STREAM_FLAG_DONT_RECONNECT);
  if (library_.pw_stream_connect(stream, PW_DIRECTION_INPUT, node_, flags, &format, 1) < 0) end();
  stream_ = stream;
}

// Comes again when the size changes.
void PipeWirePictures::takeFormat(const spa_pod* format) {
  spa_video_info_raw next{};
  if (spa_format_video_raw_parse(format, &next) < 0) return;
  format_ = next;

  std::array<uint8_t, 1024> memory;
  spa_pod_builder builder;
  spa_pod_builder_init(&builder, memory.data(), memory.size());
  const auto meta = [&](uint32_t type, size_t size) {
    return static_cast<const spa_pod*>(spa_pod_builder_add_object(
        &builder, SPA_TYPE_OBJECT_ParamMeta, SPA_PARAM_Meta, SPA_PARAM_META_type, SPA_POD_Id(type),
        SPA_PARAM_META_size, SPA_POD_Int(static_cast<int>(size))));
  };
  std::array<const spa_pod*, 4> wishes{
      static_cast<const spa_pod*>(spa_pod_builder_add_object(
          &builder, SPA_TYPE_OBJECT_ParamBuffers, SPA_PARAM_Buffers, SPA_PARAM_BUFFERS_buffers,
          SPA_POD_CHOICE_RANGE_Int(4, 2, 16), SPA_PARAM_BUFFERS_dataType,
          SPA_POD_CHOICE_FLAGS_Int((1 << SPA_DATA_MemPtr) | (1 << SPA_DATA_MemFd)))),
      meta(SPA_META_Header, sizeof(spa_meta_header)),
      meta(SPA_META_VideoCrop, sizeof(spa_meta_region)),  // buffers can be larger than a window
      meta(SPA_META_VideoTransform, sizeof(spa_meta_videotransform))};
  library_.pw_stream_update_params(stream_, wishes.data(), wishes.size());
}

void PipeWirePictures::takeBuffers() {
  pw_buffer* last = nullptr;
  while (auto* const next = library_.pw_stream_dequeue_buffer(stream_)) {
    if (last) library_.pw_stream_queue_buffer(stream_, last);
    last = next;
  }
  if (!last) return;
  const VideoFrame picture = read(*last->buffer);
  library_.pw_stream_queue_buffer(stream_, last);
  if (picture.isNull()) return;
  const std::lock_guard lock(mutex_);
  if (ended_) return;
  if (newest_.isNull()) tellArrival();
  newest_ = picture;
}

VideoFrame PipeWirePictures::read(const spa_buffer& buffer) const {
  const auto* const header = metaOf<spa_meta_header>(buffer, SPA_META_Header);
  if (header && (header->flags & SPA_META_HEADER_FLAG_CORRUPTED)) return {};
  if (buffer.n_datas < 1 || !buffer.datas[0].data) return {};
  const spa_data& data = buffer.datas[0];
  const spa_chunk& chunk = *data.chunk;
  // An empty one says that only the pointer moved.
  if (chunk.size == 0 || (chunk.flags & SPA_CHUNK_FLAG_CORRUPTED)) return {};

  // Another program writes these numbers: nothing is read beyond the memory that is there.
  const quint64 width = format_.size.width, height = format_.size.height;
  if (!width || !height) return {};
  const auto camera = cameraFormat(format_.format);
  if (camera != QVideoFrameFormat::Format_Invalid)
    return readCamera(buffer, QSize(int(width), int(height)), camera);
  const quint64 stride = chunk.stride > 0 ? quint64(chunk.stride) : width * 4;
  if (stride < width * 4 || chunk.offset + stride * (height - 1) + width * 4 > data.maxsize)
    return {};
  const QImage whole(static_cast<const uchar*>(data.data) + chunk.offset, int(width), int(height),
                     qsizetype(stride), imageFormat(format_.format));
  QRect area = whole.rect();
  const auto* const crop = metaOf<spa_meta_region>(buffer, SPA_META_VideoCrop);
  if (crop && spa_meta_region_is_valid(crop))
    area &= QRect(crop->region.position.x, crop->region.position.y, int(crop->region.size.width),
                  int(crop->region.size.height));
  const auto* const turned = metaOf<spa_meta_videotransform>(buffer, SPA_META_VideoTransform);
  return VideoFrame::fromImage(upright(whole.copy(area), turned ? turned->transform : 0));
}

VideoFrame PipeWirePictures::newest() const {
  const std::lock_guard lock(mutex_);
  return newest_;
}

void PipeWirePictures::end() {
  const std::lock_guard lock(mutex_);
  if (std::exchange(ended_, true)) return;
  newest_ = {};
  tellArrival();
}

void PipeWirePictures::tellArrival() {
  WorkerThread::toApplication([arrived = arrived_] { arrived.complete(); });
}

kit::Task<> PipeWirePictures::arrive() {
  const auto arrived = arrived_;
  const auto limit = kit::SystemClock().after(
      10s, [arrived] { arrived.fail(MediaError("no picture came", MediaProblem::noAnswer)); });
  co_await arrived;
  if (newest().isNull()) throw MediaError("the source went away at once", MediaProblem::sourceGone);
}

}  // namespace media
