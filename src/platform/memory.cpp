#include "platform/memory.h"

#include <malloc.h>

#include <mutex>
#include <QCoreApplication>
#include <QThreadPool>
#include <QTimer>

using namespace std::chrono_literals;

namespace platform {
namespace {

constexpr int heaps = 4;
// Libraries take their things down on threads of their own.
constexpr auto untilFreed = 3s;

// One at a time. Where another allocator serves the program, as under the sanitizers, the C library
// sets up its heap in the first call, and a second thread would walk into the half-made one.
void trimHeaps() {
  static std::mutex turn;
  const std::scoped_lock lock(turn);
  malloc_trim(0);
}

}  // namespace

void shareMemoryAmongThreads() { mallopt(M_ARENA_MAX, heaps); }

void giveMemoryBack() {
  QTimer::singleShot(untilFreed, QCoreApplication::instance(),
                     [] { QThreadPool::globalInstance()->start(trimHeaps); });
}

}  // namespace platform
