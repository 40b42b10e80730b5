#include "media/capture/pipewire.h"

#include <QLibrary>

namespace media {

const PipeWire* PipeWire::find() {
  static const auto found = []() -> std::optional<PipeWire> {
    QLibrary library(QStringLiteral("pipewire-0.3"), 0);
    PipeWire functions;
#define PIPEWIRE_RESOLVE(name)                                                         \
  functions.name = reinterpret_cast<decltype(functions.name)>(library.resolve(#name)); \
  if (!functions.name) return std::nullopt;
    PIPEWIRE_FUNCTIONS(PIPEWIRE_RESOLVE)
#undef PIPEWIRE_RESOLVE
    functions.pw_init(nullptr, nullptr);
    return functions;
  }();
  return found ? &*found : nullptr;
}

}  // namespace media
