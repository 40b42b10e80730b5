// Listeners on the media room's tracks that feed the recording while they live.
#pragma once

#include "native/local_recording/media_sources.h"

#include <functional>
#include <vector>

namespace native {

// The track knows this object by its bare address from constructor to destructor, so it has to
// stay in one place.
class RecordingVideoTap : public VideoSink {
 public:
  RecordingVideoTap(std::shared_ptr<VideoTrack> track, std::shared_ptr<FrameSlot> slot);
  ~RecordingVideoTap() override;
  void onFrame(const VideoFrame& frame) override;

 private:
  // Shared, so that the track is still there when the destructor calls removeSink().
  const std::shared_ptr<VideoTrack> track_;
  const std::shared_ptr<FrameSlot> slot_;
};

class RecordingAudioTap : public AudioSink {
 public:
  RecordingAudioTap(std::shared_ptr<AudioTrack> track, std::shared_ptr<AudioQueue> queue);
  ~RecordingAudioTap() override;
  void onAudio(const AudioChunk& chunk) override;

 private:
  const std::shared_ptr<AudioTrack> track_;
  const std::shared_ptr<AudioQueue> queue_;
};

// Keeps exactly one tap on every wanted track.
class RecordingTaps {
 public:
  using Log = std::function<void(const std::string&)>;

  RecordingTaps(const MediaTracks& tracks, MediaSources& sources, Log log);

  void updateVideo(const std::vector<std::string>& wantedIds);
  void updateAudio(const std::vector<std::string>& wantedIds);
  void removeAll();

 private:
  template <typename Tap>
  struct Tapped {
    // Only compared, never followed. With RoomTracks the tap keeps the track behind this address
    // alive, so a new track cannot turn up at the same address.
    const void* origin = nullptr;
    // A pointer, so that the tap keeps its address when this struct is moved.
    std::unique_ptr<Tap> tap;
  };

  // Both are references and have to outlive the updates.
  const MediaTracks& tracks_;
  MediaSources& sources_;
  const Log log_;
  std::map<std::string, Tapped<RecordingVideoTap>> videoTaps_;
  std::map<std::string, Tapped<RecordingAudioTap>> audioTaps_;
};

}  // namespace native
