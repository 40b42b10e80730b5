// What the engines need of the media room: to listen to its tracks and to add a camera of their
// own.
#pragma once

#include "native/pixels/video_frame.h"

#include <memory>
#include <string>

namespace native {

class VideoSink {
 public:
  virtual ~VideoSink() = default;
  // Called on any thread, one frame after another.
  virtual void onFrame(const VideoFrame& frame) = 0;
};

struct AudioChunk {
  const void* data = nullptr;  // Interleaved samples.
  int bitsPerSample = 16;
  int sampleRate = 0;
  int channels = 0;
  int frames = 0;
};

class AudioSink {
 public:
  virtual ~AudioSink() = default;
  virtual void onAudio(const AudioChunk& chunk) = 0;
};

// removeSink() returns only when no delivery to that sink is in progress any more.
class VideoTrack {
 public:
  virtual ~VideoTrack() = default;
  virtual void addSink(VideoSink* sink) = 0;
  virtual void removeSink(VideoSink* sink) = 0;
};

class AudioTrack {
 public:
  virtual ~AudioTrack() = default;
  virtual void addSink(AudioSink* sink) = 0;
  virtual void removeSink(AudioSink* sink) = 0;
};

// One of the two, or neither when there is no such track.
struct MediaTrack {
  std::shared_ptr<VideoTrack> video;
  std::shared_ptr<AudioTrack> audio;
  const void* origin = nullptr;  // Tells it from a later track under the same id.

  explicit operator bool() const { return video || audio; }
};

class MediaTracks {
 public:
  virtual ~MediaTracks() = default;
  virtual bool isReady() const = 0;
  virtual MediaTrack track(const std::string& id) const = 0;

  // A new local video track under this id that shows whatever is given to the sink; null when the
  // media client cannot make one.
  virtual std::shared_ptr<VideoSink> createVideoTrack(const std::string& id) = 0;
  virtual void removeVideoTrack(const std::string& id) = 0;
};

}  // namespace native
