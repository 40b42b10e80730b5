// The tracks of the application, as the engines listen to them. Pictures and sound are shared on
// the way, not copied; only packed pictures, those of a screen, are converted.
#pragma once

#include "media/track_directory.h"
#include "native/pixels/media_tracks.h"

namespace native {

class RoomTracks final : public MediaTracks {
 public:
  explicit RoomTracks(std::shared_ptr<media::TrackDirectory> directory)
      : directory_(std::move(directory)) {}

  bool isReady() const override { return directory_ != nullptr; }
  MediaTrack track(const std::string& id) const override;
  std::shared_ptr<VideoSink> createVideoTrack(const std::string& id) override;
  void removeVideoTrack(const std::string& id) override;

 private:
  const std::shared_ptr<media::TrackDirectory> directory_;
};

}  // namespace native
