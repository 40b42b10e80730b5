// Takes the frames of one camera track for as long as it lives and gives them on with their
// background blurred or replaced. The work happens on the thread that brings the frame.
#pragma once

#include "native/background_engine/effect_pipeline.h"
#include "native/pixels/media_tracks.h"

#include <chrono>

namespace native {

class BackgroundEffectProcessor : public VideoSink {
 public:
  BackgroundEffectProcessor(std::shared_ptr<VideoTrack> camera, const EffectSettings& settings,
                            std::shared_ptr<VideoSink> output);
  ~BackgroundEffectProcessor() override;

  void updateSettings(const EffectSettings& settings);

  void onFrame(const VideoFrame& frame) override;

 private:
  VideoFrame processFrame(const VideoFrame& frame);
  void countFrame(std::chrono::microseconds elapsed);

  const std::shared_ptr<VideoTrack> camera_;
  const std::shared_ptr<VideoSink> output_;
  EffectPipeline pipeline_;
  std::vector<std::uint8_t> bgra_;

  std::int64_t accumulatedUs_ = 0;
  std::int64_t longestUs_ = 0;
  int frames_ = 0;
  bool failureReported_ = false;
};

}  // namespace native
