#include "media/capture/screens.h"

#include <sys/ipc.h>
#include <sys/shm.h>
#include <xcb/composite.h>
#include <xcb/randr.h>
#include <xcb/shm.h>
#include <xcb/xcb.h>
#include <xcb/xfixes.h>

#include <chrono>
#include <cstdlib>
#include <thread>

#include "media/capture/paced_capture.h"

namespace media {

namespace {

struct Free {
  void operator()(void* memory) const { std::free(memory); }
};
template <typename T>
using Reply = std::unique_ptr<T, Free>;

const QString screenPrefix = QStringLiteral("screen:");
const QString windowPrefix = QStringLiteral("window:");
constexpr auto untilDrawn = std::chrono::milliseconds(150);

// A connection to the X server of its own, so that a capture never waits for the application.
class Display {
 public:
  Display() {
    // Under Wayland the X server shows other programs' windows black.
    if (qEnvironmentVariableIsSet("WAYLAND_DISPLAY")) return;
    connection_.reset(xcb_connect(nullptr, nullptr));
    if (xcb_connection_has_error(connection_.get())) return;
    screen_ = xcb_setup_roots_iterator(xcb_get_setup(connection_.get())).data;
  }

  explicit operator bool() const { return screen_ != nullptr; }
  operator xcb_connection_t*() const { return connection_.get(); }
  const xcb_screen_t& screen() const { return *screen_; }

  QByteArray property(xcb_window_t window, const char* name) const {
    const Reply<xcb_get_property_reply_t> reply(xcb_get_property_reply(
        *this, xcb_get_property(*this, 0, window, atom(name), XCB_ATOM_ANY, 0, 1 << 16), nullptr));
    if (!reply) return {};
    return {static_cast<const char*>(xcb_get_property_value(reply.get())),
            xcb_get_property_value_length(reply.get())};
  }

  bool isComposited() const {
    const Reply<xcb_get_selection_owner_reply_t> owner(xcb_get_selection_owner_reply(
        *this, xcb_get_selection_owner(*this, atom("_NET_WM_CM_S0")), nullptr));
    return owner && owner->owner != XCB_WINDOW_NONE;
  }

  QSize windowSize(xcb_window_t window) const {
    const Reply<xcb_get_geometry_reply_t> reply(
        xcb_get_geometry_reply(*this, xcb_get_geometry(*this, window), nullptr));
    return reply ? QSize(reply->width, reply->height) : QSize();
  }

  std::vector<std::pair<QString, QRect>> monitors() const {
    std::vector<std::pair<QString, QRect>> result;
    const Reply<xcb_randr_get_monitors_reply_t> reply(xcb_randr_get_monitors_reply(
        *this, xcb_randr_get_monitors(*this, screen_->root, 1), nullptr));
    if (reply)
      for (auto it = xcb_randr_get_monitors_monitors_iterator(reply.get()); it.rem;
           xcb_randr_monitor_info_next(&it))
        result.emplace_back(atomName(it.data->name),
                            QRect(it.data->x, it.data->y, it.data->width, it.data->height));
    if (result.empty())
      result.emplace_back(QStringLiteral("0"),
                          QRect(0, 0, screen_->width_in_pixels, screen_->height_in_pixels));
    return result;
  }

 private:
  struct Disconnect {
    void operator()(xcb_connection_t* connection) const { xcb_disconnect(connection); }
  };

  xcb_atom_t atom(const char* name) const {
    const Reply<xcb_intern_atom_reply_t> reply(xcb_intern_atom_reply(
        *this, xcb_intern_atom(*this, 1, static_cast<uint16_t>(std::strlen(name)), name), nullptr));
    return reply ? reply->atom : static_cast<xcb_atom_t>(XCB_ATOM_NONE);
  }
  QString atomName(xcb_atom_t atom) const {
    const Reply<xcb_get_atom_name_reply_t> reply(
        xcb_get_atom_name_reply(*this, xcb_get_atom_name(*this, atom), nullptr));
    if (!reply) return {};
    return QString::fromLatin1(xcb_get_atom_name_name(reply.get()),
                               xcb_get_atom_name_name_length(reply.get()));
  }

  std::unique_ptr<xcb_connection_t, Disconnect> connection_;
  const xcb_screen_t* screen_ = nullptr;
};

// A picture in memory that this program and the X server share.
class SharedPicture {
 public:
  SharedPicture(const Display& display, QSize size) : display_(display), size_(size) {
    const int memory = shmget(IPC_PRIVATE, static_cast<size_t>(size.width()) * size.height() * 4,
                              IPC_CREAT | 0600);
    if (memory < 0) throw MediaError("no shared memory for the screen");
    data_ = static_cast<uint8_t*>(shmat(memory, nullptr, 0));
    segment_ = xcb_generate_id(display);
    const Reply<xcb_generic_error_t> error(
        xcb_request_check(display, xcb_shm_attach_checked(display, segment_, memory, 0)));
    shmctl(memory, IPC_RMID, nullptr);  // it goes with its last user
    attached_ = !error && data_ != reinterpret_cast<uint8_t*>(-1);
  }
  ~SharedPicture() {
    if (data_ != reinterpret_cast<uint8_t*>(-1)) shmdt(data_);
  }
  void detach() {
    if (attached_) xcb_shm_detach(display_, segment_);
  }

