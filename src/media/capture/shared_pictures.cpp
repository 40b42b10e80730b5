#include "media/capture/shared_pictures.h"

#include <sys/ipc.h>
#include <sys/shm.h>
#include <xcb/shm.h>

namespace media {

class SharedPictures::Picture {
 public:
  Picture(const XDisplay& display, QSize size) : display_(display), size_(size) {
    if (!display.has(xcb_shm_id)) return;
    const int memory = shmget(IPC_PRIVATE, static_cast<size_t>(size.width()) * size.height() * 4,
                              IPC_CREAT | 0600);
    if (memory < 0) return;
    void* const place = shmat(memory, nullptr, 0);
    if (place != reinterpret_cast<void*>(-1)) {
      data_ = static_cast<uint8_t*>(place);
      isShared_ = attach(memory);
    }
    shmctl(memory, IPC_RMID, nullptr);  // it goes with its last user
  }
  ~Picture() {
    if (data_) shmdt(data_);
  }
  void detach() {
    if (isShared_) xcb_shm_detach(display_, segment_);
  }

  QSize size() const { return size_; }
  const uint8_t* data() const { return data_; }
  QImage grab(xcb_drawable_t drawable, QPoint at) {
    if (!isShared_) return {};
    const auto request = xcb_shm_get_image(
        display_, drawable, static_cast<int16_t>(at.x()), static_cast<int16_t>(at.y()),
        size_.width(), size_.height(), ~0u, XCB_IMAGE_FORMAT_Z_PIXMAP, segment_, 0);
    const Reply<xcb_shm_get_image_reply_t> reply(
        xcb_shm_get_image_reply(display_, request, nullptr));
    return reply ? display_.read(data_, size_, reply->depth) : QImage();
  }

 private:
  bool attach(int memory) {
    segment_ = xcb_generate_id(display_);
    const Reply<xcb_generic_error_t> error(
        xcb_request_check(display_, xcb_shm_attach_checked(display_, segment_, memory, 0)));
    // To a server elsewhere, as outside of a container, the number may mean other memory.
    shmid_ds state{};
    return !error && shmctl(memory, IPC_STAT, &state) == 0 && state.shm_nattch > 1;
  }

  const XDisplay& display_;
  QSize size_;
  uint8_t* data_ = nullptr;
  xcb_shm_seg_t segment_ = 0;
  bool isShared_ = false;
};

SharedPictures::~SharedPictures() {
  for (const auto& picture : pictures_) picture->detach();
}

VideoFrame SharedPictures::grab(xcb_drawable_t drawable, QRect area,
                                const std::function<void(QImage&)>& finish) {
  const auto picture = unused(area.size());
  QImage whole = picture->grab(drawable, area.topLeft());
  if (whole.isNull()) whole = display_.pictureOf(drawable, area);
  if (whole.isNull()) return {};
  // What shines through a window is not shared with it.
  if (whole.hasAlphaChannel()) whole.reinterpretAsFormat(QImage::Format_RGB32);
  finish(whole);
  if (whole.constBits() != picture->data()) return VideoFrame::fromImage(whole);
  const VideoFrame::Planes planes{
      VideoFrame::Plane{whole.constBits(), static_cast<int>(whole.bytesPerLine())}};
  return VideoFrame::wrap(VideoFrame::Format::bgra, area.size(), planes, picture);
}

// Pictures that nobody looks at any more are used again.
std::shared_ptr<SharedPictures::Picture> SharedPictures::unused(QSize size) {
  std::erase_if(pictures_, [&](const auto& picture) {
    if (picture->size() == size) return false;
    picture->detach();
    return true;
  });
  for (const auto& picture : pictures_)
    if (picture.use_count() == 1) return picture;
  return pictures_.emplace_back(std::make_shared<Picture>(display_, size));
}

}  // namespace media
