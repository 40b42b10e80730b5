// Takes pictures of one screen or window of an X server, with the pointer.
#pragma once

#include <memory>

#include "media/frames.h"

namespace media {

class Grabber {
 public:
  static QString idOfScreen(const QString& name);
  static QString idOfWindow(uint32_t window);
  // Without an id the first screen. Fails with MediaError when the source is not there.
  static std::unique_ptr<Grabber> open(const QString& sourceId);
  virtual ~Grabber() = default;

  virtual QSize size() const = 0;
  // False until a window that was minimised is opened again.
  virtual bool hasPicture() const { return true; }
  // A null frame when the source is gone.
  virtual VideoFrame grab() = 0;
};

}  // namespace media
