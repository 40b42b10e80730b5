/*
 * Locates the model file beside the running program and answers, once per process, whether it
 * loads. The search tries the preferred names in order, the probe builds a whole segmenter from
 * the result and throws it away, and the cached probe serves each later question.
 */
#include "native/background_engine/segmentation.h"

#include "native/background_engine/effect_log.h"
#include "native/background_engine/selfie_segmenter.h"

#include <filesystem>

namespace native {
namespace {

constexpr const char* modelFolder = "data/assets/models";
constexpr const char* preferredModels[] = {"pp_humanseg_v2.tflite", "pp_humanseg.tflite",
                                           "selfie_segmenter.tflite"};
// Returned without an existence check, so a missing file shows up only as a load error.
constexpr const char* lastModel = "selfie_segmenter_landscape.tflite";

struct Probe {
  bool available = false;
  std::string errorText;
};

Probe probeModel() {
  Probe probe;
  const std::string path = findSegmentationModel();
  // The input range must follow the path found, since the two model families differ in it.
  probe.available =
      SelfieSegmenter::create(path, probe.errorText, 2, wantsSignedInput(path)) != nullptr;
  if (!probe.available)
    logEffect("warn", "segmentation model unavailable (" + path + "): " + probe.errorText);
  return probe;
}

}  // namespace

std::string findSegmentationModel() {
  std::error_code failed;
  // An unreadable link yields an empty path, not an exception.
  const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", failed);
  return failed ? std::string() : findSegmentationModel(program.parent_path().string());
}

std::string findSegmentationModel(const std::string& programFolder) {
  const std::filesystem::path folder = std::filesystem::path(programFolder) / modelFolder;
  for (const char* name : preferredModels) {
    std::error_code failed;
    if (std::filesystem::exists(folder / name, failed)) return (folder / name).string();
  }
  return (folder / lastModel).string();
}

bool wantsSignedInput(const std::string& modelPath) {
  return modelPath.find("pp_humanseg") != std::string::npos;
}

bool isSegmentationModelAvailable(std::string& errorText) {
  // Initialised once even when threads call together; a failure is kept as well.
  static const Probe probe = probeModel();
  errorText = probe.errorText;
  return probe.available;
}

}  // namespace native
