#include "media/qt_multimedia.h"

#include <mutex>

#include <QLibrary>

namespace media {
namespace {

void leaveOutPipeWire() {
  // What Qt itself is going to use. Its variable for ranks does not reach providers of devices.
  QLibrary library(QStringLiteral("gstreamer-1.0"), 0);
  const auto start = reinterpret_cast<void (*)(int*, char***)>(library.resolve("gst_init"));
  const auto registry = reinterpret_cast<void* (*)()>(library.resolve("gst_registry_get"));
  const auto find = reinterpret_cast<void* (*)(void*, const char*)>(
      library.resolve("gst_registry_lookup_feature"));
  const auto rank =
      reinterpret_cast<void (*)(void*, unsigned)>(library.resolve("gst_plugin_feature_set_rank"));
  const auto release = reinterpret_cast<void (*)(void*)>(library.resolve("gst_object_unref"));
  if (!start || !registry || !find || !rank || !release) return;
  start(nullptr, nullptr);
  void* const provider = find(registry(), "pipewiredeviceprovider");
  if (!provider) return;
  rank(provider, 0);
  release(provider);
}

}  // namespace

void prepareQtMultimedia() {
  static std::once_flag once;
  std::call_once(once, leaveOutPipeWire);
}

}  // namespace media
