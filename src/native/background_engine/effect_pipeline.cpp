/*
 * Carries a frame through one effect: buffers are fitted to its size, settings taken, a mask made,
 * a background prepared in background_ and the two blended in place. The mask comes from the
 * segmenter or, when that is missing or fails, from BackgroundModel. fittedWidth_ and
 * fittedHeight_ say that background_ still holds the custom picture at that size, so code that
 * writes something else there sets them to 0. Settings cross threads under settingsLock_; the
 * other working state has no lock and belongs to the thread that calls apply.
 */
#include "native/background_engine/effect_pipeline.h"

#include "native/background_engine/image_primitives.h"
#include "native/background_engine/segmentation.h"

#include <algorithm>
#include <utility>

namespace native {

int blurFactor(float blurRadius, int width, int height) {
  const int radius = static_cast<int>(std::clamp(blurRadius, 0.0f, 1000.0f));
  // Radius 12 on a 1280x720 frame gives max(6, 15) = 15; on 640x360 it gives max(6, 7) = 7. Large
  // radii end at 16.
  return std::clamp(std::max(radius / 2, std::min(width, height) / 48), 4, 16);
}

EffectPipeline::EffectPipeline(std::string modelPath, Log log)
    : modelPath_(std::move(modelPath)), log_(std::move(log)) {}

void EffectPipeline::setSettings(const EffectSettings& settings) {
  const std::lock_guard lock(settingsLock_);
  settings_ = settings;
  settingsChanged_ = true;
}

bool EffectPipeline::apply(std::uint8_t* frame, int width, int height) {
  if (!frame || width < 1 || height < 1) return false;
  fitBuffers(width, height);
  const EffectSettings settings = takeSettings();
  if (settings.kind == EffectKind::None) return false;

  const bool hasMask = segmentFrame(frame, width, height);
  if (settings.kind == EffectKind::Blur) {
    blurBackground(settings, frame, width, height);
    // While there is no mask the whole frame is blurred, person included; picture backgrounds
    // leave such a frame unchanged instead.
    if (hasMask)
      compositeOverBackground(frame, background_.data(), mask_.data(), width, height);
    else
      std::copy(background_.begin(), background_.end(), frame);
    return true;
  }
  if (!hasMask) return false;
  if (settings.kind == EffectKind::CustomImage) {
    prepareCustomPicture(settings.filePath, width, height);
  } else {
    drawPresetGradient(settings.presetName, width, height, background_.data());
    fittedWidth_ = fittedHeight_ = 0;
  }
  compositeOverBackground(frame, background_.data(), mask_.data(), width, height);
  return true;
}

void EffectPipeline::fitBuffers(int width, int height) {
  const std::size_t pixels = static_cast<std::size_t>(width) * height;
  if (frameWidth_ == width && frameHeight_ == height) return;
  frameWidth_ = width;
  frameHeight_ = height;
  mask_.assign(pixels, 0);
  background_.assign(pixels * 4, 0);
  backgroundModel_.reset(width, height);
  fittedWidth_ = fittedHeight_ = 0;
}

EffectSettings EffectPipeline::takeSettings() {
  const std::lock_guard lock(settingsLock_);
  // What was derived from the old settings is dropped here, on the frame's thread, rather than in
  // setSettings, which may run during a frame. The model also starts learning again, even if the
  // new settings equal the old.
  if (std::exchange(settingsChanged_, false)) {
    picture_ = {};
    pictureTried_ = false;
    fittedWidth_ = fittedHeight_ = 0;
    backgroundModel_.learnAgain();
  }
  return settings_;
}

bool EffectPipeline::segmentFrame(const std::uint8_t* frame, int width, int height) {
  // The flag is set before loading, so a failed load isn't repeated for later frames.
  if (!std::exchange(segmenterTried_, true)) loadSegmenter();
  if (segmenter_) {
    // A failed run falls through to the model for this frame; the segmenter is kept and tried
    // again on the next.
    if (segmenter_->run(frame, width, height, mask_.data())) return true;
    log_("[bg-effect] segmentation inference failed — using heuristic fallback");
  }
  return backgroundModel_.segment(frame, mask_.data());
}

void EffectPipeline::loadSegmenter() {
  std::string errorText;
  segmenter_ = SelfieSegmenter::create(modelPath_, errorText, 2, wantsSignedInput(modelPath_));
  if (segmenter_)
    log_("[bg-effect] selfie segmenter ready (" + std::to_string(segmenter_->inputWidth()) + "x" +
         std::to_string(segmenter_->inputHeight()) + " model) from " + modelPath_);
  else
    log_("[bg-effect] selfie segmenter unavailable (" + errorText +
         ") — falling back to background-subtraction heuristic");
}

void EffectPipeline::blurBackground(const EffectSettings& settings, std::uint8_t* frame, int width,
                                    int height) {
  constexpr int passes = 3;
  downscaledBlur(frame, background_.data(), width, height,
                 blurFactor(settings.blurRadius, width, height), passes, small_, smallScratch_);
  fittedWidth_ = fittedHeight_ = 0;
}

void EffectPipeline::prepareCustomPicture(const std::string& path, int width, int height) {
  // One attempt for each change of settings: a file that can't be read is neither opened nor
  // logged again on the next frame.
  if (!std::exchange(pictureTried_, true)) {
    if (!path.empty()) picture_ = loadBackgroundImage(path);
    if (picture_.isEmpty())
      log_("[bg-effect] failed to load background image '" + path + "'");
    else
      log_("[bg-effect] background image loaded " + std::to_string(picture_.width) + "x" +
           std::to_string(picture_.height) + " from " + path);
  }
  if (picture_.isEmpty()) {
    constexpr std::uint8_t darkGrey = 32;
    std::fill(background_.begin(), background_.end(), darkGrey);
    fittedWidth_ = fittedHeight_ = 0;
  } else if (fittedWidth_ != width || fittedHeight_ != height) {
    coverFit(picture_, background_.data(), width, height);
    fittedWidth_ = width;
    fittedHeight_ = height;
  }
}

}  // namespace native
