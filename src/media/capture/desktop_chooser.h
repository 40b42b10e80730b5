// Sharing where the desktop asks the user itself, as on Wayland.
#pragma once

#include "media/capture/capture.h"
#include "media/media_client.h"

namespace media {

class PipeWirePictures;
class ScreenCast;

class DesktopChooser final : public ScreenChooser,
                             public std::enable_shared_from_this<DesktopChooser> {
 public:
  // Whether this desktop wants it so.
  static bool isNeeded();

  kit::Task<std::optional<ScreenSource>> ask() override;
  void giveUp() override;

  // What the user chose, once. Fails with MediaError when it is gone.
  struct Opened {
    std::unique_ptr<VideoCapture> capture;
    QSize size;
  };
  kit::Task<Opened> open(ScreenOptions options);

 private:
  struct Choice {
    QString id;
    std::shared_ptr<ScreenCast> cast;  // first, as it outlives its pictures
    std::shared_ptr<PipeWirePictures> pictures;
  };

  std::shared_ptr<ScreenCast> asking_;
  std::optional<Choice> choice_;
  int asked_ = 0;
};

}  // namespace media
