// Applies one background effect to frame after frame, in place.
#pragma once

#include "native/background_engine/background_model.h"
#include "native/background_engine/compositing.h"
#include "native/background_engine/effect_settings.h"
#include "native/background_engine/selfie_segmenter.h"

#include <functional>
#include <mutex>

namespace native {

class EffectPipeline {
 public:
  using Log = std::function<void(const std::string&)>;

  EffectPipeline(std::string modelPath, Log log);

  // From any thread; the next frame follows it.
  void setSettings(const EffectSettings& settings);

  // Works on a BGRA frame. False when the frame was left as it is.
  bool apply(std::uint8_t* frame, int width, int height);

 private:
  void fitBuffers(int width, int height);
  EffectSettings takeSettings();
  bool segmentFrame(const std::uint8_t* frame, int width, int height);
  void loadSegmenter();
  void blurBackground(const EffectSettings& settings, std::uint8_t* frame, int width, int height);
  void prepareCustomPicture(const std::string& path, int width, int height);

  const std::string modelPath_;
  const Log log_;

  std::mutex settingsLock_;
  EffectSettings settings_;
  bool settingsChanged_ = false;

  bool segmenterTried_ = false;
  std::unique_ptr<SelfieSegmenter> segmenter_;
  BackgroundModel backgroundModel_;

  int frameWidth_ = 0;
  int frameHeight_ = 0;
  std::vector<std::uint8_t> mask_;
  std::vector<std::uint8_t> background_;
  std::vector<std::uint8_t> small_, smallScratch_;

  Picture picture_;
  bool pictureTried_ = false;
  int fittedWidth_ = 0;
  int fittedHeight_ = 0;
};

// By how much the frame is shrunk for its blur.
int blurFactor(float blurRadius, int width, int height);

}  // namespace native
