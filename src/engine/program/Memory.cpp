#include "engine/program/Memory.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <algorithm>
#include <cerrno>
#include <cstdint>
#include <cstdlib>

namespace Engine {

namespace {

constexpr uintptr_t largePage = 2 << 20;

uintptr_t EndOfHeap() { return reinterpret_cast<uintptr_t>(sbrk(0)) / largePage * largePage; }

uintptr_t startOfHeap = 0;

}  // namespace

void KeepLargeThingsApart() {
  mallopt(M_MMAP_THRESHOLD, 512 << 10);
  mallopt(M_ARENA_MAX, 1);  // those of other threads keep what they had once
  mallopt(M_TRIM_THRESHOLD, 64 << 20);
  mallopt(M_TOP_PAD, largePage);
  startOfHeap = EndOfHeap() + largePage;
}

void GiveUnusedMemoryBack() {
  // The system may make a large page of each that has anything left in it.
  const uintptr_t end = EndOfHeap();
  if (startOfHeap < end) madvise(reinterpret_cast<void*>(startOfHeap), end - startOfHeap, MADV_NOHUGEPAGE);
  malloc_trim(0);
}

}  // namespace Engine

// Where the processor draws, the driver asks here for the memory of pictures, some of them ten megabytes, and clears
// it in the middle of a frame. That takes long in the system's small pages.
int posix_memalign(void** block, size_t alignment, size_t size) noexcept {
  const bool isLarge = size >= Engine::largePage;
  void* taken =
      std::aligned_alloc(isLarge ? std::max<size_t>(alignment, Engine::largePage) : alignment, size);
  if (!taken) return errno;
  if (isLarge) madvise(taken, size / Engine::largePage * Engine::largePage, MADV_HUGEPAGE);
  *block = taken;
  return 0;
}
