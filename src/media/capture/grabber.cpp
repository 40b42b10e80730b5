#include "media/capture/grabber.h"

#include <xcb/composite.h>
#include <xcb/xfixes.h>

#include <algorithm>
#include <chrono>
#include <set>

#include <QPainter>

#include "media/capture/shared_pictures.h"
#include "media/media_types.h"

namespace media {
namespace {

const QString screenPrefix = QStringLiteral("screen:");
const QString windowPrefix = QStringLiteral("window:");

// The mouse pointer, which no picture of a window or screen has in it.
class Pointer {
 public:
  explicit Pointer(const XDisplay& display) : display_(display) {
    if (!display_.has(xcb_xfixes_id)) return;
    const Reply<xcb_xfixes_query_version_reply_t> version(xcb_xfixes_query_version_reply(
        display_, xcb_xfixes_query_version(display_, 4, 0), nullptr));
    isKnown_ = version != nullptr;
  }

  // `place` is where the picture stands on the root window.
  void drawOn(QImage& picture, QPoint place) const {
    if (!isKnown_) return;
    const Reply<xcb_xfixes_get_cursor_image_reply_t> pointer(xcb_xfixes_get_cursor_image_reply(
        display_, xcb_xfixes_get_cursor_image(display_), nullptr));
    if (!pointer) return;
    const auto* const pixels = xcb_xfixes_get_cursor_image_cursor_image(pointer.get());
    const QImage image(reinterpret_cast<const uchar*>(pixels), pointer->width, pointer->height,
                       pointer->width * 4, QImage::Format_ARGB32_Premultiplied);
    const QPoint at(pointer->x - pointer->xhot, pointer->y - pointer->yhot);
    QPainter(&picture).drawImage(at - place, image);
  }

 private:
  const XDisplay& display_;
  bool isKnown_ = false;
};

class ScreenGrabber final : public Grabber {
 public:
  ScreenGrabber(XDisplay display, const QString& id) : id_(id), display_(std::move(display)) {
    const auto area = findArea();
    if (!area) throw MediaError("this screen is not there any more", MediaProblem::sourceGone);
    area_ = *area;
    // A server need not trust every program, as over ssh.
    if (display_.pictureOf(display_.root(), {area_.topLeft(), QSize(1, 1)}).isNull())
      throw MediaError("the X server does not show its screen", MediaProblem::notOffered);
  }

  QSize size() const override { return area_.size(); }

  // It can change its size and its place. Meanwhile it is off for a moment.
  VideoFrame grab() override {
    if (const auto area = findArea()) {
      area_ = *area;
      const VideoFrame frame = pictures_.grab(display_.root(), area_, [this](QImage& picture) {
        pointer_.drawOn(picture, area_.topLeft());
      });
      if (!frame.isNull()) {
        seenAt_ = Clock::now();
        return last_ = frame;
      }
    }
    return Clock::now() < seenAt_ + longestChange ? last_ : VideoFrame();
  }

 private:
  using Clock = std::chrono::steady_clock;
  static constexpr auto longestChange = std::chrono::seconds(5);

  std::optional<QRect> findArea() const {
    for (const auto& monitor : display_.monitors())
      if (id_.isEmpty() || id_ == idOfScreen(monitor.name)) return monitor.area;
    return std::nullopt;
  }

  const QString id_;
  XDisplay display_;
  SharedPictures pictures_{display_};
  Pointer pointer_{display_};
  QRect area_;
  VideoFrame last_;
  Clock::time_point seenAt_;
};

// The menus of a window: windows of their own, which stand before it for a moment.
class Popups {
 public:
  Popups(const XDisplay& display, xcb_window_t window)
      : display_(display), window_(window), active_(window) {}

  // Looks which there are now.
  void look() {
    // None is while a menu has the keyboard.
    if (const auto active = display_.activeWindow()) active_ = active;
    std::set<xcb_window_t> present;
    open_.clear();
    for (const auto id : display_.topWindows()) {
      if (id == window_ || !display_.areOfOneProgram(id, window_)) continue;
      present.insert(id);
      if (isOpen(id) && belongsHere(id)) open_.push_back(id);
    }
    std::erase_if(redirected_, [&](const auto id) { return !present.contains(id); });
  }
  bool contains(xcb_window_t popup) const { return std::ranges::find(open_, popup) != open_.end(); }
  void drawOn(QImage& picture, QPoint place) {
    for (const auto popup : open_) draw(popup, picture, place);
  }

 private:
  bool isOpen(xcb_window_t id) const {
    const Reply<xcb_get_window_attributes_reply_t> state(xcb_get_window_attributes_reply(
        display_, xcb_get_window_attributes(display_, id), nullptr));
    return state && state->override_redirect && state->map_state == XCB_MAP_STATE_VIEWABLE &&
           state->_class == XCB_WINDOW_CLASS_INPUT_OUTPUT;
  }

