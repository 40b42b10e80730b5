// Takes the frames of one camera track and gives them on with their background blurred or replaced.
// The work happens on a thread of its own; a frame that comes while one is being worked on waits,
// and a newer one takes its place.
#pragma once

#include "native/background_engine/effect_pipeline.h"
#include "native/pixels/media_tracks.h"

#include <chrono>
#include <condition_variable>
#include <optional>
#include <thread>

namespace native {

class BackgroundEffectProcessor : public VideoSink {
 public:
  BackgroundEffectProcessor(std::shared_ptr<VideoTrack> camera, const EffectSettings& settings,
                            std::shared_ptr<VideoSink> output);
  ~BackgroundEffectProcessor() override;

  void updateSettings(const EffectSettings& settings);

  // Leaves the camera track and ends the thread. No frame goes out afterwards.
  void stop();

  void onFrame(const VideoFrame& frame) override;

  // Works on one frame at once and gives it to the output.
  void process(const VideoFrame& frame);

 private:
  void run();
  VideoFrame processFrame(const VideoFrame& frame);
  void countFrame(std::chrono::microseconds elapsed);

  std::shared_ptr<VideoTrack> camera_;
  const std::shared_ptr<VideoSink> output_;
  EffectPipeline pipeline_;
  std::vector<std::uint8_t> bgra_;

  std::int64_t accumulatedUs_ = 0;
  std::int64_t longestUs_ = 0;
  int frames_ = 0;
  bool failureReported_ = false;

  std::mutex lock_;
  std::condition_variable wake_;
  std::optional<VideoFrame> waiting_;
  bool stopped_ = false;
  std::thread thread_;
};

}  // namespace native
