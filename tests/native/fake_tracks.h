// A media room of tracks that the test itself feeds.
#pragma once

#include "native/pixels/media_tracks.h"

#include <algorithm>
#include <condition_variable>
#include <cstring>
#include <map>
#include <mutex>
#include <vector>

namespace native {

template <typename Track, typename Sink>
class FakeTrack : public Track {
 public:
  void addSink(Sink* sink) override {
    const std::lock_guard lock(lock_);
    sinks_.push_back(sink);
  }
  void removeSink(Sink* sink) override {
    const std::lock_guard lock(lock_);
    std::erase(sinks_, sink);
  }
  std::size_t sinkCount() {
    const std::lock_guard lock(lock_);
    return sinks_.size();
  }

 protected:
  std::mutex lock_;
  std::vector<Sink*> sinks_;
};

class FakeVideoTrack : public FakeTrack<VideoTrack, VideoSink> {
 public:
  void send(const VideoFrame& frame) {
    const std::lock_guard lock(lock_);
    for (VideoSink* sink : sinks_) sink->onFrame(frame);
  }
};

class FakeAudioTrack : public FakeTrack<AudioTrack, AudioSink> {
 public:
  void send(const AudioChunk& chunk) {
    const std::lock_guard lock(lock_);
    for (AudioSink* sink : sinks_) sink->onAudio(chunk);
  }
};

// Keeps the newest frame it was given.
class FrameKeeper : public VideoSink {
 public:
  void onFrame(const VideoFrame& frame) override {
    const std::lock_guard lock(lock_);
    last_ = frame;
    ++count_;
    came_.notify_all();
  }
  VideoFrame waitFor(int count) {
    std::unique_lock lock(lock_);
    came_.wait_for(lock, std::chrono::seconds(10), [&] { return count_ >= count; });
    return last_;
  }
  int count() {
    const std::lock_guard lock(lock_);
    return count_;
  }

 private:
  std::mutex lock_;
  std::condition_variable came_;
  VideoFrame last_;
  int count_ = 0;
};

class FakeTracks : public MediaTracks {
 public:
  bool isReady() const override { return ready; }
  MediaTrack track(const std::string& id) const override {
    const auto found = tracks.find(id);
    return found == tracks.end() ? MediaTrack{} : found->second;
  }
  std::shared_ptr<VideoSink> createVideoTrack(const std::string& id) override {
    if (!canCreate) return nullptr;
    auto output = std::make_shared<FrameKeeper>();
    outputs[id] = output;
    return output;
  }
  void removeVideoTrack(const std::string& id) override { outputs.erase(id); }

  std::shared_ptr<FakeVideoTrack> addVideo(const std::string& id) {
    auto track = std::make_shared<FakeVideoTrack>();
    tracks[id] = {.video = track, .origin = track.get()};
    return track;
  }
  std::shared_ptr<FakeAudioTrack> addAudio(const std::string& id) {
    auto track = std::make_shared<FakeAudioTrack>();
    tracks[id] = {.audio = track, .origin = track.get()};
    return track;
  }

  bool ready = true;
  bool canCreate = true;
  std::map<std::string, MediaTrack> tracks;
  std::map<std::string, std::shared_ptr<FrameKeeper>> outputs;
};

inline VideoFrame plainFrame(int width, int height, int y, int u = 128, int v = 128) {
  const WritableFrame made = makeFrame(width, height);
  const std::size_t chroma = static_cast<std::size_t>(halfRoundedUp(width)) * halfRoundedUp(height);
  std::memset(made.y, y, static_cast<std::size_t>(width) * height);
  std::memset(made.u, u, chroma);
  std::memset(made.v, v, chroma);
  return made.frame;
}

}  // namespace native
