// The newest picture of every tapped video track and the waiting sound of every audio track.
#pragma once

#include "native/pixels/media_tracks.h"

#include <array>
#include <chrono>
#include <deque>
#include <functional>
#include <map>
#include <mutex>

namespace native {

class FrameSlot {
 public:
  void store(const VideoFrame& frame);
  VideoFrame frame() const;  // Empty until the first one came.

 private:
  mutable std::mutex lock_;
  VideoFrame frame_;
};

// How much sound the file still needs up to now.
using SoundDue = std::function<std::chrono::nanoseconds()>;

// Sound as 16-bit stereo at 48 kHz, at most twelve seconds of it: the encoder may have to catch up.
// Who is heard again while it does stays silent until the file has come to that time.
class AudioQueue {
 public:
  explicit AudioQueue(SoundDue due) : due_(std::move(due)) {}

  void push(const std::int16_t* samples, int sampleRate, int channels, int frames);
  // Adds what there is to the sums; the rest stays silence.
  void addTo(std::int32_t* sums, std::size_t count);
  void keepNewest(std::size_t samples);
  std::size_t size() const;

 private:
  void trim(std::size_t samples);

  const SoundDue due_;
  mutable std::mutex lock_;
  std::deque<std::int16_t> samples_;
};

class MediaSources {
 public:
  static constexpr int sampleRate = 48000;
  using AudioBlock = std::array<std::int16_t, 960>;  // 10 ms, left and right in turn.

  // Before any sound comes.
  void follow(SoundDue due) { due_ = std::move(due); }

  // Made when absent; stays valid for as long as somebody holds it.
  std::shared_ptr<FrameSlot> videoSlot(const std::string& trackId);
  std::shared_ptr<AudioQueue> audioQueue(const std::string& trackId);
  void removeVideoSlot(const std::string& trackId);
  void removeAudioQueue(const std::string& trackId);

  VideoFrame frame(const std::string& trackId) const;
  void mixBlock(AudioBlock& block);

  // Drops all waiting sound but this much of the newest.
  void keepNewestSound(std::chrono::milliseconds length);
  void clear();  // Sound and pictures; the tracks stay known.

 private:
  SoundDue due_ = [] { return std::chrono::nanoseconds(); };
  mutable std::mutex lock_;
  std::map<std::string, std::shared_ptr<FrameSlot>> slots_;
  std::map<std::string, std::shared_ptr<AudioQueue>> queues_;
};

}  // namespace native
