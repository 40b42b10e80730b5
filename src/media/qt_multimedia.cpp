#include "media/qt_multimedia.h"

#include <mutex>

#include <QLibrary>

namespace media {
namespace {

template <typename Function>
Function resolve(QLibrary& library, const char* name) {
  return reinterpret_cast<Function>(library.resolve(name));
}

// Qt's variable for ranks does not reach providers of devices.
void leaveOutPipeWire(QLibrary& library) {
  const auto registry = resolve<void* (*)()>(library, "gst_registry_get");
  const auto find = resolve<void* (*)(void*, const char*)>(library, "gst_registry_lookup_feature");
  const auto rank = resolve<void (*)(void*, unsigned)>(library, "gst_plugin_feature_set_rank");
  const auto release = resolve<void (*)(void*)>(library, "gst_object_unref");
  if (!registry || !find || !rank || !release) return;
  void* const provider = find(registry(), "pipewiredeviceprovider");
  if (!provider) return;
  rank(provider, 0);
  release(provider);
}

// Qt before 6.6.3 lists a camera twice that is found while it begins to look, and the second one
// stays when the camera has gone. With this they have been found before. It ends with the program,
// as the thread that looks for cameras, which it shares with Qt.
void findCameras(QLibrary& library) {
  const auto create = resolve<void* (*)()>(library, "gst_device_monitor_new");
  const auto choose =
      resolve<unsigned (*)(void*, const char*, void*)>(library, "gst_device_monitor_add_filter");
  const auto start = resolve<int (*)(void*)>(library, "gst_device_monitor_start");
  if (!create || !choose || !start) return;
  void* const monitor = create();
  choose(monitor, "Video/Source", nullptr);
  start(monitor);
}

void prepare() {
  // What Qt itself is going to use.
  QLibrary library(QStringLiteral("gstreamer-1.0"), 0);
  const auto start = resolve<void (*)(int*, char***)>(library, "gst_init");
  if (!start) return;
  start(nullptr, nullptr);
  leaveOutPipeWire(library);
  if (QT_VERSION < QT_VERSION_CHECK(6, 6, 3)) findCameras(library);
}

}  // namespace

void prepareQtMultimedia() {
  static std::once_flag once;
  std::call_once(once, prepare);
}

}  // namespace media
