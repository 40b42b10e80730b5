// The library through which the desktop hands out pictures of its screens, found at run time: the
// program also starts without it.
#pragma once

// Its headers set these off in C++.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wpedantic"
#pragma GCC diagnostic ignored "-Wmissing-field-initializers"
#include <pipewire/pipewire.h>
#include <spa/param/video/format-utils.h>
#pragma GCC diagnostic pop
// So do its macros where they are used.
#pragma clang diagnostic ignored "-Wgnu-statement-expression-from-macro-expansion"

namespace media {

#define PIPEWIRE_FUNCTIONS(each)                                                                   \
  each(pw_init) each(pw_thread_loop_new) each(pw_thread_loop_get_loop) each(pw_thread_loop_start)  \
      each(pw_thread_loop_stop) each(pw_thread_loop_lock) each(pw_thread_loop_unlock)              \
          each(pw_thread_loop_signal) each(pw_thread_loop_timed_wait) each(pw_thread_loop_destroy) \
              each(pw_context_new) each(pw_context_connect) each(pw_context_connect_fd)            \
                  each(pw_context_destroy) each(pw_core_disconnect) each(pw_proxy_destroy)         \
                      each(pw_properties_new) each(pw_stream_new) each(pw_stream_add_listener)     \
                          each(pw_stream_connect) each(pw_stream_update_params)                    \
                              each(pw_stream_dequeue_buffer) each(pw_stream_queue_buffer)          \
                                  each(pw_stream_destroy)

struct PipeWire {
#define PIPEWIRE_MEMBER(name) decltype(&::name) name = nullptr;
  PIPEWIRE_FUNCTIONS(PIPEWIRE_MEMBER)
#undef PIPEWIRE_MEMBER

  // Null when this computer does not have it.
  static const PipeWire* find();
};

}  // namespace media
