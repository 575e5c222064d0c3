/*
 * Asks the system which pages of a block are in memory, to tell whether an allocation was served
 * from a block taken ahead on another thread.
 */
#include "engine/base/BlocksAhead.h"

#include <gtest/gtest.h>
#include <sys/mman.h>

#include <algorithm>
#include <cstdlib>
#include <thread>
#include <vector>

using namespace Engine;

namespace {

constexpr size_t page = 4096;

// The share of its pages that the system has found.
double ShareFound(void* block, size_t size) {
  // mincore() wants the start of a page, so the address is rounded up. That may lose part of a
  // page, hence one fewer is looked at: 243 for 1,000,000 bytes.
  auto* start = reinterpret_cast<char*>((reinterpret_cast<uintptr_t>(block) + page - 1) / page * page);
  std::vector<unsigned char> pages(size / page - 1);
  if (mincore(start, pages.size() * page, pages.data())) return -1;
  const auto found = std::ranges::count_if(pages, [](unsigned char one) { return one & 1; });
  return static_cast<double>(found) / static_cast<double>(pages.size());
}

}  // namespace

TEST(BlocksAhead, AreThereWhenTheDriverAsks) {
  for (size_t size : {size_t{1'000'000}, size_t{8'294'400}}) {
    std::thread([size] { TakeBlockAhead(size + size / 8); }).join();
    void *ready = nullptr, *other = nullptr;
    ASSERT_EQ(posix_memalign(&ready, 64, size), 0);
    EXPECT_EQ(ShareFound(ready, size), 1);
    // The first block is still held, so this must be a fresh one.
    ASSERT_EQ(posix_memalign(&other, 64, size), 0);
    EXPECT_NE(other, ready);
    EXPECT_LT(ShareFound(other, size), 1) << "each is given once";
    std::free(ready);
    std::free(other);
  }
}

TEST(BlocksAhead, AreLeftWhereTheyWouldBeWasted) {
  // Eight times what is asked for below, so it must not be spent on that.
  TakeBlockAhead(8 << 20);
  void* small = nullptr;
  ASSERT_EQ(posix_memalign(&small, 64, 1 << 20), 0);
  EXPECT_LT(ShareFound(small, 1 << 20), 1);
  std::free(small);
  // Gives up the block that nobody took.
  DropBlocksAhead();
}
