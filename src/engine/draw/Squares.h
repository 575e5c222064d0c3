// Tells where a picture differs from an earlier one. It lies on squares, each with a number that stands for
// all that touches it, first to last: what moves, comes, fades or goes changes the numbers of the squares
// where it is and of those where it was.
#pragma once

#include <cstdint>
#include <unordered_map>
#include <utility>
#include <vector>

#include "engine/base/Math.h"

namespace Engine {

struct DrawItem;

// Pixels from the left bottom corner, up to before the right and the top one.
struct PixelArea {
  int32_t left = 0, bottom = 0, right = 0, top = 0;

  bool operator==(const PixelArea& other) const = default;
  int64_t Size() const { return int64_t{right - left} * (top - bottom); }
  bool Meets(const PixelArea& other) const {
    return left < other.right && other.left < right && bottom < other.top && other.bottom < top;
  }
  PixelArea Around(const PixelArea& other) const;
  PixelArea Within(const PixelArea& other) const;
};

// The squares that a thing touches, each with a number for what of its shape lies there.
struct Footprint {
  struct Square {
    int32_t x = 0, y = 0;
    uint64_t shape = 0;
  };
  std::vector<Square> squares;

  // Of all that lies in the area, and of what a camera shows there.
  explicit Footprint(const PixelArea& view);
  Footprint(const DrawItem& item, const Matrix& toPicture, const PixelArea& view);
  bool Meets(const PixelArea& area) const;
};

// Those of the last picture are not reckoned again.
class KnownFootprints {
 public:
  void BeginPicture() { last = std::exchange(known, {}); }
  // The key tells what lies where, and who sees it.
  const Footprint& Find(uint64_t key, const auto& make) {
    if (auto found = known.find(key); found != known.end()) return found->second;
    if (auto node = last.extract(key)) return known.insert(std::move(node)).position->second;
    return known.emplace(key, make()).first->second;
  }

 private:
  std::unordered_map<uint64_t, Footprint> known, last;
};

class Squares {
 public:
  static constexpr int32_t side = 32;  // of one, in pixels

  Squares() = default;
  explicit Squares(Vector2Int size);  // of the picture

  // The same picture after it has slid by so many squares. Those that come in have no number.
  Squares Moved(Vector2Int way) const;

  // Something with this surface lies over all that was added before.
  void Add(const Footprint& footprint, uint64_t surface);
  // A few areas that hold all that differs; none lies over another. Two become one where that adds no more
  // than so many squares.
  std::vector<PixelArea> ChangesSince(const Squares& before, int64_t mostAdded) const;

 private:
  Vector2Int size{0}, count{0};
  std::vector<uint64_t> looks;
};

}  // namespace Engine
