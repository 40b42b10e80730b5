/*
 * Answers loadSegmentationModel without any engine: always null, with the path in the error text.
 */
#include "native/background_engine/segmentation_model.h"

namespace native {

std::unique_ptr<SegmentationModel> loadSegmentationModel(const std::string& path, int,
                                                         std::string& errorText) {
  errorText = "failed to load model: " + path;
  return nullptr;
}

}  // namespace native
