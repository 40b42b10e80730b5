#include "media/capture/shared_pictures.h"

#include <sys/ipc.h>
#include <sys/shm.h>
#include <xcb/shm.h>

#include "media/media_types.h"

namespace media {

class SharedPictures::Picture {
 public:
  Picture(xcb_connection_t* display, QSize size) : display_(display), size_(size) {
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
  ~Picture() {
    if (data_ != reinterpret_cast<uint8_t*>(-1)) shmdt(data_);
  }
  void detach() {
    if (attached_) xcb_shm_detach(display_, segment_);
  }

  QSize size() const { return size_; }
  uint8_t* data() const { return data_; }
  int stride() const { return size_.width() * 4; }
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

SharedPictures::~SharedPictures() {
  for (const auto& picture : pictures_) picture->detach();
}

VideoFrame SharedPictures::grab(xcb_drawable_t drawable, QRect area,
                                const std::function<void(QImage&)>& finish) {
  const auto picture = unused(area.size());
  if (!picture->grab(drawable, area.topLeft())) return {};
  QImage whole(picture->data(), area.width(), area.height(), picture->stride(),
               QImage::Format_RGB32);
  finish(whole);
  const VideoFrame::Planes planes{VideoFrame::Plane{picture->data(), picture->stride()}};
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