  // Others may belong to another window of the same program. A menu of a menu leads to the window.
  // Browsers do not say whose they are: then they are of the window that the user works in.
  bool belongsHere(xcb_window_t popup) const {
    auto owner = display_.ownerOf(popup);
    if (!owner) owner = active_;
    for (int depth = 0; depth < 8 && owner && owner != window_; ++depth)
      owner = display_.ownerOf(owner);
    return owner == window_;
  }

  void draw(xcb_window_t popup, QImage& picture, QPoint place) {
    const QRect area(display_.placeOf(popup) - place, display_.sizeOf(popup));
    const QRect seen = area & picture.rect();
    if (seen.isEmpty()) return;
    if (redirected_.insert(popup).second)
      xcb_composite_redirect_window(display_, popup, XCB_COMPOSITE_REDIRECT_AUTOMATIC);
    const xcb_pixmap_t pixmap = xcb_generate_id(display_);
    xcb_composite_name_window_pixmap(display_, popup, pixmap);
    const QImage menu = display_.pictureOf(pixmap, seen.translated(-area.topLeft()));
    xcb_free_pixmap(display_, pixmap);
    QPainter(&picture).drawImage(seen.topLeft(), menu);
  }

  const XDisplay& display_;
  const xcb_window_t window_;
  xcb_window_t active_;  // The one that the user works in, or did last.
  std::vector<xcb_window_t> open_;
  std::set<xcb_window_t> redirected_;
};

class WindowGrabber final : public Grabber {
 public:
  WindowGrabber(XDisplay display, xcb_window_t window)
      : window_(window), display_(std::move(display)), size_(display_.sizeOf(window)) {
    if (size_.isEmpty())
      throw MediaError("this window is not there any more", MediaProblem::sourceGone);
    // Its own picture, also where other windows cover it.
    const Reply<xcb_composite_query_version_reply_t> version(xcb_composite_query_version_reply(
        display_, xcb_composite_query_version(display_, 0, 4), nullptr));
    xcb_composite_redirect_window(display_, window, XCB_COMPOSITE_REDIRECT_AUTOMATIC);
    pixmap_ = xcb_generate_id(display_);
  }

  QSize size() const override { return size_; }
  bool hasPicture() const override { return wasSeen_; }

  // A window has a pixmap only while it is in sight, and another one each time it appears or
  // changes its size. Meanwhile its last picture stays.
  VideoFrame grab() override {
    const QSize size = display_.sizeOf(window_);
    if (size.isEmpty()) return {};
    const Reply<xcb_generic_error_t> error(xcb_request_check(
        display_, xcb_composite_name_window_pixmap_checked(display_, window_, pixmap_)));
    if (!error) {
      size_ = size;
      const VideoFrame frame =
          pictures_.grab(pixmap_, {{}, size}, [this](QImage& picture) { drawOver(picture); });
      xcb_free_pixmap(display_, pixmap_);
      // As a rule it has just become smaller. Else it cannot be captured at all.
      if (frame.isNull() && display_.sizeOf(window_) == size) return {};
      if (!frame.isNull()) last_ = frame;
      wasSeen_ = true;
    }
    if (last_.isNull()) last_ = blackPicture();
    return last_;
  }

 private:
  void drawOver(QImage& picture) {
    const QPoint place = display_.placeOf(window_);
    popups_.look();
    popups_.drawOn(picture, place);
    // Where another window covers this one, the pointer is over that.
    const auto under = display_.topWindowUnderPointer();
    if (under && (popups_.contains(under) || under == display_.topWindowWith(window_)))
      pointer_.drawOn(picture, place);
  }

  VideoFrame blackPicture() const {
    QImage black(size_, QImage::Format_RGB32);
    black.fill(Qt::black);
    return VideoFrame::fromImage(black);
  }

  const xcb_window_t window_;
  XDisplay display_;
  SharedPictures pictures_{display_};
  Popups popups_{display_, window_};
  Pointer pointer_{display_};
  xcb_pixmap_t pixmap_ = 0;
  QSize size_;
  VideoFrame last_;
  bool wasSeen_ = false;
};

}  // namespace

QString Grabber::idOfScreen(const QString& name) { return screenPrefix + name; }
QString Grabber::idOfWindow(uint32_t window) { return windowPrefix + QString::number(window); }

std::unique_ptr<Grabber> Grabber::open(const QString& sourceId) {
  XDisplay display;
  if (!display) throw MediaError("screen sharing is not available on this desktop");
  if (!sourceId.startsWith(windowPrefix))
    return std::make_unique<ScreenGrabber>(std::move(display), sourceId);
  const auto window = sourceId.mid(windowPrefix.size()).toUInt();
  return std::make_unique<WindowGrabber>(std::move(display), window);
}

}  // namespace media
