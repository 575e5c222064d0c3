/*
 * Reorders items so that those with the same material, texture and clips follow each other, while
 * things that overlap on the picture keep their order. Each item is reduced to the cells of a
 * coarse grid that it may touch. BringTogether then looks back through the latest groups for one
 * to join, and stops at the first group that shares a cell with the item. The result points to the
 * caller's items and owns none of them.
 */
#include "engine/draw/SharedCalls.h"

#include <algorithm>
#include <array>

#include "engine/draw/DrawList.h"
#include "engine/draw/Mesh.h"

namespace Engine {

namespace {

// How many groups a thing looks back over. Where more of them lie over each other, calls are the least.
constexpr size_t farthest = 12;

// Where on the picture something lies, in the cells of a grid.
class Cells {
 public:
  Cells(const DrawItem& item, const Matrix& toPicture) {
    const Mesh& mesh = *item.mesh;
    // Nothing to show: no column bit is set, so it overlaps no group.
    if (mesh.vertices.empty()) return;
    const Matrix toClip = toPicture * item.toWorld;
    Vector2 low(1), high(-1);
    auto add = [&](Vector3 point) {
      const Vector4 seen = toClip * Vector4(point, 1);
      const bool isBehindEye = seen.w <= 0;  // what reaches there may be anywhere
      // Dividing by such a w would mirror or blow up the point, so the item is taken to cover the
      // whole picture.
      low = glm::min(low, isBehindEye ? Vector2(-1) : Vector2(seen) / seen.w);
      high = glm::max(high, isBehindEye ? Vector2(1) : Vector2(seen) / seen.w);
    };
    // Up to eight points cost no more than the corners of the box and fit more closely.
    if (mesh.vertices.size() <= 8) {
      for (const Vertex& vertex : mesh.vertices) add(vertex.position);
    } else {
      const Vector3 corners[] = {mesh.KnownBounds().Minimum(), mesh.KnownBounds().Maximum()};
      // The bits of i choose the low or high end of each axis: 5 is 101 in binary, so x and z are
      // high and y is low.
      for (size_t i = 0; i < 8; i++) add({corners[i & 1].x, corners[i >> 1 & 1].y, corners[i >> 2].z});
    }
    auto cell = [](float place, int32_t count) {
      return std::clamp(static_cast<int32_t>((place + 1) / 2 * static_cast<float>(count)), 0, count - 1);
    };
    const int32_t left = cell(low.x, columns), right = cell(high.x, columns);
    // Columns 2 to 4: all ones shifted right by 61 leave 111, and shifted left by 2 they are
    // 11100. Since right is never below left, the shift stays between 0 and 63.
    across = ~uint64_t{0} >> (columns - 1 - (right - left)) << left;
    bottom = cell(low.y, rows);
    top = cell(high.y, rows);
  }

  static constexpr int32_t columns = 64, rows = 36;
  uint64_t across = 0;  // a bit for each column
  int32_t bottom = 0, top = 0;
};

struct Group {
  std::vector<const DrawItem*> items;
  std::array<uint64_t, Cells::rows> taken{};

  bool LooksLike(const DrawItem& item) const {
    const DrawItem& own = *items.front();
    // Clips are compared by address. Equal ones stored elsewhere keep items apart, which costs a
    // call but leaves the picture as it is.
    return own.material == item.material && own.texture == item.texture &&
           own.clips.data() == item.clips.data();
  }
  bool LiesUnder(const Cells& cells) const {
    for (int32_t row = cells.bottom; row <= cells.top; row++)
      if (taken[static_cast<size_t>(row)] & cells.across) return true;
    return false;
  }
  void Add(const DrawItem& item, const Cells& cells) {
    items.push_back(&item);
    for (int32_t row = cells.bottom; row <= cells.top; row++) taken[static_cast<size_t>(row)] |= cells.across;
  }
};

}  // namespace

std::vector<const DrawItem*> BringTogether(std::span<const DrawItem* const> items, const Matrix& toPicture) {
  std::vector<Group> groups;
  for (const DrawItem* item : items) {
    const Cells cells(*item, toPicture);
    Group* place = nullptr;
    for (size_t back = 1; back <= std::min(groups.size(), farthest) && !place; back++) {
      Group& group = groups[groups.size() - back];
      // Likeness is asked before overlap: an item may join a group that it covers, since it is
      // added behind that group's items, but it may not pass one. With groups A and B, an item
      // like A joins A only if it shares no cell with B.
      if (group.LooksLike(*item)) place = &group;
      if (group.LiesUnder(cells)) break;
    }
    (place ? *place : groups.emplace_back()).Add(*item, cells);
  }
  std::vector<const DrawItem*> together;
  together.reserve(items.size());
  for (const Group& group : groups) together.insert(together.end(), group.items.begin(), group.items.end());
  return together;
}

}  // namespace Engine
