#include "media/capture/pipewire_connection.h"

#include <fcntl.h>

#include "media/media_types.h"

namespace media {
namespace {

const PipeWire& library() {
  if (const auto* found = PipeWire::find()) return *found;
  throw MediaError("PipeWire is not installed", MediaProblem::notOffered);
}

}  // namespace

PipeWireConnection::PipeWireConnection(const char* name) : library_(library()) {
  loop_ = library_.pw_thread_loop_new(name, nullptr);
  if (!loop_) throw MediaError("PipeWire has no thread");
  context_ = library_.pw_context_new(library_.pw_thread_loop_get_loop(loop_), nullptr, 0);
  if (context_ && library_.pw_thread_loop_start(loop_) >= 0) return;
  if (context_) library_.pw_context_destroy(context_);
  library_.pw_thread_loop_destroy(loop_);
  throw MediaError("PipeWire does not start");
}

PipeWireConnection::~PipeWireConnection() {
  stop();
  close();
  library_.pw_context_destroy(context_);
  library_.pw_thread_loop_destroy(loop_);
}

// The library closes the descriptor that it is given.
bool PipeWireConnection::open(int descriptor) {
  const int own = fcntl(descriptor, F_DUPFD_CLOEXEC, 3);
  return own >= 0 && take(library_.pw_context_connect_fd(context_, own, nullptr, 0));
}

bool PipeWireConnection::openSession() {
  return take(library_.pw_context_connect(context_, nullptr, 0));
}

bool PipeWireConnection::take(pw_core* core) {
  core_ = core;
  if (core_) registry_ = pw_core_get_registry(core_, PW_VERSION_REGISTRY, 0);
  return registry_;
}

void PipeWireConnection::close() {
  if (registry_) library_.pw_proxy_destroy(reinterpret_cast<pw_proxy*>(registry_));
  if (core_) library_.pw_core_disconnect(core_);
  registry_ = nullptr;
  core_ = nullptr;
}

}  // namespace media