  QSize size() const { return size_; }
  uint8_t* data() const { return data_; }
  bool grab(xcb_drawable_t drawable, QPoint at) {
    if (!attached_) return false;
    const auto request = xcb_shm_get_image(
        display_, drawable, static_cast<int16_t>(at.x()), static_cast<int16_t>(at.y()),
        size_.width(), size_.height(), ~0u, XCB_IMAGE_FORMAT_Z_PIXMAP, segment_, 0);
    return Reply<xcb_shm_get_image_reply_t>(xcb_shm_get_image_reply(display_, request, nullptr)) !=
           nullptr;
  }

 private:
  xcb_connection_t* display_;
  QSize size_;
  uint8_t* data_ = nullptr;
  xcb_shm_seg_t segment_ = 0;
  bool attached_ = false;
};

// Takes pictures of one screen or window.
class Grabber {
 public:
  explicit Grabber(const QString& sourceId) {
    if (!display_) throw MediaError("screen sharing is not available on this desktop");
    if (sourceId.startsWith(windowPrefix)) {
      openWindow(sourceId.mid(windowPrefix.size()).toUInt());
      return;
    }
    for (const auto& [name, area] : display_.monitors()) {
      if (!sourceId.isEmpty() && sourceId != screenPrefix + name) continue;
      area_ = area;
      drawsPointer_ = true;
      startPointer();
      return;
    }
    throw MediaError("this screen is not there any more", MediaProblem::sourceGone);
  }
  ~Grabber() {
    for (const auto& picture : pictures_) picture->detach();
  }

  QSize size() const { return area_.size(); }
  // False until a window that was minimised is opened again.
  bool hasPicture() const { return !window_ || wasSeen_; }

  // A null frame when the source is gone.
  VideoFrame grab() { return window_ ? grabWindow() : grabArea(display_.screen().root); }

 private:
  void openWindow(xcb_window_t window) {
    window_ = window;
    const QSize size = display_.windowSize(window);
    if (size.isEmpty())
      throw MediaError("this window is not there any more", MediaProblem::sourceGone);
    // Its own picture, also where other windows cover it.
    const Reply<xcb_composite_query_version_reply_t> version(xcb_composite_query_version_reply(
        display_, xcb_composite_query_version(display_, 0, 4), nullptr));
    xcb_composite_redirect_window(display_, window, XCB_COMPOSITE_REDIRECT_AUTOMATIC);
    area_ = QRect(QPoint(), size);
    pixmap_ = xcb_generate_id(display_);
  }

  // A window has a pixmap only while it is in sight, and another one each time it appears or
  // changes its size. Meanwhile its last picture stays.
  VideoFrame grabWindow() {
    const QSize size = display_.windowSize(window_);
    if (size.isEmpty()) return {};
    const Reply<xcb_generic_error_t> error(xcb_request_check(
        display_, xcb_composite_name_window_pixmap_checked(display_, window_, pixmap_)));
    if (!error) {
      area_ = QRect(QPoint(), size);
      const VideoFrame frame = grabArea(pixmap_);
      xcb_free_pixmap(display_, pixmap_);
      // As a rule it has just become smaller. Else it cannot be captured at all.
      if (frame.isNull() && display_.windowSize(window_) == size) return {};
      if (!frame.isNull()) last_ = frame;
      wasSeen_ = true;
    }
    if (last_.isNull()) last_ = blackPicture();
    return last_;
  }

  VideoFrame blackPicture() const {
    QImage black(area_.size(), QImage::Format_RGB32);
    black.fill(Qt::black);
    return VideoFrame::fromImage(black);
  }

  VideoFrame grabArea(xcb_drawable_t drawable) {
    const auto picture = freePicture();
    if (!picture->grab(drawable, area_.topLeft())) return {};
    if (drawsPointer_) drawPointer(*picture);
    const VideoFrame::Planes planes{
        VideoFrame::Plane{picture->data(), picture->size().width() * 4}};
    return VideoFrame::wrap(VideoFrame::Format::bgra, picture->size(), planes, picture);
  }

