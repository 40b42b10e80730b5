// A connection to PipeWire, which calls back on a thread of its own.
#pragma once

#include "media/capture/pipewire.h"

namespace media {

class PipeWireConnection {
 public:
  // Fails with MediaError where there is no PipeWire.
  explicit PipeWireConnection(const char* name);
  ~PipeWireConnection();
  PipeWireConnection(const PipeWireConnection&) = delete;
  PipeWireConnection& operator=(const PipeWireConnection&) = delete;

  // Nothing is called back meanwhile, which everything below but stop() needs.
  void lock() { library_.pw_thread_loop_lock(loop_); }
  void unlock() { library_.pw_thread_loop_unlock(loop_); }

  // To the one that the descriptor leads to, or to that of the user's session. Gives whether it is
  // open.
  bool open(int descriptor);
  bool openSession();
  void close();
  pw_core* core() const { return core_; }
  pw_registry* registry() const { return registry_; }

  // Lets a callback end wait(), which gives up after a second.
  void signal() { library_.pw_thread_loop_signal(loop_, false); }
  bool wait() { return library_.pw_thread_loop_timed_wait(loop_, 1) == 0; }

  // Nothing is called back afterwards.
  void stop() { library_.pw_thread_loop_stop(loop_); }

 private:
  bool take(pw_core* core);

  const PipeWire& library_;
  pw_thread_loop* loop_ = nullptr;
  pw_context* context_ = nullptr;
  pw_core* core_ = nullptr;
  pw_registry* registry_ = nullptr;
};

}  // namespace media
