/*
 * Picks the plain or the wide row kernels at first use and remembers the choice in an atomic
 * pointer, which allowWideRows() can replace.
 */
#include "native/pixels/row_kernels.h"

#include <atomic>

namespace native {

extern const RowKernels plainRowKernels;
extern const RowKernels wideRowKernels;

namespace {

const RowKernels& fastest() {
#ifdef HAVE_WIDE_ROWS
  if (__builtin_cpu_supports("avx2")) return wideRowKernels;
#endif
  return plainRowKernels;
}

std::atomic<const RowKernels*> chosen{nullptr};

}  // namespace

const RowKernels& rowKernels() {
  // Relaxed order is enough: the pointer leads to constant tables, and threads that both find null
  // choose the same one.
  const RowKernels* kernels = chosen.load(std::memory_order_relaxed);
  if (!kernels) {
    kernels = &fastest();
    chosen.store(kernels, std::memory_order_relaxed);
  }
  return *kernels;
}

void allowWideRows(bool allowed) { chosen = allowed ? &fastest() : &plainRowKernels; }

}  // namespace native
