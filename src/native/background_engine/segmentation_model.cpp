/*
 * Fetches the model runner from a separate library on first use and passes load requests on to it.
 */
#include "native/background_engine/segmentation_model.h"

#include <dlfcn.h>
#include <filesystem>

namespace native {
namespace {

LoadModel* findEngine() {
  std::error_code failed;
  const std::filesystem::path program = std::filesystem::read_symlink("/proc/self/exe", failed);
  const auto path = program.parent_path() / "../lib/palvora/libsegmentation_engine.so";
  // The handle is never closed here, so the function pointer taken from the library stays valid.
  void* const library = dlopen(path.c_str(), RTLD_NOW | RTLD_LOCAL);
  const auto function =
      library ? reinterpret_cast<LoadModel* (*)()>(dlsym(library, loadModelName)) : nullptr;
  return function ? function() : nullptr;
}

}  // namespace

std::unique_ptr<SegmentationModel> loadSegmentationModel(const std::string& path, int threads,
                                                         std::string& errorText) {
  // The search runs once; a null result is kept too, and each later call then reports failure.
  static LoadModel* const load = findEngine();
  if (load) return load(path, threads, errorText);
  errorText = "failed to load model: " + path;
  return nullptr;
}

}  // namespace native