  // Pictures that nobody looks at any more are used again.
  std::shared_ptr<SharedPicture> freePicture() {
    std::erase_if(pictures_, [&](const auto& picture) {
      if (picture->size() == area_.size()) return false;
      picture->detach();
      return true;
    });
    for (const auto& picture : pictures_)
      if (picture.use_count() == 1) return picture;
    return pictures_.emplace_back(std::make_shared<SharedPicture>(display_, area_.size()));
  }

  void startPointer() {
    const Reply<xcb_xfixes_query_version_reply_t> version(xcb_xfixes_query_version_reply(
        display_, xcb_xfixes_query_version(display_, 4, 0), nullptr));
    drawsPointer_ = version != nullptr;
  }

  void drawPointer(SharedPicture& picture) {
    const Reply<xcb_xfixes_get_cursor_image_reply_t> pointer(xcb_xfixes_get_cursor_image_reply(
        display_, xcb_xfixes_get_cursor_image(display_), nullptr));
    if (!pointer) return;
    const QPoint at =
        QPoint(pointer->x - pointer->xhot, pointer->y - pointer->yhot) - area_.topLeft();
    const QRect shown =
        QRect(at, QSize(pointer->width, pointer->height)) & QRect(QPoint(), area_.size());
    const uint32_t* const pixels = xcb_xfixes_get_cursor_image_cursor_image(pointer.get());
    auto* const to = reinterpret_cast<uint32_t*>(picture.data());
    for (int y = shown.top(); y <= shown.bottom(); ++y)
      for (int x = shown.left(); x <= shown.right(); ++x) {
        uint32_t& under = to[y * area_.width() + x];
        under = blend(pixels[(y - at.y()) * pointer->width + x - at.x()], under);
      }
  }

  // The pointer's colours are multiplied with its opacity already.
  static uint32_t blend(uint32_t over, uint32_t under) {
    const uint32_t rest = 255 - (over >> 24);
    uint32_t result = 0xff000000;
    for (int shift = 0; shift < 24; shift += 8)
      result |= std::min(255u, ((over >> shift) & 0xff) + ((under >> shift) & 0xff) * rest / 255)
                << shift;
    return result;
  }

  Display display_;
  xcb_window_t window_ = 0;
  xcb_pixmap_t pixmap_ = 0;
  QRect area_;
  VideoFrame last_;  // of a window
  bool wasSeen_ = false;
  bool drawsPointer_ = false;
  std::vector<std::shared_ptr<SharedPicture>> pictures_;
};

}  // namespace

std::vector<ScreenSource> listScreenSources(ScreenSource::Kind kind) {
  std::vector<ScreenSource> sources;
  const Display display;
  if (!display) return sources;
  if (kind == ScreenSource::Kind::screen) {
    for (const auto& [name, area] : display.monitors())
      sources.push_back({screenPrefix + name, name, kind, area.size(), {}});
    return sources;
  }
  const QByteArray windows = display.property(display.screen().root, "_NET_CLIENT_LIST");
  for (qsizetype at = 0; at + 4 <= windows.size(); at += 4) {
    xcb_window_t window;
    std::memcpy(&window, windows.constData() + at, sizeof(window));
    QString title = QString::fromUtf8(display.property(window, "_NET_WM_NAME"));
    if (title.isEmpty()) title = QString::fromLocal8Bit(display.property(window, "WM_NAME"));
    const QSize size = display.windowSize(window);
    if (!title.isEmpty() && !size.isEmpty())
      sources.push_back({windowPrefix + QString::number(window), title, kind, size, {}});
  }
  return sources;
}

void addThumbnails(std::vector<ScreenSource>& sources, QSize bounds) {
  std::vector<std::unique_ptr<Grabber>> grabbers;
  for (const ScreenSource& source : sources) {
    try {
      grabbers.push_back(std::make_unique<Grabber>(source.id));
    } catch (const MediaError&) {
      grabbers.push_back(nullptr);  // closed since it was listed
    }
  }
  // Where nothing composes the windows, a covered one has to draw first what was covered.
  if (!sources.empty() && !Display().isComposited()) std::this_thread::sleep_for(untilDrawn);
  for (size_t i = 0; i < sources.size(); ++i) {
    if (!grabbers[i]) continue;
    const QImage whole = grabbers[i]->grab().toImage();
    if (!whole.isNull() && grabbers[i]->hasPicture())
      sources[i].thumbnail = whole.scaled(bounds, Qt::KeepAspectRatio, Qt::SmoothTransformation);
  }
}

QSize screenSourceSize(const QString& sourceId) { return Grabber(sourceId).size(); }

std::unique_ptr<VideoCapture> makeScreenCapture(ScreenOptions options) {
  return std::make_unique<PacedCapture>(options.sourceId, options.frameRate,
                                        [id = options.sourceId]() -> PacedCapture::Grab {
                                          const auto grabber = std::make_shared<Grabber>(id);
                                          return [grabber] { return grabber->grab(); };
                                        });
}

}  // namespace media
