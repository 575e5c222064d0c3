/*
 * Replaces the process's posix_memalign, so that big requests can be met with blocks whose pages a
 * background thread has already touched. TakeBlockAhead fills a few shared slots; posix_memalign
 * empties a fitting one or allocates afresh. AwaitedBlocks has the blocks for a thing prepared and
 * has them dropped when the thing is gone or no longer asked about. One lock guards the slots, but
 * none guards the map of awaited things, so its methods must not run at the same time.
 */
#include "engine/base/BlocksAhead.h"

#include <sys/mman.h>

#include <algorithm>
#include <array>
#include <bit>
#include <cerrno>
#include <cstdlib>
#include <cstring>
#include <mutex>
#include <utility>

#include "engine/base/Background.h"
#include "engine/base/Clock.h"

namespace Engine {

namespace {

constexpr size_t smallPage = 4 << 10, largePage = 2 << 20;
constexpr size_t smallest = 256 << 10;  // what is found as fast as it is looked for here

struct Block {
  void* start = nullptr;
  size_t size = 0;
};

// No more than wait at a time; a later one takes the place of the first.
constinit std::array<Block, 6> ahead;
// Counts on through the slots as a ring, and changes only under the lock.
constinit size_t next = 0;
constinit std::mutex lock;

void* Allocate(size_t alignment, size_t size) {
  const bool isLarge = size >= largePage;
  if (isLarge) alignment = std::max(alignment, largePage);
  // The size is rounded up to a multiple of the alignment: 3 MB becomes 4 MB. Huge pages are then
  // asked for only where the wanted size fills them, here the first 2 MB.
  void* block = std::aligned_alloc(alignment, (size + alignment - 1) / alignment * alignment);
  if (block && isLarge) madvise(block, size / largePage * largePage, MADV_HUGEPAGE);
  return block;
}

// The smallest that will do without much left over.
void* TakeFromAhead(size_t size) {
  const std::lock_guard guard(lock);
  // For a wish of 8 MB a block may have up to 2 MB and 256 KB more, so a small wish does not use
  // up a big block.
  Block* best = nullptr;
  for (Block& block : ahead)
    if (block.size >= size && block.size - size <= size / 4 + smallest && (!best || block.size < best->size))
      best = &block;
  return best ? std::exchange(*best, {}).start : nullptr;
}

}  // namespace

void TakeBlockAhead(size_t size) {
  if (size < smallest) return;
  Block block{Allocate(smallPage, size), size};
  if (!block.start) return;
  // Writing to the pages makes the system find them now, on this thread.
  std::memset(block.start, 0, size);
  {
    const std::lock_guard guard(lock);
    // The swap leaves the slot's former block in the local variable, to be freed after the lock is
    // released.
    std::swap(block, ahead[next++ % ahead.size()]);
  }
  std::free(block.start);
}

void DropBlockAhead(size_t size) {
  Block dropped;
  {
    const std::lock_guard guard(lock);
    const auto found = std::ranges::find(ahead, size, &Block::size);
    if (found != ahead.end()) dropped = std::exchange(*found, {});
  }
  std::free(dropped.start);
}

void DropBlocksAhead() {
  std::array<Block, ahead.size()> dropped;
  {
    const std::lock_guard guard(lock);
    dropped = std::exchange(ahead, {});
  }
  for (const Block& block : dropped) std::free(block.start);
}

bool AwaitedBlocks::AreThere(const Referable& thing, const std::vector<size_t>& sizes) {
  Blocks& blocks = awaited[thing.InstanceId()];
  blocks.wantedAt = Time().unscaledNow;
  if (!blocks.found.valid()) {
    blocks.thing = &thing;
    blocks.sizes = sizes;
    // The work holds its own copy of the sizes, since the entry may be erased while it runs.
    blocks.found = InBackground([sizes] { std::ranges::for_each(sizes, TakeBlockAhead); });
  }
  return blocks.found.wait_for(std::chrono::seconds(0)) == std::future_status::ready;
}

void AwaitedBlocks::DropThoseOfGone() {
  std::erase_if(awaited, [](const auto& entry) {
    if (entry.second.thing) return false;
    entry.second.Drop();
    return true;
  });
}

void AwaitedBlocks::DropForgotten(double patience) {
  std::erase_if(awaited, [&](const auto& entry) {
    if (entry.second.wantedAt + patience >= Time().unscaledNow) return false;
    entry.second.Drop();
    return true;
  });
  if (awaited.empty()) RunInBackground(DropBlocksAhead);
}

void AwaitedBlocks::Blocks::Drop() const {
  // Copies are captured because the entry is erased right after. The wait comes first, as blocks
  // not yet in their slots could not be dropped. The finding was queued earlier, so another worker
  // has already taken it and the wait ends.
  RunInBackground([sizes = sizes, found = found] {
    found.wait();
    std::ranges::for_each(sizes, DropBlockAhead);
  });
}

}  // namespace Engine

// What the driver calls.
int posix_memalign(void** block, size_t alignment, size_t size) noexcept {
  using namespace Engine;
  if (alignment < sizeof(void*) || !std::has_single_bit(alignment)) return EINVAL;
  // Keeps the rounding up in Allocate from overflowing.
  if (size > PTRDIFF_MAX - largePage) return ENOMEM;
  // Blocks made ahead are sure to be aligned to a small page only, so stricter wishes go to
  // Allocate.
  void* taken = size >= smallest && alignment <= smallPage ? TakeFromAhead(size) : nullptr;
  if (!taken) taken = Allocate(alignment, size);
  if (!taken) return errno;
  *block = taken;
  return 0;
}
