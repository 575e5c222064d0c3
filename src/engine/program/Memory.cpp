#include "engine/program/Memory.h"

#include <malloc.h>
#include <sys/mman.h>
#include <sys/prctl.h>
#include <unistd.h>

#include <cstdint>
#include <cstdlib>

namespace Engine {

void TakeMemoryInLargePages() {
  constexpr int reserved = 512 << 20;  // of addresses: memory comes when it is used
  constexpr uintptr_t page = 2 << 20;
  prctl(PR_SET_THP_DISABLE, 0, 0, 0, 0);
  auto endOfHeap = [] { return reinterpret_cast<uintptr_t>(sbrk(0)); };
  // Pictures come from the heap, too.
  mallopt(M_MMAP_THRESHOLD, 32 << 20);
  mallopt(M_ARENA_MAX, 1);  // those of other threads keep what pictures leave there
  mallopt(M_TRIM_THRESHOLD, 2 * reserved);
  mallopt(M_TOP_PAD, reserved);
  uintptr_t begin = (endOfHeap() + page - 1) / page * page;
  void* volatile growing = std::malloc(page);  // volatile: the compiler would leave out both calls
  std::free(growing);
  mallopt(M_TOP_PAD, page);
  uintptr_t end = endOfHeap() / page * page;
  if (begin < end) madvise(reinterpret_cast<void*>(begin), end - begin, MADV_HUGEPAGE);
}

void GiveUnusedMemoryBack() {
  // Pictures that come from now on have pages of their own, which go back at once when they leave.
  mallopt(M_MMAP_THRESHOLD, 512 << 10);
  // The system would make a large page again of each that has anything left in it.
  prctl(PR_SET_THP_DISABLE, 1, 0, 0, 0);
  malloc_trim(0);
}

}  // namespace Engine
