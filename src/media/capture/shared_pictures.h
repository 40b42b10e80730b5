// Pictures in memory that this program and the X server share: nothing is sent, nothing copied.
// A server that shares none, as one on another computer, sends its pictures.
#pragma once

#include <functional>
#include <memory>
#include <vector>

#include <QImage>

#include "media/capture/x_display.h"
#include "media/frames.h"

namespace media {

class SharedPictures {
 public:
  explicit SharedPictures(const XDisplay& display) : display_(display) {}
  ~SharedPictures();

  // A null frame when the server has no such area. `finish` draws on the picture before anybody
  // else sees it.
  VideoFrame grab(xcb_drawable_t drawable, QRect area, const std::function<void(QImage&)>& finish);

 private:
  class Picture;

  std::shared_ptr<Picture> unused(QSize size);

  const XDisplay& display_;
  std::vector<std::shared_ptr<Picture>> pictures_;
};

}  // namespace media
