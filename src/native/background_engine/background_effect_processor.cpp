#include "native/background_engine/background_effect_processor.h"

#include "native/background_engine/effect_log.h"
#include "native/background_engine/segmentation.h"
#include "native/pixels/bgra.h"

#include <cstdio>
#include <stdexcept>
#include <utility>

namespace native {

BackgroundEffectProcessor::BackgroundEffectProcessor(std::shared_ptr<VideoTrack> camera,
                                                     const EffectSettings& settings,
                                                     std::shared_ptr<VideoSink> output)
    : camera_(std::move(camera)),
      output_(std::move(output)),
      pipeline_(findSegmentationModel(),
                [](const std::string& message) { logEffect("engine", message); }) {
  pipeline_.setSettings(settings);
  camera_->addSink(this);
}

BackgroundEffectProcessor::~BackgroundEffectProcessor() { camera_->removeSink(this); }

void BackgroundEffectProcessor::updateSettings(const EffectSettings& settings) {
  pipeline_.setSettings(settings);
}

void BackgroundEffectProcessor::onFrame(const VideoFrame& frame) {
  const auto start = std::chrono::steady_clock::now();
  VideoFrame result = frame;
  try {
    result = processFrame(frame);
  } catch (const std::exception&) {
    if (!std::exchange(failureReported_, true))
      logEffect("warn", "frame processing failed — forwarding raw frames");
  }
  try {
    output_->onFrame(result);
  } catch (const std::exception&) {
    // A frame that the output refuses is lost; the next one may pass.
  }
  countFrame(std::chrono::duration_cast<std::chrono::microseconds>(
      std::chrono::steady_clock::now() - start));
}

VideoFrame BackgroundEffectProcessor::processFrame(const VideoFrame& frame) {
  if (frame.isEmpty()) throw std::invalid_argument("a frame without a picture");
  bgra_.resize(static_cast<std::size_t>(frame.width) * frame.height * 4);
  i420ToBgra(frame, bgra_.data());
  pipeline_.apply(bgra_.data(), frame.width, frame.height);
  return bgraToI420(bgra_.data(), frame.width, frame.height);
}

void BackgroundEffectProcessor::countFrame(std::chrono::microseconds elapsed) {
  constexpr int framesPerReport = 300;
  accumulatedUs_ += elapsed.count();
  longestUs_ = std::max(longestUs_, static_cast<std::int64_t>(elapsed.count()));
  if (++frames_ < framesPerReport) return;
  char line[128];
  std::snprintf(line, sizeof line, "processed %d frames: avg %.1f ms, max %.1f ms", frames_,
                static_cast<double>(accumulatedUs_) / 1000.0 / frames_,
                static_cast<double>(longestUs_) / 1000.0);
  logEffect("info", line);
  frames_ = 0;
  accumulatedUs_ = longestUs_ = 0;
}

}  // namespace native
