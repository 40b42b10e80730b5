#include "platform/memory.h"

#include <malloc.h>

#include <QCoreApplication>
#include <QThreadPool>
#include <QTimer>

using namespace std::chrono_literals;

namespace platform {
namespace {

constexpr int heaps = 4;
// Libraries take their things down on threads of their own.
constexpr auto untilFreed = 3s;

}  // namespace

void shareMemoryAmongThreads() { mallopt(M_ARENA_MAX, heaps); }

void giveMemoryBack() {
  QTimer::singleShot(untilFreed, QCoreApplication::instance(),
                     [] { QThreadPool::globalInstance()->start([] { malloc_trim(0); }); });
}

}  // namespace platform
