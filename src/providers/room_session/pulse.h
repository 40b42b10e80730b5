// Whether the media server is still there, by what comes from it on the way of sound and pictures.
#pragma once

#include "kit/clock.h"
#include "media/media_types.h"

namespace providers {

class Pulse {
 public:
  void begin(kit::Duration now);
  void take(media::SignsOfLife signs, kit::Duration now);

  kit::Duration last() const { return last_; }
  bool isMissing() const { return isMissing_; }

 private:
  std::optional<media::SignsOfLife> before_;
  quint64 askedThen_ = 0;  // when it was last felt
  kit::Duration last_{0};
  bool isMissing_ = false;
};

}  // namespace providers
