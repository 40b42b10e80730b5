// Loaded into the portal's backend, which wants to hear of a format of the graphics card before it
// records anything. Where there is no card, this names one; the pictures stay in shared memory.
#include <dlfcn.h>

#include <algorithm>
#include <array>
#include <cstdint>
#include <cstring>

extern "C" const char* wl_proxy_get_class(void* proxy);

namespace {

// The events of a recorded picture, in the order of their protocol.
enum { buffer, flags, ready, failed, damage, cardBuffer, bufferDone, count };
using Event = void (*)();
using Events = std::array<Event, count>;

const Event* original = nullptr;
Events changed;

void onBuffer(void* data, void* frame, uint32_t format, uint32_t width, uint32_t height,
              uint32_t stride) {
  // The first two formats of shared memory have numbers of their own.
  constexpr std::array<uint32_t, 2> names{0x34325241, 0x34325258};
  const uint32_t name = format < names.size() ? names[format] : format;
  using OnCardBuffer = void (*)(void*, void*, uint32_t, uint32_t, uint32_t);
  reinterpret_cast<OnCardBuffer>(original[cardBuffer])(data, frame, name, width, height);
  reinterpret_cast<decltype(&onBuffer)>(original[buffer])(data, frame, format, width, height,
                                                          stride);
}

}  // namespace

extern "C" int wl_proxy_add_listener(void* proxy, Event* events, void* data) {
  static const auto next =
      reinterpret_cast<decltype(&wl_proxy_add_listener)>(dlsym(RTLD_NEXT, "wl_proxy_add_listener"));
  if (std::strcmp(wl_proxy_get_class(proxy), "zwlr_screencopy_frame_v1") == 0) {
    original = events;
    std::copy_n(events, count, changed.begin());
    changed[buffer] = reinterpret_cast<Event>(&onBuffer);
    events = changed.data();
  }
  return next(proxy, events, data);
}
