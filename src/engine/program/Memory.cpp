#include "engine/program/Memory.h"

#include <malloc.h>
#include <sys/mman.h>
#include <unistd.h>

#include <cstdint>

#include "engine/base/BlocksAhead.h"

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
  DropBlocksAhead();
  // The system may make a large page of each that has anything left in it.
  const uintptr_t end = EndOfHeap();
  if (startOfHeap < end) madvise(reinterpret_cast<void*>(startOfHeap), end - startOfHeap, MADV_NOHUGEPAGE);
  malloc_trim(0);
}

}  // namespace Engine
