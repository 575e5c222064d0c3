/*
 * Computes seeded hashes for map keys and keeps the slot table that finds entries by them. The
 * seed is drawn once per run, so hashes must not be stored or compared between runs.
 */
#include "engine/base/OrderedMap.h"

#include <bit>
#include <cstring>
#include <random>

namespace Engine {
namespace {

uint64_t Mix(uint64_t a, uint64_t b) {
  unsigned __int128 product = static_cast<unsigned __int128>(a) * b;
  return static_cast<uint64_t>(product) ^ static_cast<uint64_t>(product >> 64);
}

uint64_t Seed() {
  static const uint64_t seed = [] {
    std::random_device random;
    return (static_cast<uint64_t>(random()) << 32 | random()) | 1;
  }();
  return seed;
}

constexpr uint64_t odd1 = 0x9E3779B97F4A7C15, odd2 = 0xD6E8FEB86659FD93;

}  // namespace

uint64_t HashOf(uint64_t key) { return Mix(key ^ Seed(), odd1); }

uint64_t HashOf(std::string_view key) {
  uint64_t hash = Seed() ^ key.size();
  while (key.size() > 8) {
    uint64_t part;
    std::memcpy(&part, key.data(), 8);
    hash = Mix(hash ^ part, odd2);
    key.remove_prefix(8);
  }
  uint64_t rest = 0;
  // One to eight bytes are left here, or none for an empty key. The zeros that fill up are no
  // ambiguity, since the size went into the hash at the start.
  std::memcpy(&rest, key.data(), key.size());
  return Mix(hash ^ rest, odd1);
}

void MapIndex::Resize(size_t entries) {
  // A power of two, so that the mask can wrap a slot: 9 entries give 32 slots and mask 31. All
  // slots are emptied, so the entries have to be added again.
  slots.assign(std::bit_ceil(entries * 2), 0);
  mask = slots.size() - 1;
}

// The slot stays taken, because emptying it would cut off the entries that were put further along.
void MapIndex::Remove(size_t place) {
  if (removed.size() <= place) removed.resize(place + 1);
  removed[place] = true;
  ++removedCount;
}

}  // namespace Engine
