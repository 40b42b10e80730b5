#include "media/capture/pipewire_pictures.h"

#include <fcntl.h>

#include <QTransform>

#include "media/capture/worker.h"
#include "media/media_types.h"

using namespace std::chrono_literals;

namespace media {
namespace {

const PipeWire& library() {
  if (const auto* found = PipeWire::find()) return *found;
  throw MediaError("PipeWire is not installed", MediaProblem::notOffered);
}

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

template <typename T>
const T* metaOf(const spa_buffer& buffer, uint32_t type) {
  return static_cast<const T*>(spa_buffer_find_meta_data(&buffer, type, sizeof(T)));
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

PipeWirePictures::PipeWirePictures(const QDBusUnixFileDescriptor& connection, uint node)
    : library_(library()), node_(node) {
  loop_ = library_.pw_thread_loop_new("screen", nullptr);
  context_ = loop_ ? library_.pw_context_new(library_.pw_thread_loop_get_loop(loop_), nullptr, 0)
                   : nullptr;
  if (context_ && library_.pw_thread_loop_start(loop_) >= 0) {
    library_.pw_thread_loop_lock(loop_);
    // The library closes the descriptor that it is given.
    connectStream(fcntl(connection.fileDescriptor(), F_DUPFD_CLOEXEC, 3));
    library_.pw_thread_loop_unlock(loop_);
  }
  if (stream_) return;
  close();
  throw MediaError("PipeWire does not open the screen");
}

PipeWirePictures::~PipeWirePictures() { close(); }

void PipeWirePictures::close() {
  if (!loop_) return;
  library_.pw_thread_loop_stop(loop_);  // not under its lock
  end();
  if (stream_) library_.pw_stream_destroy(stream_);
  if (registry_) library_.pw_proxy_destroy(reinterpret_cast<pw_proxy*>(registry_));
  if (core_) library_.pw_core_disconnect(core_);
  if (context_) library_.pw_context_destroy(context_);
  library_.pw_thread_loop_destroy(loop_);
  loop_ = nullptr;
}

void PipeWirePictures::connectStream(int descriptor) {
  if (descriptor < 0) return;
  core_ = library_.pw_context_connect_fd(context_, descriptor, nullptr, 0);
  if (!core_) return;
  pw_core_add_listener(core_, &coreHook_, &Calls::core, this);
  registry_ = pw_core_get_registry(core_, PW_VERSION_REGISTRY, 0);
  pw_registry_add_listener(registry_, &registryHook_, &Calls::registry, this);

  auto* const stream = library_.pw_stream_new(
      core_, "screen",
      library_.pw_properties_new(PW_KEY_MEDIA_TYPE, "Video", PW_KEY_MEDIA_CATEGORY, "Capture",
                                 PW_KEY_MEDIA_ROLE, "Screen", nullptr));
  if (!stream) return;
  library_.pw_stream_add_listener(stream, &streamHook_, &Calls::stream, this);

  std::array<uint8_t, 1024> memory;
  spa_pod_builder builder = SPA_POD_BUILDER_INIT(memory.data(), memory.size());
  const spa_rectangle usualSize{1920, 1080}, smallest{1, 1}, largest{16384, 16384};
  const spa_fraction usualRate{15, 1}, slowest{0, 1}, fastest{30, 1};
  // As no modifier is named, the pictures come in plain memory.
  const auto* format = static_cast<const spa_pod*>(spa_pod_builder_add_object(
      &builder, SPA_TYPE_OBJECT_Format, SPA_PARAM_EnumFormat, SPA_FORMAT_mediaType,
      SPA_POD_Id(SPA_MEDIA_TYPE_video), SPA_FORMAT_mediaSubtype, SPA_POD_Id(SPA_MEDIA_SUBTYPE_raw),
      SPA_FORMAT_VIDEO_format,
      SPA_POD_CHOICE_ENUM_Id(5, SPA_VIDEO_FORMAT_BGRx, SPA_VIDEO_FORMAT_BGRx, SPA_VIDEO_FORMAT_BGRA,
                             SPA_VIDEO_FORMAT_RGBx, SPA_VIDEO_FORMAT_RGBA),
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
  spa_pod_builder builder = SPA_POD_BUILDER_INIT(memory.data(), memory.size());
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
  const quint64 stride = chunk.stride > 0 ? quint64(chunk.stride) : width * 4;
  if (!width || !height || stride < width * 4 ||
      chunk.offset + stride * (height - 1) + width * 4 > data.maxsize)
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
  const auto limit = kit::SystemClock().after(10s, [arrived] {
    arrived.fail(MediaError("no picture of the screen came", MediaProblem::noAnswer));
  });
  co_await arrived;
  if (newest().isNull()) throw MediaError("the screen went away at once", MediaProblem::sourceGone);
}

}  // namespace media
